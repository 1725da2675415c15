// Named lists that say whose they are: the whole battle's, a background's or a character's. Two of one owner can be joined.
#pragma once

#include "game/assets/named_list.h"

namespace battle {

enum class ListOwner { Unknown = -1, Common, Background, Character };

struct OwnedParamList : Record {
    FIELDS(OwnedParamList, Record,
        (ListOwner, m_ListType)
        (int, m_ID))  // of the background or the character

    int ID() const { return m_ListType == ListOwner::Common ? 0 : m_ID; }
};

template <class Self, class List>
class OwnedList : public NamedList<Self, List> {
  public:
    ListOwner Owner() { return this->Get() ? this->Get()->m_ListType : ListOwner::Unknown; }
    int ID() { return this->Get() ? this->Get()->ID() : -1; }

    // False for the list of another owner.
    bool Concat(const List& other) {
        if (!this->IsLoaded() || other.m_ListType != Owner() || other.ID() != ID()) return false;
        this->Get()->Append(List(other));
        return true;
    }
};

}  // namespace battle
