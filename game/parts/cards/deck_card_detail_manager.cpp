#include "game/parts/cards/deck_card_detail_manager.h"

#include "engine/scene/game.h"
#include "engine/scene/template.h"

void DeckCardDetailManager::Open(const Card& card) {
    if (!card || Game::Current().Find<DeckCardDetailManager>()) return;
    if (Object* popup = Templates::Create("Common/Parts/Cards/CardPopup"))
        popup->Get<DeckCardDetailManager>()->SetCardDetail(card);
}

void DeckCardDetailManager::SetCardDetail(const Card& card) {
    _sheet->Show(card, CardTexts::Of(card, card.stats, card.DesignStats(LIMIT_BREAK_MAX_VALUE)));
    _panel->SetScale({1, 0, 1});
    Tween::Scale(*_panel, {1, 1, 1}, _time).With(_easeType);
}

void DeckCardDetailManager::closeButtonClick() {
    Tween::Scale(*_panel, {1, 0, 1}, _time).With(_easeType).Then({this, [this] { object().Destroy(); }});
}
