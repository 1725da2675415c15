#include "game/parts/card_list/card_cell.h"

#include <fmt/format.h>

#include "game/assets/remote_picture.h"

void CardMarks::SetEquipment(const Card& card, bool isEquipment, bool isEquipmentMyself) {
    isInDeck = isEquipment;
    isMasked = isEquipment && !card.IsUnit() && !isEquipmentMyself;
    isFramed = isEquipment && !isMasked;
    isUsable = !isMasked;
}

void CardCell::SetCardCell(const Card& card, const CardMarks& marks) {
    const bool hasFace = card && !marks.isUnknown;
    _face->object().SetActive(hasFace);
    _blank->SetActive(!hasFace);
    if (hasFace) _face->Show(card);
    SetMarks(marks);
}

void CardCell::SetMarks(const CardMarks& marks) {
    _newIcon->SetActive(marks.isNew && !marks.isInDeck && !marks.number);
    _protectedImage->SetActive(marks.isLocked);
    _organizationImage->SetActive(marks.isInDeck);
    _protectFrame->SetActive(marks.isFramed);
    _protectMaskFrame->SetActive(marks.isMasked);
    _selectedSellFrame->SetActive(marks.isSelected);
    _sellSelectCount->text = marks.number ? std::to_string(marks.number) : "";
    _sellSelectCount->object().Parent()->SetActive(marks.number != 0);
    _button->interactable = marks.isUsable && !marks.isUnknown;
    if (!_equipCharaIcon) return;
    _equipCharaIcon->object().SetActive(marks.holderId != 0);
    if (marks.holderId)
        RemotePicture::Show(*_equipCharaIcon, ResourceManager::CharacterIcon,
                            fmt::format("icon_{:03}_01", marks.holderId));
}
