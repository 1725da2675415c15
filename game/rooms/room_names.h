// Which lobby a player meets others in, and what the rooms there are called. The server's `threshold` says how many of a
// hundred buckets of players share a lobby; below 1 it counts as 1. A room's name ends in its lobby's two digits.
#pragma once

#include <string>

struct RoomNames {
    static int MyHostLobbyId(int threshold);
    static int RandomLobbyId(int threshold);
    static int RoomIdToLobbyId(std::string_view roomId, int threshold);
    static std::string TypedRoomId(std::string_view typed);  // without blanks
    static std::string LobbyIdToString(int lobbyId);         // the version string
    static std::string RoomName(std::string_view version, int number);
};
