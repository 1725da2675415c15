#include "engine/anim/animator.h"

#include <cmath>
#include <map>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/scene/game.h"
#include "engine/scene/template.h"

using ClipPtr = std::shared_ptr<const AnimationClip>;

static auto& known = *new std::map<std::string, std::weak_ptr<const AnimationClip>, std::less<>>;

void AnimationClip::Forget(const std::function<bool(std::string_view)>& hasChanged) {
    std::erase_if(known, [&](const auto& entry) { return entry.second.expired() || hasChanged(entry.first); });
}

ClipPtr AnimationClip::Find(std::string_view path) {
    if (const auto found = known.find(path); found != known.end())
        if (ClipPtr clip = found->second.lock()) return clip;
    const std::optional<std::string> text = Templates::Text(path);
    if (!text) return Log::Error("there is no clip \"{}\"", path), nullptr;
    const auto clip = std::make_shared<AnimationClip>();
    clip->name = path.substr(path.rfind('/') + 1);
    if (const Outcome read = ReadJson(*text, *clip); !read)
        return Log::Error("{}: {}", path, read.error), nullptr;
    known[std::string(path)] = clip;
    return clip;
}

template <>
const TypeInfo& TypeOf<ClipPtr>() {
    static constexpr CustomType byPath{
        [](const CustomType&, void* value, const Json& json, ReadContext& context) -> std::string {
            auto& clip = *static_cast<ClipPtr*>(value);
            if (json.IsObject()) {  // written out in the template
                const auto own = std::make_shared<AnimationClip>();
                Outcome read = ReadValue(json, AnimationClip::Type(), own.get(), context);
                clip = own;
                return read.error;
            }
            clip = AnimationClip::Find(json.Text());
            return clip ? "" : "there is no such clip";
        },
        [](const void*, JsonWriter& writer) { writer.Null(); },
    };
    static const TypeInfo info = [] {
        TypeInfo clip = fields_detail::Plain<ClipPtr>("clip", Kind::Custom);
        clip.custom = &byPath;
        return clip;
    }();
    return info;
}

std::vector<std::unique_ptr<Animator::State>>& Animator::States() {
    for (size_t i = states_.size(); i < clips.size(); i++) {
        auto state = std::make_unique<State>();
        state->clip = clips[i];
        state->events = clips[i]->events;
        states_.push_back(std::move(state));
    }
    return states_;
}

void Animator::AddClip(ClipPtr clip) { clips.push_back(std::move(clip)); }

Animator::State* Animator::Find(std::string_view clipName) {
    for (const auto& state : States())
        if (state->clip->name == clipName) return state.get();
    return nullptr;
}

void Animator::AddEvent(State& state, float time, std::string name) {
    AnimationEvent event;
    event.time = time;
    event.name = std::move(name);
    state.events.push_back(std::move(event));
}

void Animator::Play() {
    if (!States().empty()) Begin(*states_.front());
}

bool Animator::Play(std::string_view clipName) {
    State* state = Find(clipName);
    if (state) Begin(*state);
    return state;
}

void Animator::Begin(State& state) {
    current_ = &state;
    state.time = 0;
    state.playing = true;
    Apply(*state.clip, 0, 0);
}

void Animator::Stop() {
    if (current_) current_->playing = false;
}

void Animator::Animate() {
    State* const state = current_;
    if (!IsPlaying()) return;
    const float step = Game::Current().DeltaTime() * state->speed;
    if (step == 0) return;
    const float length = state->Length();
    const float from = state->time, to = from + step;
    const bool ends = to >= length;
    state->time = ends && state->clip->loop && length > 0 ? std::fmod(to, length) : std::min(to, length);
    state->playing = !ends || state->clip->loop;
    Apply(*state->clip, from, ends ? length : to);
    if (ends && state->clip->loop) Apply(*state->clip, 0, state->time);

    // An event may play another clip, or end this player.
    const Ref<Animator> self = this;
    const std::vector<AnimationEvent> events = state->events;
    for (const AnimationEvent& event : events) {
        const bool due = (event.time >= from && event.time < to) || (ends && event.time >= length);
        const bool again = ends && state->clip->loop && event.time < state->time && event.time < from;
        if (!due && !again) continue;
        if (!object().Send(event.name))
            Log::Warning("nobody hears \"{}\" on {}", event.name, object().Path());
        if (!self || !IsOn()) return;
    }
}

// Objects are looked up each time: one may have been replaced by another of its name.
void Animator::Apply(const AnimationClip& clip, float from, float to) {
    for (const AnimationTrack& track : clip.tracks) {
        Object* target = track.path.empty() ? &object() : object().Find(track.path);
        if (!target) continue;
        if (!track.pos.IsEmpty()) {
            const Curve::Values at = track.pos.At(to);
            target->SetPosition({at[0], at[1], at[2]});
        }
        if (!track.rot.IsEmpty()) {
            const Curve::Values at = track.rot.At(to);
            target->SetRotation(track.rot.Width() == 1 ? Quat::AngleAxis(at[0], {0, 0, 1})
                                                       : Quat::Euler({at[0], at[1], at[2]}));
        }
        if (!track.scale.IsEmpty()) {
            const Curve::Values at = track.scale.At(to);
            const size_t width = track.scale.Width();
            target->SetScale({at[0], at[width > 1 ? 1 : 0], width > 2 ? at[2] : 1});
        }
        if (track.active.IsEmpty()) continue;
        // Every switch on the way counts: a pulse shorter than a frame still starts its sound.
        if (from == to) target->SetActive(track.active.At(to)[0] != 0);
        const bool last = to >= clip.length;
        track.active.ForEachBetween(from, last ? to + 1 : to, [&](float on) { target->SetActive(on != 0); });
    }
}
