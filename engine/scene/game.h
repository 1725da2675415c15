// The running game: the tree's roots, the clocks, and the frame that runs everything in its order.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"

class RoutineRunner;
class TweenRunner;

class Game {
  public:
    Game();
    ~Game();
    static Game& Current();

    // One frame, `seconds` of real time after the last one: clock, arrivals, Start and Update, routines, tweens,
    // animations, LateUpdate, drawing, freeing.
    void Step(double seconds);
    // Waits for so many seconds of the clock on the wall, until the next frame is due. What comes from the network and
    // the disk meanwhile is handed over at once, so that downloads are as fast at 30 frames a second as at 60.
    void Rest(double seconds);

    // Clocks, in seconds. Game time is real time × timeScale.
    float timeScale = 1;
    int frameRate = 30;  // the most frames a second that the program's loop runs
    float DeltaTime() const { return deltaTime_; }
    float RealDeltaTime() const { return realDeltaTime_; }
    double Time() const { return time_; }
    double RealTime() const { return realTime_; }
    int64_t FrameCount() const { return frame_; }

    // Looks through the active scene and what survives scene changes; the destroyed are passed over.
    Object* Find(std::string_view name) const;      // the first of that name, anywhere, inactive too
    Object* FindPath(std::string_view path) const;  // "Root/Child/Grandchild"
    template <class T>
    T* Find() const {
        const std::vector<T*> all = FindAll<T>();
        return all.empty() ? nullptr : all.front();
    }
    template <class T>
    std::vector<T*> FindAll(bool inactiveToo = true) const {
        std::vector<T*> found;
        for (const Object* root : roots_)
            for (T* component : root->GetAllInChildren<T>(inactiveToo)) found.push_back(component);
        return found;
    }
    ObjectList Roots() const { return roots_; }

    // Scenes. A change destroys every root that is neither kept nor one of the new scene's.
    void BeginScene(std::string name, std::span<Object* const> newRoots = {});
    const std::string& SceneName() const { return sceneName_; }
    void Keep(Object& root) { root.persistent_ = true; }

    // What brings touches, replies and finished loads in step 2, and what lays out and draws in step 7.
    std::vector<std::function<void()>> arrivals;
    std::vector<std::function<void()>> drawing;

    bool quit = false;

    RoutineRunner& Routines() { return *routines_; }
    TweenRunner& Tweens() { return *tweens_; }

  private:
    friend class Object;
    friend class Component;

    // Components that have one kind of frame step, by order, then by when they were switched on.
    class StepList {
      public:
        explicit StepList(uint8_t bit) : bit_(bit) {}
        void Add(Component& component);
        void Run(void (Component::*step)());
        void DropDestroyed();

      private:
        const uint8_t bit_;  // in Component::listed_
        std::vector<Component*> list_;
        std::vector<Component*> added_;  // join with the next Run
    };

    void SwitchedOn(Component& component);
    void RunStarts();
    void FreeDestroyed();

    ObjectList roots_;
    std::string sceneName_;
    std::vector<Component*> starting_;
    StepList updates_{1}, animations_{2}, lateUpdates_{4};
    std::vector<Thing*> destroyed_;
    std::vector<std::pair<double, Ref<Object>>> endings_;  // game time at which to destroy
    std::unique_ptr<RoutineRunner> routines_;
    std::unique_ptr<TweenRunner> tweens_;
    double time_ = 0, realTime_ = 0;
    float deltaTime_ = 0, realDeltaTime_ = 0;
    int64_t frame_ = 0;
};
