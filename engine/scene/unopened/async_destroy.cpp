#include "engine/scene/unopened/async_destroy.h"

namespace {

void CollectChildrenFirst(Object& object, std::vector<Ref<Object>>& list) {
    for (Object* child : object.Children()) CollectChildrenFirst(*child, list);
    list.push_back(&object);
}

}  // namespace

void AsyncDestroy::Awake() {
    SingletonMono::Awake();
    Game::Current().Keep(object());
}

void AsyncDestroy::Destroy(Object& target, OnDestroyCompleteHandler handler) {
    target.SetActive(false);
    std::vector<Ref<Object>> objects;
    CollectChildrenFirst(target, objects);
    TakeApart(std::move(objects), std::move(handler));
}

Routine AsyncDestroy::TakeApart(std::vector<Ref<Object>> objects, OnDestroyCompleteHandler handler) {
    for (const Ref<Object>& object : objects) {
        if (object) object->Destroy();
        co_await NextFrame();
    }
    handler();
}
