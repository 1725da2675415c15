#include "game/app/frame/scene_music.h"

#include <fmt/format.h>

#include <set>

#include "game/audio/simple_audio_manager.h"

void SceneMusic::Enter(std::string_view scene) {
    using Scenes = std::set<std::string_view>;
    static const Scenes withMap = {"Quest", "BattleSetup", "Event", "MultiLobby", "MultiRoom"};
    static const Scenes withTheirOwn = {"Battle", "Title", "DataLinkage"};
    if (scene == scene_) return;
    scene_ = scene;
    SimpleAudioManager& audio = *SimpleAudioManager::Instance();
    if (withMap.contains(scene)) PlayMapBgm();
    else if (scene == "Result") PlayResultBgm();
    else if (scene == "Adv") audio.StopScheduledBGM();
    else if (scene == "TutorialAfterLoad") audio.PlayBGM("BGM_OP", true);
    else if (!withTheirOwn.contains(scene)) PlayOutGameBgm();
}

void SceneMusic::PlayOutGameBgm() {
    SimpleAudioManager::Instance()->PlayScheduledBGM({"BGM_OutGame_Intro", "BGM_OutGame_A"});
}

void SceneMusic::PlayMapBgm() { SimpleAudioManager::Instance()->PlayBGM("BGM_Map", true); }

void SceneMusic::PlayResultBgm() {
    SimpleAudioManager& audio = *SimpleAudioManager::Instance();
    audio.StopBGM();
    audio.StopScheduledBGM();
    audio.PlayBGM("BGM_Result", true);
}

void SceneMusic::PlayBattleBgm(int bgmId) {
    SimpleAudioManager::Instance()->PlayScheduledBGM(
        {fmt::format("BGM{:02}_Intro", bgmId), fmt::format("BGM{:02}_A", bgmId)});
}
