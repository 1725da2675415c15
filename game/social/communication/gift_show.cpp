#include "game/social/communication/gift_show.h"

#include <fmt/format.h>

#include "game/assets/remote_picture.h"
#include "game/assets/reward.h"
#include "game/audio/simple_audio_manager.h"

void GiftSpeech::Say(int character, int item, int heart) {
    _bubble->SetActive(false);
    const auto line = std::ranges::find_if(_lines, [&](const GiftLine& known) {
        return known.character == character && known.item == item && known.heart == heart;
    });
    if (line == _lines.end()) return;
    _text->text = line->text;
    _bubble->SetActive(true);
}

void GiftShow::Greet(int charaId) {
    Clear();
    _motion->Play("rest");
    _speech->Say(charaId);
}

void GiftShow::Play(int charaId, int itemId, int gain, int newHeart) {
    Clear();
    RemotePicture::Show(*_gift, ResourceManager::ItemIcon, Reward::ItemPicture(itemId));
    _gain->text = fmt::format("{:+}", gain);
    _handOver->SetActive(true);
    (newHeart ? _levelUpEffectRoot : _notLevelUpEffectRoot)->SetActive(true);
    _motion->Play(newHeart ? "joy" : "glad");
    _speech->Say(charaId, newHeart ? 0 : itemId, newHeart);
    SimpleAudioManager::Instance()->PlayAssetBundleSE(SoundName::Gift);
    if (newHeart) SimpleAudioManager::Instance()->PlayAssetBundleSE("gift_heart");
}

void GiftShow::Clear() {
    for (const Ref<Object>& part : {_handOver, _levelUpEffectRoot, _notLevelUpEffectRoot})
        part->SetActive(false);
}
