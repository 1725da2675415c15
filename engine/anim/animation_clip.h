// An authored motion of a tree of objects: curves that move, turn, scale, tint and switch the objects at their paths, and
// events at their times. Clips are shared; templates write them out or name them by path:
//
//     { "length": 1.2, "loop": true,
//       "tracks": [ { "path": "Body/Arm", "rot": [[0, 0], [0.6, 30, "InOutQuad"], [1.2, 0]] },
//                   { "path": "Body", "emission": [[0.5, 0], [0.5, 1], [0.7, 0]], "color": [[1, 1, 1, 1, 1], [1.2, 1, 1, 1, 0]] },
//                   { "path": "Spark", "active": [[0, false], [0.5, true], [0.7, false]] } ],
//       "events": [ { "time": 0.5, "name": "OnDamageEnable" } ] }
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/anim/curve.h"
#include "engine/draw/shared.h"

// Behind those of the same time.
template <class Timed>
void InsertByTime(std::vector<Timed>& list, Timed entry) {
    const auto place = std::ranges::upper_bound(list, entry.time, {}, &Timed::time);
    list.insert(place, std::move(entry));
}

struct AnimationEvent : Record {
    FIELDS(AnimationEvent, Record,
        (float, time)
        (std::string, name))
};

struct AnimationTrack : Record {
    FIELDS(AnimationTrack, Record,
        (std::string, path)  // below the player's object; empty for that object itself
        (Curve, pos)
        (Curve, rot)  // degrees: about z, or about x, y and z
        (Curve, scale)
        (Curve, color)     // of the object's Tint: a grey, or red, green, blue and perhaps alpha
        (Curve, emission)  // likewise
        (Curve, active))
};

struct AnimationClip : Record {
    FIELDS(AnimationClip, Record,
        (std::string, name)  // the end of its path, unless it says another
        (float, length)
        (bool, loop)
        (std::vector<AnimationTrack>, tracks)
        (std::vector<AnimationEvent>, events))

    struct Switch {
        float time;
        size_t track;
        bool on;
    };

    // None, and a line in the log, when there is none.
    static Shared<AnimationClip> Find(std::string_view path) { return Shared<AnimationClip>::Find(path); }
    std::string Prepare();

    std::vector<Switch> switches;  // of all tracks, in order of time
};
