// An authored motion of a tree of objects: curves that move, turn, scale and switch the objects at their paths, and
// events at their times. Clips are shared; templates name them by path:
//
//     { "length": 1.2, "loop": true,
//       "tracks": [ { "path": "Body/Arm", "rot": [[0, 0], [0.6, 30, "InOutQuad"], [1.2, 0]] },
//                   { "path": "Spark", "active": [[0, false], [0.5, true], [0.7, false]] } ],
//       "events": [ { "time": 0.5, "name": "OnDamageEnable" } ] }
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/anim/curve.h"

struct AnimationEvent : Record {
    FIELDS(AnimationEvent, Record,
        (float, time)
        (std::string, name))
};

struct AnimationTrack : Record {
    FIELDS(AnimationTrack, Record,
        (std::string, path)  // below the player's object; empty for that object itself
        (Curve, pos)
        (Curve, rot)    // degrees: about z, or about x, y and z
        (Curve, scale)
        (Curve, active))
};

struct AnimationClip : Record {
    FIELDS(AnimationClip, Record,
        (std::string, name)
        (float, length)
        (bool, loop)
        (std::vector<AnimationTrack>, tracks)
        (std::vector<AnimationEvent>, events))

    static std::shared_ptr<const AnimationClip> Find(std::string_view path);  // none, and a line in the log
    static void Forget(const std::function<bool(std::string_view path)>& hasChanged);  // as Templates does
};

// A field that names a clip by its path.
template <>
const TypeInfo& TypeOf<std::shared_ptr<const AnimationClip>>();
