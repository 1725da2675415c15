// Takes a large tree of objects apart over many frames, one object in each and children before their parents, so that no
// frame is held up.
#pragma once

#include "engine/scene/callback.h"
#include "engine/scene/routine.h"
#include "engine/scene/singleton_mono.h"

class AsyncDestroy : public SingletonMono<AsyncDestroy> {
    FIELDS(AsyncDestroy, SingletonMono<AsyncDestroy>, )

    using OnDestroyCompleteHandler = Callback<>;

    void Awake() override;  // lives through scene changes

    // Switches the target off at once. The handler runs a frame after its last object has gone.
    void Destroy(Object& target, OnDestroyCompleteHandler handler = {});
    void Unload() { Destroy(object()); }

  private:
    Routine TakeApart(std::vector<Ref<Object>> objects, OnDestroyCompleteHandler handler);
};
