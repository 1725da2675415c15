// The help that a screen shows at the player's first visit: which pages there are, and which this device has shown.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/singleton_mono.h"

class SceneTutorialManager : public SingletonMono<SceneTutorialManager> {
    FIELDS(SceneTutorialManager, SingletonMono<SceneTutorialManager>, )

    static constexpr const char* KEY_SCENE_TUTORIAL = "KEY_SCENE_TUTORIAL";

    // True when a dialog is shown. While the tutorial speaks, a help keeps for the next visit.
    static bool Open(const std::string& scene, int id);

    void Awake() override;
    void AddTable(std::string_view text);  // rows of scene, id, title, and a picture for each page
    void MarkAllRead();                    // for visitors who know the game, such as the tour

  private:
    struct SceneTutorialData {
        std::string _title;
        std::vector<std::string> _imageList;
    };

    bool MarkRead(const std::string& scene, const std::string& id);  // false when it was already
    void OnCloseDialog() const;

    std::map<std::pair<std::string, std::string>, SceneTutorialData> _dataDictionary;  // by scene and id
    std::map<std::string, std::vector<std::string>> _readDictionary;
};
