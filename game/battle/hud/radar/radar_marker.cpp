#include "game/battle/hud/radar/radar_marker.h"

#include <limits>

#include "engine/base/random.h"
#include "engine/scene/tween.h"
#include "game/battle/engine/fighter/battle_character_status.h"
#include "game/battle/hud/hud_util.h"

namespace battle {

namespace {

struct Ring {
    int near, far, halfHeight;
};
constexpr Ring rings[RadarMarker::RingCount] = {{30, 165, 95}, {190, 347, 145}, {387, 520, 145}};

struct Blink {
    float from, to, seconds;
};
constexpr Blink blinks[] = {
    {1, 0.5f, 0.2f}, {0.5f, 0.9f, 0.2f}, {0.9f, 0.4f, 0.2f}, {0.4f, 0.8f, 0.2f}, {0.8f, 0, 0.4f}};

}  // namespace

void RadarMarker::setMarker(const BattleCharacterStatus& fighter, int ring, bool showsDot, bool showsFace) {
    _IsEnemy = fighter.IsEnemy();
    _RadarMarker->sprite = LoadSprite("Battle/Sprites/Radar/1120_light_{}", fighter.IsBoss() ? "en_boss"
                                                                            : _IsEnemy       ? "en"
                                                                                             : "ch");
    _RadarMarker->SetNativeSize();
    if (showsFace) _charaIcon->sprite = LoadSprite("otherdl/battle/radar/radar_{:04}", fighter.m_TextureID);
    Show(_RadarMarker, showsDot);
    Show(_charaIcon, showsFace);

    const Vec3 place = FreePlace(ring);
    _RadarMarker->object().SetPosition(place);
    _charaIcon->object().SetPosition(place);
}

// Drawn by lot until no dot or face lies on another, or else the best of many lots.
Vec3 RadarMarker::FreePlace(int ring) const {
    constexpr int lots = 200;
    const Box dot = _RadarMarker->object().Bounds(), face = _charaIcon->object().Bounds();
    const Vec2 room{face.size.x, face.Max().y - dot.min.y};  // a face stands above its dot
    const Ring& within = rings[ring - 1];
    std::vector<Vec3> taken;
    for (const RadarMarker* other : object().Parent()->GetAllInChildren<RadarMarker>())
        if (other != this && other->_RadarMarker->object().ActiveSelf())
            taken.push_back(other->_RadarMarker->object().Position());

    Vec3 best;
    float farthest = -1;
    for (int lot = 0; lot < lots && farthest < 1; lot++) {
        const int x = Random::Shared().Range(within.near, within.far),
                  y = Random::Shared().Range(-within.halfHeight, within.halfHeight);
        const Vec3 place{static_cast<float>(_IsEnemy ? -x : x), static_cast<float>(y), 0};
        float gap = std::numeric_limits<float>::max();
        for (const Vec3& other : taken)
            gap = std::min(gap, std::max(std::abs(place.x - other.x) / room.x, std::abs(place.y - other.y) / room.y));
        if (gap > farthest) farthest = gap, best = place;
    }
    return best;
}

void RadarMarker::clearMarker(Callback<> then) {
    clearAction = std::move(then);
    fadeMarker(0);
}

void RadarMarker::fadeMarker(size_t step) {
    if (step == std::size(blinks)) {
        object().Destroy();
        return clearAction.Once();
    }
    const Blink& blink = blinks[step];
    const auto fade = [this](float alpha) { _RadarMarker->color.a = _charaIcon->color.a = alpha; };
    Tween::Value(object(), blink.from, blink.to, blink.seconds, {this, fade}).Then({this, [this, step] {
        fadeMarker(step + 1);
    }});
}

// As if the radar looked closer: the dot ends 1.4 times as far from the middle.
void RadarMarker::CloseIn(float seconds) {
    Tween::Move(object(), _RadarMarker->object().Position() * (1 / 2.5f), seconds);
}

}  // namespace battle
