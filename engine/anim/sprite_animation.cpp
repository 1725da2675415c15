#include "engine/anim/sprite_animation.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/draw/painter.h"
#include "engine/scene/game.h"

const SpriteAnimationTake* SpriteAnimation::Take() const {
    const size_t index = static_cast<size_t>(animation);
    return index < film.animations.size() ? &film.animations[index] : nullptr;
}

int SpriteAnimation::Find(std::string_view name) const {
    const auto found = std::ranges::find(film.animations, name, &SpriteAnimationTake::name);
    return found == film.animations.end() ? -1 : static_cast<int>(found - film.animations.begin());
}

float SpriteAnimation::FrameOf(const std::string& label, int offset) const {
    const SpriteAnimationTake& take = *Take();
    const int last = std::max(1, take.frames) - 1;
    int frame = label == "_end" ? last : 0;
    for (const SpriteAnimationLabel& known : take.labels)
        if (known.name == label) frame = known.frame;
    return static_cast<float>(std::clamp(frame + offset, 0, last));
}

void SpriteAnimation::Play(int index, SpriteAnimationRange range) {
    animation = index;
    if (!Take()) return Log::Warning("{} has no animation {}", object().Path(), index);
    first_ = frame_ = FrameOf(range.from, range.fromOffset);
    last_ = std::max(first_, FrameOf(range.to, range.toOffset));
    range_ = std::move(range);
    left_ = playCount;
    playing_ = true;
}

void SpriteAnimation::SetFrame(int frame) { frame_ = std::clamp(static_cast<float>(frame), first_, last_); }

void SpriteAnimation::SetPicture(int index, SpritePtr picture) {
    const size_t at = static_cast<size_t>(index);
    if (at < film.pictures.size()) film.pictures[at] = std::move(picture);
}

SpritePtr SpriteAnimation::FindCell(std::string_view map, std::string_view cell) const {
    const auto cells = std::ranges::find(film.cellMaps, map, &SpriteAnimationCellMap::name);
    if (cells == film.cellMaps.end()) return nullptr;
    const auto found = std::ranges::find(cells->cells, cell, &SpriteAnimationCell::name);
    return found == cells->cells.end() ? nullptr : found->picture;
}

void SpriteAnimation::SetPartPicture(std::string_view part, SpritePtr picture) {
    partPictures_[std::string(part)] = std::move(picture);
}

bool SpriteAnimation::IsSeenBy(const Camera& camera) const {
    const DrawView* shownBy = view ? view.Get() : object().GetInParents<DrawView>();
    return shownBy ? shownBy->camera == &camera : Drawable::IsSeenBy(camera);
}

void SpriteAnimation::Animate() {
    if (!playing_) return;
    const Game& game = Game::Current();
    frame_ += (realTime ? game.RealDeltaTime() : game.DeltaTime()) * film.fps * speed;
    if (frame_ < last_) return;
    if (playCount == 0 || --left_ > 0) {
        frame_ = last_ > first_ ? first_ + std::fmod(frame_ - last_, last_ - first_) : first_;
        return;
    }
    frame_ = last_;
    playing_ = false;
    onEnd();
    if (destroyAtEnd && !playing_) object().Destroy();
}

float SpriteAnimation::Value(const Curve& curve, size_t index, float otherwise) const {
    return curve.IsEmpty() ? otherwise : curve.At(frame_)[std::min(index, curve.Width() - 1)];
}

void SpriteAnimation::Draw(Painter& painter) {
    const SpriteAnimationTake* take = Take();
    if (!take || hidden) return;
    struct Shown {
        Mat4 place;
        float alpha;
    };
    const Mat4 own = painter.matrix;
    std::vector<Shown> shown;
    shown.reserve(take->parts.size());
    for (const SpriteAnimationPart& part : take->parts) {
        const size_t parent = static_cast<size_t>(part.parent);
        const Shown above = parent < shown.size() ? shown[parent] : Shown{own, color.a};
        const Mat4 place = Mat4::Place({Value(part.pos, 0, 0), Value(part.pos, 1, 0), 0},
                                       Quat::AngleAxis(Value(part.rot, 0, 0), {0, 0, 1}),
                                       {Value(part.scale, 0, 1), Value(part.scale, 1, 1), 1});
        shown.push_back({above.place * place, above.alpha * Value(part.alpha, 0, 1)});

        const size_t picture = static_cast<size_t>(part.picture);
        static const Sprite plain;
        const auto other = partPictures_.find(part.name);
        const Sprite* sprite = other != partPictures_.end() && other->second ? other->second.get()
                               : picture < film.pictures.size()              ? film.pictures[picture].get()
                                                                             : &plain;
        if (!sprite || shown.back().alpha <= 0) continue;
        const Vec2 size = part.size == Vec2{} ? sprite->Size() : part.size;
        if (size == Vec2{}) continue;
        painter.matrix = shown.back().place;
        painter.blend = part.blend;
        painter.Draw(*sprite, {-(size * sprite->pivot), size},
                     color.WithAlpha(shown.back().alpha) * part.color);
    }
    painter.matrix = own;
}
