#include "game/parts/cards/card_cell.h"

void CardMarks::SetEquipment(const Card& card, bool isEquipment, bool isEquipmentMyself) {
    isInDeck = isEquipment;
    isMasked = isEquipment && !card.IsUnit() && !isEquipmentMyself;
    isFramed = isEquipment && !isMasked;
    isUsable = !isMasked;
}

void CardCell::SetCardCell(const Card& card, const CardMarks& marks) {
    _face->object().SetActive(!marks.isUnknown);
    _blank->SetActive(marks.isUnknown);
    if (!marks.isUnknown) _face->Show(card);
    SetMarks(marks);
}

void CardCell::SetMarks(const CardMarks& marks) {
    _newIcon->SetActive(marks.isNew && !marks.number);
    _protectedImage->SetActive(marks.isLocked);
    _organizationImage->SetActive(marks.isInDeck);
    _protectFrame->SetActive(marks.isFramed);
    _protectMaskFrame->SetActive(marks.isMasked);
    _selectedSellFrame->SetActive(marks.isSelected);
    _sellSelectCount->text = marks.number ? std::to_string(marks.number) : "";
    _sellSelectCount->object().Parent()->SetActive(marks.number != 0);
    _button->interactable = marks.isUsable && !marks.isUnknown;
}
