// The last question before a room: with which team? Who opens a room may also give it a password and hide it from the
// lobby; who joins one with a password types it. The dialog only tells the choice.
#pragma once

#include <optional>

#include "engine/ui/widgets/input_field.h"
#include "engine/ui/widgets/toggle.h"
#include "game/parts/team_pager.h"
#include "game/quest/start/friend_select_scroll_control.h"
#include "game/rooms/room_network_manager.h"

class MultiDeckSelectDialog : public DialogContents {
  public:
    using ButtonType = DialogFrame::ButtonType;
    using Options = RoomNetworkManager::RoomCustomParam;
    FIELDS(MultiDeckSelectDialog, DialogContents,
        (Ref<TeamPager>, _teamPager)
        (Ref<Object>, _friendSelectText)  // stands where there is nothing to type
        (Ref<Object>, _password)          // the field with its label
        (Ref<InputField>, _roomPassInputField)
        (Ref<Toggle>, _lobbyHideToggle))

    // `room` is the one to join, none for a new one. `start` gets the team's number from 1, and what was typed and ticked.
    static MultiDeckSelectDialog* CreateTwoButton(std::string title, DeckRows decks,
                                                  const std::optional<Options>& room,
                                                  Callback<int, Options> start, Callback<> cancel = {});
    // Nobody takes a supporter into a room: this logs an error, and gives none.
    static MultiDeckSelectDialog* CreateTwoButton(std::string title, DeckRows decks, Supporters supporters,
                                                  Callback<FriendSelectCharacterCell*, int> start,
                                                  Callback<> cancel = {});

    void Restore(const Options& typed);

  private:
    void ShowOptions(const std::optional<Options>& room);
};
