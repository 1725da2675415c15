#include "game/team/setting/card_state_manager.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "game/assets/remote_picture.h"
#include "game/data/master/master_tables.h"

namespace TeamFormation {

void CardStateManager::setState(const TeamMember& member) {
    constexpr int noAttribute = 6;
    Log::Info("選択中のキャラクター:{}", member.charaId);
    _frame->sprite = Sprite::Find(
        fmt::format("Friend/Sprites/1904_support_{:02}", member.unit ? member.unit.attribute : noAttribute));
    RemotePicture::Show(*_charaName, ResourceManager::CharaName,
                        fmt::format("1904_name_{:03}", member.charaId));
    _icons[0]->Show(member.unit);
    _abilities->SetAbility(member.unit, member.scenes);
    for (int i = 0; i < sceneFrames; i++) {
        const Card& scene = member.scenes[i];
        _icons[i + 1]->Show(scene);
        if (scene && !MstData.mst_ability.Find(scene.abilityId))
            _abilities->_sceneCardAbility[i]._descriptionText->text =
                "このカードのアビリティマスタが見つかりません";
    }
    const CardStats sums = member.Stats(false);
    for (size_t i = 0; i < sums.size(); i++) _stats[i]->text = std::to_string(sums[i]);
}

void CardStateManager::setSelectIcon(int cardframeId) {
    for (int i = 0; i < std::ssize(_masks); i++) _masks[i]->SetActive(i == cardframeId);
}

SpritePtr CardStateManager::getIconLvSprite(int digit) {
    return Sprite::Find(fmt::format("{}_{}", "Friend/Sprites/iconlv_txt", digit));
}

}  // namespace TeamFormation
