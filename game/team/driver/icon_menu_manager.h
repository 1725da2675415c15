// The drawer at the top of the character screen, with a face for each released character: a short cut through the carousel.
#pragma once

#include "game/team/driver/stand_chara_scroll.h"

class IconMenuManager : public Component {
    FIELDS(IconMenuManager, Component,
        (Ref<Object>, _openButton)
        (Ref<Object>, _listBase))
    ACTIONS(IconMenuManager, openButtonClick)

    void openButtonClick();

  private:
    bool _isOpen = false;
};

// The faces in the drawer. Each item of its list is a button that shows one.
class IconScroll : public Component {
    FIELDS(IconScroll, Component,
        (Ref<FixedScrollRect>, _fixedScrollRect)
        (Ref<InfiniteScroll>, _infiniteScroll)
        (Ref<StandCharaScroll>, _standCharaScroll))

    static constexpr int BASE_IN_COUNT = 10;  // so many places are in view, taken or not

    void Start() override { CreateScrollItems(); }

  private:
    Routine CreateScrollItems();
    void SetIconData(int id, Object& item);
};
