// The base of a battle's lists of sounds and effects. It says whether a list belongs to the whole battle, a background
// or a character.
#pragma once

#include "game/assets/named_list.h"

namespace battle {

enum class ListOwner { Unknown = -1, Common, Background, Character };

struct OwnedParamList : Record {
    FIELDS(OwnedParamList, Record,
        (ListOwner, m_ListType)
        (int, m_ID))  // of the background or the character
};

}  // namespace battle
