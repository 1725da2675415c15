#include "game/client/tour/tour.h"

#include "game/api/show_error.h"
#include "game/app/scenes/transition_manager.h"
#include "game/client/client.h"
#include "game/client/tour/ways.h"
#include "game/data/card/card_hand_over.h"
#include "game/data/game_settings.h"
#include "game/data/player_prefs_data.h"

namespace {

class Tour : public Tourist {
  public:
    using Tourist::Tourist;

    void Register();
    void OpenScenesWithoutAButton();
    void LookAround();
    void LookAroundTheTitle();

  private:
    void OpenMenu() {
        Tap("Navigation/Toggle");
        Tap("MaskBase/Menu");
    }
    void Open(const std::string& scene) {
        TransitionManager& scenes = *TransitionManager::Instance();
        for (int frames = 0; stage.game.SceneName() != scene || scenes.IsTransition; frames++) {
            if (frames == 2000) throw StageError(scene + " never opened");
            if (stage.game.SceneName() != scene)
                scenes.LoadSceneEffect(scene);  // refused during another change
            PassFrame(1.0 / 30);
        }
    }
};

// From an empty device to the home screen.
void Tour::Register() {
    See("RuleContents/Text", "rules");
    Tap("Rule/Check");
    Tap("Privacy/Check");
    Tap("Buttons/OK");
    See("EditContents/Field", "name");
    Tap("EditContents/Field");
    stage.Type("ソラリス");
    Tap("Buttons/OK");
    See("Buttons/Regist", "confirm");
    Tap("Buttons/Regist");
    TourTutorial(*this);
    See("Buttons/OK", "download");
    Tap("Buttons/OK");
    See("Buttons/OK", "downloaded");
    Tap("Buttons/OK");
    WaitFor("LoginCanvas/Panel");
    Pass(8);  // the stamp is set in it
    See("LoginCanvas/Panel", "login-bonus");
    TapThrough("LoginCanvas/Panel", "TutorialContents");
    TourFirstHelp(*this);
}

void Tour::OpenScenesWithoutAButton() {
    Open("CardSelect");
    See("Canvas/Detail/Panel", "card-select");
    cardHandOver._cardUpdateFlg = true;
    Open("CardSetting");
    See("Grid/Window/Cells/0", "card-setting");
    Open("Preparation");
    Tap("Ways/Friend");
    See("Ways/Battle", "preparation");
    Tap("Ways/Home");
    WaitFor("Quest/Button");
}

void Tour::LookAround() {
    Pass(1);  // the home screen may only just have come
    stage.Tap("Leader/Cards/0/Touch");
    See("Leader", "leader");
    Tap("Info/Button");
    See("WebViewDialog", "news");
    Tap("WebViewDialog/Screen/CloseButton");
    OpenMenu();
    See("MenuPanel", "menu");
    Tap("MenuPanel/Help");
    See("WebViewDialog", "help");
    Tap("WebViewDialog/Screen/CloseButton");
    Tap("MenuPanel/Option");
    See("OptionManager/Panel", "options");
    Tap("Frame/CloseButton");
    OpenMenu();
    Tap("MenuPanel/Title");
    Tap("Buttons/OK");
    WaitFor("Main/Start");
}

void Tour::LookAroundTheTitle() {
    Tap("Main/Linkage");
    See("Select/Issue", "data-linkage");
    Tap("Canvas/BackButton");
    WaitFor("Main/Start");
    Pass(1);        // the fade
    Error refusal;  // the tour's server stays open: this is what it would answer otherwise
    refusal.code = Error::MAINTENANCE;
    refusal.message = "ただいまメンテナンスを行っています。\n終了まで、しばらくお待ちください。";
    ShowError(refusal);
    See("Panel/OkButton", "maintenance");
    Tap("Panel/OkButton");
    WaitFor("Main/Start");
}

}  // namespace

Outcome TakeTour(const std::filesystem::path& package, const std::filesystem::path& pictures) {
    std::filesystem::create_directories(pictures);
    Tour tour(pictures);
    try {
        if (Outcome started = StartClient(package); !started) return started;
        const bool isNewPlayer = PlayerPrefsData::LoginId.Get().empty();
        tour.See("Splash/Name", "splash");
        tour.See("Main/Start", "title");
        if (GameSettings::_connectTarget == GameSettings::Develop) {
            TourTools(tour);
            return {};
        }
        tour.Tap("Main/Start");
        if (isNewPlayer)
            tour.Register();
        else
            TourSelectPresents(tour);
        tour.See("Quest/Button", "home");
        if (!isNewPlayer) return {};
        TourQuests(tour);
        TourRewards(tour);
        TourGrowth(tour);  // while the second copy of a card is still free
        TourDriver(tour);
        TourGifts(tour);
        TourCardList(tour);  // while a card is in no team yet
        TourDecks(tour);
        TourShops(tour);
        TourFriends(tour);
        TourArchive(tour);
        TourRooms(tour);
        tour.OpenScenesWithoutAButton();
        tour.LookAround();
        tour.LookAroundTheTitle();
        return {};
    } catch (const StageError& error) {
        tour.TakePicture("stopped-here");
        return Outcome::Failed(error.what());
    }
}
