// What the dialogs for a list's order share: a row of keys and a row of directions, one of each chosen.
#pragma once

#include "engine/ui/widgets/toggle.h"
#include "game/ui/dialog/dialog_contents.h"

class OrderDialog : public DialogContents {
    FIELDS(OrderDialog, DialogContents,
        (std::vector<Ref<Object>>, _inActiveObjects)  // what some lists have no use for
        (Ref<ToggleGroup>, _sortToggleGroup)
        (std::vector<Ref<Toggle>>, _sortToggles)      // each named like its key
        (Ref<ToggleGroup>, _orderToggleGroup)
        (std::vector<Ref<Toggle>>, _orderToggles))
    ACTIONS(OrderDialog, OnValueChangeSortToggle, OnValueChangeOrderToggle)

    void OnValueChangeSortToggle(bool on);
    void OnValueChangeOrderToggle(bool on);

  protected:
    void Choose(const std::string& sort, const std::string& order);

    std::string _sort, _order;  // keys of the tables in ChangeOrder
};
