#include "game/parts/cards/card_sheet.h"

#include "game/parts/cards/expansion_image_manager.h"

void CardSheet::Show(const Card& card, CardTexts texts) {
    card_ = card;
    texts_ = std::move(texts);
    _card->Show(card_);
    _stateBase->Show(texts_);
    _abilityBase->Show(card_, texts_);
    _weaponBase->Show(card_);
}

void CardSheet::selectCardButtonClick() { ExpansionImageManager::Open(card_, texts_, _card->object()); }
