#include "game/social/communication/character_detail.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/ui/input.h"
#include "game/assets/remote_picture.h"
#include "game/data/card/card.h"
#include "game/data/master/master_tables.h"
#include "game/data/user/affection.h"

namespace {

constexpr Vec3 folded{1, 0, 1};

std::string WithReading(const auto& record) {
    return record.ruby.empty() ? record.name : fmt::format("{}({})", record.name, record.ruby);
}

const MstTov* UnitOf(int charaId) {
    const MstCharacter* character = MstData.mst_character.Find(charaId);
    const std::vector<int> ids = character ? character->MstTovIdList() : std::vector<int>();
    return ids.empty() ? nullptr : MstData.mst_tov.Find(ids.front());
}

}  // namespace

void CharacterDetailPage::Show(const TrnCharacterData& record, int charaId, int pilotId) {
    _gauge->object().Parent()->SetActive(record.mst_character_id != Affection::ownWarden);
    _gauge->fillAmount = Affection::Hearts(record.communication_point) > 0 ? 1 : 0;
    _heart->sprite = Sprite::Find(Affection::HeartSprite(record.communication_point));
    _tovCardCount->text = fmt::format("{}/{}", record.now_tov_card_num, record.max_tov_card_num);
    _sceneCardCount->text = fmt::format("{}/{}", record.now_scene_card_num, record.max_scene_card_num);
    if (const MstTov* unit = UnitOf(pilotId)) _tovName->text = WithReading(*unit);

    const MstCharacter* character = MstData.mst_character.Find(charaId);
    if (!character) return Log::Error("mst_characterに存在していないIDです : {}", charaId);
    RemotePicture::Show(*_character, ResourceManager::Profile, fmt::format("prof_{:03}_01", charaId));
    _charaName->text = WithReading(*character);
    _comeFrom->text = character->come_form;
    _cvName->text = character->voice_actor_name;
    _profileDetail->text = character->flavor_text;
}

void CharacterDetail::SetCharacterDetail(const TrnCharacterData& record) {
    _pages.front()->Show(record, record.mst_character_id, record.mst_character_id);
}

void CharacterDetail::SetCharacterDetailTwins(const TrnCharacterData& record) {
    _pages.front()->Show(record, Card::firstTwin, Card::firstTwin);
    _pages.back()->Show(record, Card::secondTwin, Card::firstTwin);
}

void CharacterDetail::Start() {
    object().SetScale(folded);
    Tween::Scale(object(), {1, 1, 1}, _time).With(_easeType);
}

void CharacterDetail::OnClickClose() {
    Input::Current().IgnoreRepeats();
    Tween::Scale(object(), folded, _time).With(_easeType).Then({this, [this] {
        onClosed();
        object().Destroy();
    }});
}
