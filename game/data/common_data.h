// The player's state as the replies told it last. It lives as long as the program and is never kept on the device;
// only reply handlers write to it.
#pragma once

#include <map>

#include "game/data/common_response.h"
#include "game/data/user/decks.h"
#include "game/data/user/login.h"

struct CommonData {
    static constexpr int MAX_CARD_EVOLUTION = 3;
    static constexpr int MAX_CARD_ABILITY_LEVEL = 20;
    static constexpr int MAX_CARD_LIMIT_BREAK = 5;
    static constexpr int LIMIT_BREAK_UP_LEVEL = 4;  // levels that each limit break adds
    static constexpr int LIMIT_BREAK_UP_MAX_LEVEL = MAX_CARD_LIMIT_BREAK * LIMIT_BREAK_UP_LEVEL;

    static inline CommonResponse _header;
    static inline TrnLeaderData _leaderData;
    static inline int _getFlg = 0;  // 1: a login bonus was granted and is still to be shown
    static inline int _nowLoginStepNo = 0;
    static inline std::map<int, LoginBonus> _loginBonusList;
    static inline std::vector<SelectReward> _selectRewardList;  // still to be chosen
    static inline std::vector<std::string> _resourceCsvFileList;
    static inline std::map<std::string, std::string> _assetBundleVersionDict;  // bundle name to CRC
    static inline std::string _maintenanceMessage;                             // for the maintenance scene

    // Takes over every text that is not empty.
    static void UpdateHeader(const CommonResponse& newer);
};
