// The tour's ways through the screens of the game; each stands in a file of its own.
#pragma once

#include "game/client/tour/tourist.h"

void SignUp(Visitor& you, std::string name);  // gives the device a new player, who needs no lesson
void TourTutorial(Tourist& you);              // from the first login to the second
void TourFirstHelp(Tourist& you);             // that of the home screen; no other comes afterwards
void TourSelectPresents(Tourist& you);        // from a login to the home screen, with a choice from each set
void ComeHome(Tourist& you);                  // from a later login, past the stamp of a new day
void TourTools(Tourist& you);  // from the title of a developer who has an account, which is gone in the end

// Each of these leads from the home screen back to it.
void TourQuests(Tourist& you);    // the first map, skips until the AP runs out, the AP picker, the events
void TourMissions(Tourist& you);  // takes the reward of one, and then of all
void TourPresents(Tourist& you);  // takes one, and then all
void TourGrowth(Tourist& you);    // strengthens, evolves, and breaks a limit if a card is there twice
void TourDriver(Tourist& you);    // the character screen and the support
void TourGifts(Tourist& you);     // a profile, two gifts, and the story that the first heart opens
void TourCardList(Tourist& you);  // the list with its two modes, and the album
void TourDecks(Tourist& you);     // forms a second team, and edits a slot
void TourShops(Tourist& you);     // draws, shop and items, for 11 stones
void TourFriends(Tourist& you);   // both profiles; approves and cheers somebody
void TourArchive(Tourist& you);
void TourRooms(Tourist& you);  // the lobby, a room, its battle and its members, among scripted companions

// Each of these begins at the tap that opens it.
void TourCardDetail(Tourist& you);
void TourAlbumCardDetail(Tourist& you);
void TourDrawShow(Tourist& you);  // of ten cards, with a picture of each phase
void TourScenario(Tourist& you);  // reads up to the choice, looks back, and skips the rest

// Tests go these ways too.
void FollowTutorial(Visitor& you);  // does the next thing that it asks for, or lets a moment pass
void SkipDrawShow(Visitor& you);
