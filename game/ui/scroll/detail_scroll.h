// A carousel of characters, one a page, without an end on either side. It turns by itself every ten seconds, on a flick
// and on its buttons, and tells the name and the story of the character in the middle.
#pragma once

#include "engine/scene/routine.h"
#include "engine/scene/template.h"
#include "engine/ui/text.h"
#include "game/ui/scroll/grid_scroll.h"

// One page of the carousel: shows a character's standing picture.
class DetailCell : public Component {
    FIELDS(DetailCell, Component, )

    virtual void setDetailContent(int id, const std::string& name, const std::string& detail,
                                  SpritePtr standChara) = 0;
    virtual const std::string& Name() const = 0;
    virtual const std::string& Detail() const = 0;
};

class DetailScroll : public GridScroll {
    FIELDS(DetailScroll, GridScroll,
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
