// The drawer at the top of the character screens, with a face for each released character. Its template is
// "Common/Parts/IconMenu"; the screen binds the list's `onClickIcon`.
#pragma once

#include "engine/scene/routine.h"
#include "game/ui/scroll/fixed_scroll_rect.h"

class IconMenuManager : public Component {
    FIELDS(IconMenuManager, Component,
        (Ref<Object>, _openButton)
        (Ref<Object>, _listBase))
    ACTIONS(IconMenuManager, openButtonClick)

    void OnEnable() override { Close(); }
    void Close();  // at once
    void openButtonClick();

  private:
    bool _isOpen = false;
};

// The faces in the drawer, once the hand-over has the characters. Each item of its list is a `CommunicationIconManager`.
class IconScroll : public Component {
    FIELDS(IconScroll, Component,
        (Ref<FixedScrollRect>, _fixedScrollRect)
        (Ref<InfiniteScroll>, _infiniteScroll)
        (Event<int>, onClickIcon))  // with the character's id

    static constexpr int BASE_IN_COUNT = 10;  // so many places are in view, taken or not

    void Start() override { CreateScrollItems(); }

  private:
    Routine CreateScrollItems();
};
