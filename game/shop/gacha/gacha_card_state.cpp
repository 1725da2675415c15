#include "game/shop/gacha/gacha_card_state.h"

#include "game/data/master/master_tables.h"
#include "game/ui/frame/character_ticker_control.h"

void GachaCardState::SetCardSelectedState(const Card& card) {
    _stateBase->sprite = _stateBaseSpriteList[card.IsUnit() ? 0 : 1];
    _charaIcon->Show(card);
    _charaIcon->ShowLevel(0);
    const CardStats stats = card.DesignStats(INITIAL_VALUE);
    for (size_t i = 0; i < stats.size(); i++) _stats[i]->text = std::to_string(stats[i]);

    const MstCharacter* character = MstData.mst_character.Find(card.characterId);
    const AbilityText ability = card.Ability();
    CharacterTickerControl::Show(*_charaName, character ? character->name : "");
    CharacterTickerControl::Show(*_tovCardAbility, ability.name);
    _message->Show(ability.description.empty() ? "アビリティーがありません" : ability.description);
    _tovCardAbility->object().SetActive(card.IsUnit());
}
