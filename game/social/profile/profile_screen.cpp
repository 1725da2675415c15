#include "game/social/profile/profile_screen.h"

#include "game/app/frame/common_message.h"
#include "game/app/frame/header_status.h"
#include "game/assets/remote_picture.h"
#include "game/data/card/card.h"
#include "game/data/master/master_tables.h"

std::string ProfileScreen::ExpText(int level, int exp) {
    const MstUserLevel* here = MstData.mst_user_level.Find(level);
    const MstUserLevel* next = here ? MstData.mst_user_level.Find(level + 1) : nullptr;
    if (!next) return fmt::format("{0}/{0}", exp);
    return fmt::format("{}/{}", int64_t{exp} - here->exp, next->exp - here->exp);
}

void ProfileScreen::Awake() { SetTitle(CommonMessage::UserProfile, CommonMessage::MessageStatus); }

void ProfileScreen::ShowLeader(int mstTovCardId) {
    if (const Card leader = Card::Of(CardType::TOV, mstTovCardId))
        RemotePicture::Show(*_character, ResourceManager::Home, leader.HomeName());
}

void ProfileScreen::Enter(const Owner& owner) {
    ShowLeader(owner.mstTovCardId);
    _userName->text = owner.nickname;
    _comment->text = owner.comment;
    _level->text = std::to_string(owner.level);
    _exp->text = ExpText(owner.level, owner.exp);
    _expGauge->fillAmount = HeaderStatus::ExpFill(owner.level, owner.exp);
    Unfold();
}
