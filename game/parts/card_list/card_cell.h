// One card in a list: its face, and the marks that the screen lays over it. A grid has only as many cells as can be seen
// and gives them other cards as it scrolls, so a cell remembers nothing: screens say what it wears with CardMarks.
#pragma once

#include "game/data/card/card.h"
#include "game/parts/card_face.h"
#include "game/ui/widgets/button_manager.h"

struct CardMarks {
    bool isNew = false;
    bool isLocked = false;  // the padlock of a protected card
    bool isInDeck = false;  // the ribbon
    bool isFramed = false;  // the frame of a card that is protected or in use
    bool isMasked = false;  // darkened
    bool isSelected = false;
    int number = 0;          // its place among the selected; 0 is not written
    bool isUsable = true;    // takes taps and long presses
    bool isUnknown = false;  // never owned: a blank in place of its face
    int holderId = 0;        // the character who has it, in cells that have a place for one

    // For the team that is being edited. A scene card that another of its characters holds cannot be chosen.
    void SetEquipment(const Card& card, bool isEquipment, bool isEquipmentMyself);
    void Select(int place = 0) { isSelected = true, number = place; }
};

class CardCell : public Component {
    FIELDS(CardCell, Component,
        (Ref<CardFace>, _face)
        (Ref<ButtonManager>, _button)
        (Ref<Object>, _blank)
        (Ref<Object>, _newIcon)
        (Ref<Object>, _protectedImage)
        (Ref<Object>, _organizationImage)
        (Ref<Object>, _protectFrame)
        (Ref<Object>, _protectMaskFrame)
        (Ref<Object>, _selectedSellFrame)
        (Ref<Text>, _sellSelectCount)
        (Ref<Image>, _equipCharaIcon))  // may be none

    void SetCardCell(const Card& card, const CardMarks& marks);
    void SetMarks(const CardMarks& marks);
};
