// The sound effects or voices that a battle knows by name.
#pragma once

#include "game/battle/stage/lists/owned_list.h"

namespace battle {

struct AudioParam : Record {
    FIELDS(AudioParam, Record,
        (std::string, m_Name)
        (std::string, m_Path)  // the clip's name in its bundle
        (std::string, m_Bundle)
        (int, m_TovID))  // of a voice: whose bundle holds it
};

struct AudioParamList : OwnedParamList {
    FIELDS(AudioParamList, OwnedParamList,
        (std::vector<AudioParam>, m_AudioParamList))

    std::vector<AudioParam>& Entries() { return m_AudioParamList; }
    void Append(AudioParamList other) { std::ranges::move(other.Entries(), std::back_inserter(Entries())); }
};

class AudioList : public OwnedList<AudioList, AudioParamList> {
    FIELDS(AudioList, OwnedList, )

    void SetTOVID(int id) {
        if (!IsLoaded()) return;
        for (AudioParam& entry : Get()->Entries()) entry.m_TovID = id;
    }
};

}  // namespace battle
