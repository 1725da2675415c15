#include "game/multi/battle/multi_battle_room_member.h"

#include "game/assets/remote_picture.h"
#include "game/data/card/card.h"

void MultiBattleRoomMember::SetMember(int leaderId, std::string name, int ownerId, int userId) {
    const Card leader = Card::Of(CardType::TOV, leaderId);
    object().SetActive(true);
    _icon->object().SetActive(bool(leader));
    if (leader) RemotePicture::Show(*_icon, ResourceManager::Icon, leader.IconName());
    _nameText->text = std::move(name);
    _ownerId = ownerId;
    _userId = userId;
}

void MultiBattleRoomMember::RemoveMember() {
    object().SetActive(false);
    _nameText->text.clear();
    _ownerId = _userId = 0;
}

void MultiBattleRoomMember::SetHp(float ratio) {
    _hpGauge->fillAmount = ratio;
    _hpGauge->sprite = ratio >= 0.5f    ? _defaultGaugeSprite
                       : ratio >= 0.25f ? _halfGaugeSprite
                                        : _quarterGaugeSprite;
    _icon->color = ratio > 0 ? Color{1, 1, 1, 1} : Color{0.4f, 0.4f, 0.45f, 1};
}
