// The tutorial, from the login of a player who has not finished it until its last step. It lies over every screen and
// below every dialog, and gives the script its screens, its battles and its server.
#pragma once

#include "engine/scene/routine.h"
#include "game/tutorial/tutorial_overlay.h"
#include "game/tutorial/tutorial_runner.h"

struct ResponseLogin;
struct ResponseQuestResult;

class TutorialManager : public Component, private TutorialRunner {
    FIELDS(TutorialManager, Component,
        (Ref<TutorialOverlay>, _overlay)
        (Ref<Object>, _touch)  // takes every touch while one is waited for
        (Ref<Object>, _prompt)
        (Ref<Object>, _focusParent)
        (Ref<Object>, _skipButton))
    ACTIONS(TutorialManager, OnClick, OnSkip)

    static void Create(ResponseLogin& login);
    static TutorialManager* Instance() { return instance.Get(); }

    void OnClick();
    void OnSkip();

    void Awake() override;
    void Update() override;
    void LateUpdate() override;

  private:
    void Open(const std::string& script, bool wasBrokenOff);
    void HoldBattle();
    void FetchVersionLists(std::vector<std::string> names, Callback<> then);
    void QuestEnd(Callback<ResponseQuestResult&> answered, Callback<> failed);
    Routine Change(std::string scene, Callback<> arrived);

    void SendStep(int step) override;
    void GoToScene(std::string scene) override;
    void GoToBattle(int questNumber) override;
    void PlayScenario(int mstAdvId) override;
    void SetShown(bool isShown) override { object().SetActive(isShown); }
    bool Show(const TutorialLine& line) override;
    std::function<bool()> DialogIsOpen(const std::string& className) override;
    void SetPaused(bool isPaused) override;
    bool IsPaused() const override { return isPaused_; }
    void Finish() override;

    static inline Ref<TutorialManager> instance;
    // The layer of an unfinished tutorial: it outlives the title, but not the program.
    static inline Ref<Object> begunIn;
    Ref<Object> _focusButton;
    int _questNumber = 0;
    bool isPaused_ = false;  // by the script
};
