// In which order a list of players is shown, and how long ago one of them was here.
#pragma once

#include "game/api/endpoints/friends.h"

// As keys of the tables in ChangeOrder.
struct FriendChangeOrderData {
    std::string sort = "LastLogin", order = "Asc";
};

namespace SortUtil::Friend {

enum SortType { LASTLOGIN, USERLEVEL, REQUESTDAY };
enum Order { ASC, DESC };

// Who is logged in came last of all, and a time that can't be read first. Descending is the exact reverse.
// An unknown type sorts nothing.
std::vector<TrnFriendData>& Sort(int sortType, int order, std::vector<TrnFriendData>& list);

}  // namespace SortUtil::Friend

// "3時間前". Empty for a time that can't be read.
std::string FormatLastLoginTime(std::string_view timestamp, DateTime now);
