// The endpoints by subject. Each function adds those of one file to the server.
#pragma once

#include "server/game_server.h"

void AddAccountEndpoints(GameServer& server);
void AddCardEndpoints(GameServer& server);
void AddDeckEndpoints(GameServer& server);
void AddDrawEndpoints(GameServer& server);
void AddEventEndpoints(GameServer& server);
void AddFriendEndpoints(GameServer& server);
void AddHomeEndpoints(GameServer& server);
void AddItemEndpoints(GameServer& server);
void AddMissionEndpoints(GameServer& server);
void AddMultiQuestEndpoints(GameServer& server);
void AddPresentEndpoints(GameServer& server);
void AddQuestEndpoints(GameServer& server);
void AddScenarioEndpoints(GameServer& server);

inline void AddAllEndpoints(GameServer& server) {
    for (const auto add :
         {AddAccountEndpoints, AddCardEndpoints, AddDeckEndpoints, AddDrawEndpoints, AddEventEndpoints,
          AddFriendEndpoints, AddHomeEndpoints, AddItemEndpoints, AddMissionEndpoints, AddMultiQuestEndpoints,
          AddPresentEndpoints, AddQuestEndpoints, AddScenarioEndpoints})
        add(server);
}
