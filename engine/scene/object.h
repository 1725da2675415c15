// A node of the scene's tree: a name, a place, children in order and the components that make it something.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/scene/component.h"
#include "engine/scene/object_list.h"
#include "engine/scene/rect.h"

class Object final : public Thing {
  public:
    // Below `parent`, or a root of the scene when there is none.
    static Object* Create(std::string name, Object* parent = nullptr);
    static const TypeInfo& Type();
    ~Object() override;

    static constexpr int layerCount = 32;

    std::string name;
    int layer = 0;

    // The tree. Destroyed children stay in it until the frame ends; only look-ups pass them over.
    Object* Parent() const { return parent_; }
    ObjectList Children() const { return children_; }  // as they are now
    void SetParent(Object* parent, bool keepWorldPlace = true);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);            // -1 for last
    Object* Find(std::string_view path) const;  // "A/B/C" below this one, inactive ones too
    std::string Path() const;

    // An inactive object takes its whole subtree out of drawing, touch and frames.
    void SetActive(bool active);
    bool ActiveSelf() const { return activeSelf_; }
    bool IsActive() const { return live_; }

    // Components.
    template <class T>
    T* Add() {
        return static_cast<T*>(Add(T::Type()));
    }
    Component* Add(const TypeInfo& type);
    template <class T>
    T* Get() const {
        return static_cast<T*>(Get(T::Type()));
    }
    Component* Get(const TypeInfo& type) const;  // the first of the type or one derived from it
    template <class T>
    T* GetOrAdd() {
        T* found = Get<T>();
        return found ? found : Add<T>();
    }
    template <class T>
    T* GetInParents() const {  // this object included
        for (const Object* o = this; o; o = o->parent_)
            if (T* found = o->Get<T>()) return found;
        return nullptr;
    }
    template <class T>
    T* GetInChildren(bool inactiveToo = true) const {
        const std::vector<T*> all = GetAllInChildren<T>(inactiveToo);
        return all.empty() ? nullptr : all.front();
    }
    template <class T>
    std::vector<T*> GetAllInChildren(bool inactiveToo = true) const {  // this object included, in tree order
        std::vector<T*> found;
        Collect(T::Type(), inactiveToo, [&](Component* c) { found.push_back(static_cast<T*>(c)); });
        return found;
    }
    std::span<Component* const> Components() const { return components_; }

    // Runs the action of that name on every component that has it; false when none has.
    bool Send(std::string_view action, const ActionValue& value = {});

    // The place, below the parent.
    Vec3 Position() const;  // of the pivot, where there is a Rect
    void SetPosition(Vec3 position);
    const Quat& Rotation() const { return rotation_; }
    void SetRotation(const Quat& rotation);
    Vec3 Scale() const { return scale_; }
    void SetScale(Vec3 scale);
    // The place in the world.
    const Mat4& World() const;
    Vec3 WorldPosition() const { return World().Point({}); }
    void SetWorldPosition(Vec3 position);
    Quat WorldRotation() const;  // below a mirrored parent, turns are mirrored too
    Vec3 WorldScale() const { return parent_ ? parent_->WorldScale() * scale_ : scale_; }
    Vec3 ToWorld(Vec3 local) const { return World().Point(local); }
    Vec3 ToLocal(Vec3 world) const { return World().Inverse().Point(world); }

    // The rectangle, on canvases. Asking for one makes one.
    bool HasRect() const { return rect_ != nullptr; }
    const Rect& GetRect() const;
    void SetRect(const Rect& rect);
    Vec2 Size() const;
    void SetSize(Vec2 size);  // keeps the anchors
    Box Bounds() const;       // from the own pivot
    Vec2 AnchoredPosition() const { return rect_ ? rect_->position : Vec2{}; }
    void SetAnchoredPosition(Vec2 position);

    // Gone for every look-up and Ref when the call returns; freed when the frame ends.
    void Destroy();
    void Destroy(float afterSeconds);
    // Also leaves the parent's children at once.
    void DestroyNow();

  private:
    friend class Game;
    friend class Component;
    friend class TemplateReader;
    friend class Templates;
    friend Object* CopyOf(const Object& original, Object* parent);

    explicit Object(std::string n) : name(std::move(n)) {}
    static Object* CreateAsleep(std::string name, Object* parent);
    void WakeUp();  // after CreateAsleep
    void RefreshLive();
    void TurnOn();
    void TurnOff();
    ObjectList& Siblings() const;
    void Unlink();
    void End();
    void PlaceChanged();
    void Collect(const TypeInfo& type, bool inactiveToo, auto&& found) const;
    Rect& MakeRect();

    Object* parent_ = nullptr;
    ObjectList children_;
    std::vector<Component*> components_;
    std::unique_ptr<Rect> rect_;
    Vec3 position_;  // with a Rect: z only
    Quat rotation_;
    Vec3 scale_{1, 1, 1};
    mutable Mat4 world_;
    mutable bool worldKnown_ = false;
    bool activeSelf_ = true;
    bool live_ = false;    // active, as all its ancestors are
    bool asleep_ = false;  // still being built: no hook runs
    bool persistent_ = false;
};

void Object::Collect(const TypeInfo& type, bool inactiveToo, auto&& found) const {
    if (IsDestroyed() || (!inactiveToo && !live_)) return;
    for (size_t i = 0; i < components_.size(); i++)
        if (components_[i]->GetType().Is(type) && !components_[i]->IsDestroyed()) found(components_[i]);
    for (const Object* child : children_) child->Collect(type, inactiveToo, found);
}

template <class T>
T* Component::Get() const {
    return object_->Get<T>();
}

// A deep copy with the values of its fields; references to what is copied point into the copy.
Object* CopyOf(const Object& original, Object* parent);
