// Runs the tutorial's script: line after line, until one of them waits or leads elsewhere. It knows no screen and no
// server; what shows a tutorial derives from this class.
#pragma once

#include <functional>

#include "engine/scene/callback.h"
#include "game/tutorial/tutorial_fighters.h"
#include "game/tutorial/tutorial_script.h"

class TutorialRunner {
  public:
    enum class WaitType {
        None,
        Click,
        Button,
        Dialog,
        Turn,
        TurnDamage,
        Wave,
        BreakEnd,
        Shield,
        Adv,
        SortieChange,
        ResultEnd,
        LineUp
    };
    static constexpr int SkipStep = 9000;  // where a skipped tutorial goes on

    virtual ~TutorialRunner() = default;

    // Goes on from a step that the server has confirmed.
    void Begin(std::string_view script, int step);
    void NextWait();
    void Tick();  // every frame

    bool IsUnderWay() const { return _isTransition; }  // a request or a change of scene
    WaitType Wait() const { return _isTransition ? WaitType::None : _waitStatusType; }
    void Tell(WaitType event);  // ends the wait for such an event
    void OnBreakEnd(Callback<> goOn);
    void OnAdvEnd();

    bool CanSkip() const { return script_.HasStep(SkipStep); }
    void Skip() { isSkipAsked_ = true; }  // as soon as no request and no change of scene is under way
    bool StepSkip(int step);

  protected:
    // Each of these calls `NextWait` when it is done, be it at once.
    virtual void SendStep(int step) = 0;  // but for the last step
    virtual void GoToScene(std::string scene) = 0;
    virtual void GoToBattle(int questNumber) = 0;

    virtual void PlayScenario(int mstAdvId) = 0;  // ends with `OnAdvEnd`
    virtual void SetShown(bool isShown) = 0;
    // Whatever is not about the course or the battle; false for a line that is no command.
    virtual bool Show(const TutorialLine& line) = 0;
    virtual std::function<bool()> DialogIsOpen(const std::string& className) = 0;  // none: no such class
    virtual void SetPaused(bool isPaused) = 0;
    virtual bool IsPaused() const = 0;
    virtual void Finish() = 0;  // before the last step is sent

  private:
    using Condition = std::function<bool()>;

    void Run(const TutorialLine& line);
    void WaitFor(WaitType type, Condition isOver = {});
    void ConnectStep(int step);
    void ChangeScene(std::string scene);
    void QuestStart(int questNumber);
    void StartScenario(const TutorialLine& line);
    void Resume();
    void OnEnd();

    TutorialScript script_;
    TutorialFighters fighters_;
    bool _isTransition = false;  // no wait ends meanwhile
    bool isSkipAsked_ = false;
    WaitType _waitStatusType = WaitType::None;
    Condition isOver_;  // none: the wait is for an event alone
    std::string _tutorialAdvNextScene;
    int _tutorialAdvNextSceneParam = 0;
    Callback<> _breakResume;
};
