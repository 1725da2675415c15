// The login that follows the tutorial: it brings what a new player has not been given yet, and leads to the download of
// everything. It outlives the tutorial and any scene, and goes when it is done.
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

class SecondLogin : public Component {
    FIELDS(SecondLogin, Component, )

    static void Send();

  private:
    Routine Enter();
};

// The scene "TutorialAfterLoad": offers the download, and leads home.
class TutorialAfterLoadControl : public Component {
    FIELDS(TutorialAfterLoadControl, Component, )

    void Start() override { Load(); }

  private:
    Routine Load();
};
