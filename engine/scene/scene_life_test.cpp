#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/scene/event.h"
#include "engine/scene/game.h"
#include "engine/scene/routine.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"

// What happens when things go while somebody still works on them. The sanitizers see most of what these tests are for.

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Hooked : public Component {
    FIELDS(Hooked, Component,
        (std::vector<Ref<Object>>, others)
        (Event<>, onCall))
    ACTIONS(Hooked, Count)

    std::function<void()> onEnable, onStart, onUpdate, onDisable, onDestroy;
    int updates = 0, calls = 0;

    void OnEnable() override { Run(onEnable); }
    void Start() override { Run(onStart); }
    void Update() override {
        updates++;
        Run(onUpdate);
    }
    void OnDisable() override { Run(onDisable); }
    void OnDestroy() override { Run(onDestroy); }
    void Count() { calls++; }

    Routine DestroyItself() {
        co_await NextFrame();
        object().Destroy();
        updates = 100;  // it still stands until the frame ends
        co_await NextFrame();
        ADD_FAILURE() << "a routine went on without its owner";
    }

  private:
    static void Run(const std::function<void()>& hook) {
        if (hook) hook();
    }
};

class SceneLifeTest : public testing::Test {
  protected:
    static Hooked& Add(std::string name, Object* parent = nullptr) {
        return *Object::Create(std::move(name), parent)->Add<Hooked>();
    }
    Game game;
};

TEST_F(SceneLifeTest, HooksMayDestroyAndMoveAnything) {
    Hooked &parent = Add("Parent"), &first = Add("First", &parent.object()),
           &second = Add("Second", &parent.object());
    Object* home = Object::Create("Home");
    first.onDisable = [&] { second.object().DestroyNow(); };
    first.onDestroy = [&] { parent.object().Destroy(); };
    parent.onDestroy = [&] { Add("Late", &parent.object()).onDestroy = [&] { Add("Later", home); }; };
    parent.onUpdate = [&] { parent.object().Destroy(); };
    game.Step(0.1);
    game.Step(0.1);
    EXPECT_THAT(game.Roots(), ElementsAre(home));
    EXPECT_TRUE(home->Find("Later"));
}

TEST_F(SceneLifeTest, WhatIsPutBelowTheDestroyedGoesWithIt) {
    Object* parent = Object::Create("Parent");
    Ref<Hooked> moved = &Add("Moved");
    Object* child = Object::Create("Child", parent);
    game.Step(0.1);
    parent->Destroy();
    moved->object().SetParent(parent);
    EXPECT_FALSE(moved);
    child->SetParent(nullptr);  // comes too late
    child->DestroyNow();
    game.Step(0.1);
    game.Step(0.1);
    EXPECT_TRUE(game.Roots().empty());
}

TEST_F(SceneLifeTest, ASceneChangeTakesRootsThatHooksTakeAwayMeanwhile) {
    Object* before = Object::Create("Before");
    Hooked& middle = Add("Middle");
    Object::Create("After");
    Object::Create("Last");
    middle.onDestroy = [&] {
        before->DestroyNow();
        Object::Create("Made");
    };
    game.BeginScene("Next");
    game.Step(0.1);
    EXPECT_TRUE(game.Roots().empty());
}

TEST_F(SceneLifeTest, NothingIsDrawnBeforeItsStart) {
    std::vector<std::string> order;
    game.drawing.push_back([&] { order.push_back("draw"); });
    Hooked& maker = Add("Maker");
    maker.onUpdate = [&] {
        if (maker.updates == 1) Add("Made").onStart = [&] { order.push_back("start"); };
    };
    game.Step(0.1);
    EXPECT_THAT(order, ElementsAre("start", "draw"));
}

TEST_F(SceneLifeTest, RoutinesAndTweensMayEndTheirOwnObject) {
    Ref<Hooked> hooked = &Add("A");
    const Routine routine = hooked->DestroyItself();
    game.Step(0.1);
    EXPECT_FALSE(hooked);
    game.Step(0.1);
    EXPECT_TRUE(routine.IsDone());

    Object* object = Object::Create("B");
    int steps = 0;
    Tween::Value(*object, 0, 1, 1, [&](float) {
        steps++;
        Object::Create("C");
        object->Destroy();
        for (int i = 0; i < 100; i++) Tween::Move(*game.Find("C"), {}, 1);  // moves the list of tweens
    }).Then([] { ADD_FAILURE() << "a completion ran without its object"; });
    game.Step(2);
    game.Step(2);
    EXPECT_EQ(steps, 1);
}

TEST_F(SceneLifeTest, ListenersMayChangeTheirEvent) {
    Event<> event;
    Object* owner = Object::Create("Owner");
    int first = 0, added = 0, removed = 0;
    event.Add(nullptr, [&] {
        first++;
        event.Remove(owner);
        for (int i = 0; i < 50; i++) event.Add(nullptr, [&] { added++; });
        if (first == 1) event();
    });
    event.Add(owner, [&] { removed++; });
    event();
    EXPECT_EQ(first, 2);
    EXPECT_EQ(removed, 0);
    EXPECT_EQ(added, 50);  // those that came before the inner call
}

TEST_F(SceneLifeTest, AnEventThatNeverHappensForgetsTheDead) {
    Event<> event;
    const auto held = std::make_shared<int>();
    for (int i = 0; i < 1000; i++) {
        Object* owner = Object::Create("Owner");
        event.Add(owner, [held] {});
        owner->Destroy();
        game.Step(0.1);
    }
    EXPECT_LE(held.use_count(), 10);
}

TEST_F(SceneLifeTest, ACopyMayStandInItsOriginal) {
    Object* top = Object::Create("Top");
    Object* inner = Object::Create("Inner", top);
    Object* copy = CopyOf(*top, inner);
    EXPECT_EQ(copy->Parent(), inner);
    ASSERT_TRUE(copy->Find("Inner"));
    EXPECT_TRUE(copy->Find("Inner")->Children().empty());
}

TEST_F(SceneLifeTest, OverridesReplaceReferencesAndBindings) {
    Templates::SetSource([](std::string_view path) -> std::optional<std::string> {
        if (path == "Inner")
            return R"({ "name": "Inner", "children": [{"name": "A"}, {"name": "B"}],
                        "Hooked": { "others": ["A", "B", "A"], "onCall": "Hooked.Count" } })";
        if (path == "Snake") return R"({ "children": [{ "template": "Snake" }] })";
        return std::nullopt;
    });
    Object* outer = Templates::CreateFromText(
        R"({ "template": "Inner", "Hooked": { "others": ["B"], "onCall": ["Hooked.Count"] } })", "outer");
    ASSERT_TRUE(outer);
    auto* hooked = outer->Get<Hooked>();
    ASSERT_EQ(hooked->others.size(), 1u);
    EXPECT_EQ(hooked->others[0], outer->Find("B"));
    hooked->onCall();
    EXPECT_EQ(hooked->calls, 1);

    std::string logged;
    Log::sink = [&](Log::Level, std::string_view line) { logged += line; };
    EXPECT_FALSE(Templates::Create("Snake"));
    EXPECT_THAT(logged, HasSubstr("takes itself in"));
    Log::sink = nullptr;
    Templates::SetSource(nullptr);
}

}  // namespace
