#include "game/app/options/option_manager.h"

#include "engine/scene/tween.h"
#include "game/app/bridges/local_push.h"
#include "game/app/frame/ap_recovery.h"
#include "game/data/common_data.h"
#include "game/data/master/master_tables.h"

void OptionManager::openOption() {
    if (_isOpen) return;
    _isOpen = true;
    m_Group->object().SetActive(true);
    Fade(0, 1);
}

void OptionManager::closeOption() {
    Fade(1, 0, {this, [this] { object().Destroy(); }});
}

void OptionManager::Fade(float from, float to, Callback<> end) {
    Tween::Value(object(), from, to, 1, {this, [this](float alpha) {
        m_Group->alpha = alpha;
    }}).Then(std::move(end));
}

void OptionManager::Flip(bool& isOn, Image& button) {
    isOn = !isOn;
    button.sprite = _pushButtonList[isOn];
}

void OptionManager::cancelAlarm() { LocalPush::cancelAlarm(); }

void OptionManager::setAlarmApRecovery() {
    cancelAlarm();
    const CommonResponse& player = CommonData::_header;
    const MstUserLevel* level = Accessor::Load(MstData.mst_user_level, player.Level());
    const std::optional<DateTime> updated = DateTime::Parse(player.ap_update_datetime),
                                  now = DateTime::Parse(player.current_datetime);
    if (!level || !updated || !now) return;
    const int seconds = ApRecovery::Of(player.Ap(), level->max_ap, *updated, *now).secondsToFull;
    if (seconds > 0)
        LocalPush::setAlarm("VELK", "VELK", "APが全回復しました！", seconds, false, LocalPush::USE_ALL);
}
