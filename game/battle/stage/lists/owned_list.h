// Named lists that say whose they are: the whole battle's, a background's or a character's.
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
