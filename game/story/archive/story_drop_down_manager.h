// The archive's drop-down: an option for each map of the main tale, or for each story of the events.
#pragma once

#include "game/api/endpoints/scenarios.h"
#include "game/data/master/scenarios.h"
#include "game/ui/widgets/unrolling_drop_down.h"

class StoryDropDownManager : public UnrollingDropDown {
    FIELDS(StoryDropDownManager, UnrollingDropDown, )

    // The options for the entries of a tab, with the first one chosen, which shows all.
    void CreateOptionList(const std::vector<TrnAdvData>& entries, AdvType tab);
    int FilterId() const { return _filterIdList[size_t(value)]; }

  protected:
    Object* CreateItem(const DropDownOption& option, const Object& original) override;

  private:
    void AddOption(std::string text, int filterId);

    std::vector<int> _filterIdList{0};
};
