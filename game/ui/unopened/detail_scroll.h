// A carousel of characters, one a page, without an end on either side. It turns by itself every ten seconds, on a flick
// and on its buttons, and tells the name and the story of the character in the middle.
#pragma once

#include "engine/scene/routine.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/ui/unopened/button_scroll.h"

// One page of the carousel.
class DetailCell : public Component {
    FIELDS(DetailCell, Component, (Ref<Image>, _standChara))

    void setDetailContent(int id, std::string name, std::string detail, SpritePtr standChara);

    int _id = 0;
    std::string _name, _detail;
};

class DetailScroll : public ButtonScroll {
    FIELDS(DetailScroll, ButtonScroll,
        (Ref<Text>, _Title)
        (Ref<Text>, _Text)
        (Prefab, _standCharaPrefab)  // carries a DetailCell
        (bool, _isHome))  // someone else fills it and its texts
    ACTIONS(DetailScroll, LeftButtonClick, RightButtonClick)

    void setCharaData();
    void UpdateFocusCharacter();
    DetailCell* GetCenterContent() const;

    void LeftButtonClick() { TurnByButton(1); }
    void RightButtonClick() { TurnByButton(-1); }
    Routine AutoMove(float x);  // eases the content there in some twenty frames, whatever the pages

    void Awake() override;
    void LateUpdate() override;

  protected:
    void TurnAfterDrag(int page, int flick) override;

  private:
    void TurnByButton(int way);
    void Turn(int page);
    void checkListLeft();
    void checkListRight();
    void BringToOtherEnd(int way);

    float _listMovement = 100;  // points a frame
    float timer = 0;
    std::vector<Ref<DetailCell>> _contentList;
};
