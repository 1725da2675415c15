#include "pack/models/stagecraft.h"

#include <fmt/format.h>

#include <numbers>
#include <utility>

namespace models {

namespace {

using Cue = Performance::Cue;

constexpr float chestHeight = 3.6f;
constexpr float frameSeconds = 1.0f / 60;

// From its cue on, a value travels by `way`. Glides add up, so that one may begin before another has ended.
struct Glide {
    float start, seconds;
    Ease ease;
    Vec3 way;

    Vec3 At(float time) const {
        if (time < start) return {};
        return way * (time >= start + seconds ? 1 : Eased(ease, (time - start) / seconds));
    }
};

// "view 0.3 OutQuad x=20" glides; without a time it cuts.
std::vector<Glide> Glides(const Performance& performance, std::string_view word, auto goalOf) {
    std::vector<Glide> glides;
    Vec3 goal;
    for (const Cue& cue : performance.Cues(word)) {
        const MotionLine& line = cue.line;
        const Vec3 before = std::exchange(goal, goalOf(line, goal));
        const bool cuts = line.words.size() == 1;
        glides.push_back({cue.time, cuts ? 0 : line.Number(line.Word(1)) * performance.tempo,
                          cuts ? Ease::Linear : EaseAt(line, 2), goal - before});
    }
    return glides;
}

// The value at every frame, and on both sides of every cut.
ModelKeys Sampled(const std::vector<Glide>& glides, float length, Vec3 start) {
    constexpr float instant = 0.0002f;
    std::vector<float> times{length};
    for (int frame = 0; frame * frameSeconds < length; frame++) times.push_back(frame * frameSeconds);
    for (const Glide& glide : glides)
        if (glide.seconds == 0 && glide.start > 0)
            times.insert(times.end(), {glide.start - instant, glide.start});
    std::ranges::sort(times);
    ModelKeys keys;
    for (const float time : times) {
        keys.push_back({time, start});
        for (const Glide& glide : glides) keys.back().value += glide.At(time);
    }
    return keys;
}

// The picture is knocked along the blow and rattles back.
Vec3 Nudge(const Cue& cue, float time) {
    constexpr float fading = 13, sideways = 62, upDown = 83;
    const float since = time - cue.time;
    if (since < 0) return {};
    return Vec3{-std::cos(since * sideways), std::sin(since * upDown) * 0.8f, 0} *
           (cue.line.Number(cue.line.Word(1)) * std::exp(-since * fading));
}

std::string AddEffect(ModelFile& file, const std::string& parent, const MotionLine& line, float time,
                      Vec3 at) {
    const std::string path = file.AddNew(parent, line.Word(1));
    file.Attach("effects", path, fmt::format(R"("effectName":"{}")", line.Word(1)));
    file.SwitchOnAt(path, time);
    const float size = line.Setting("size", 1);
    file.Set(path, "pos", Short(at));
    if (size != 1) file.Set(path, "scale", Short({size, std::abs(size), 1}));
    if (line.Setting("turn") != 0) file.Set(path, "rot", Short({0, 0, -line.Setting("turn")}));
    return path;
}

// "effect NAME here" stays where the fighter is, "feet" on the ground below, "along" goes with it, and "targets"
// comes once for each of those.
void PlaceEffect(ModelFile& file, const std::string& parent, const Performance& performance, const Cue& cue,
                 const std::vector<float>& targets) {
    const MotionLine& line = cue.line;
    const std::string& where = line.Word(2);
    const Vec3 offset{line.Setting("x"), line.Setting("y"), 0};
    if (where == "targets") {
        for (size_t i = 0; i < targets.size(); i++)
            AddEffect(file, parent, line, cue.time + i * line.Setting("apart"), Vec3{targets[i]} + offset);
        return;
    }
    if (where != "here" && where != "feet" && where != "along")
        line.Fail("an effect is here, feet, along or targets");
    const std::string path =
        AddEffect(file, parent, line, cue.time, (where == "feet" ? Vec3{cue.place.x} : cue.place) + offset);
    if (where != "along") return;
    ModelKeys keys;
    for (const Performance::Frame& frame : performance.frames)
        keys.push_back({frame.time, frame.place + offset});
    file.Move(path, ModelFile::Pos, keys);
}

// "shot NAME 0.2" flies to each target in that time, pointing the way that it goes.
void Shoot(ModelFile& file, const std::string& parent, const Cue& cue, float tempo,
           const std::vector<float>& targets) {
    constexpr int steps = 12;
    const MotionLine& line = cue.line;
    const float seconds = line.Number(line.Word(2)) * tempo, arc = line.Setting("arc");
    const Vec3 from = cue.place + Vec3{line.Setting("x"), line.Setting("y"), 0};
    for (size_t i = 0; i < targets.size(); i++) {
        const float start = cue.time + i * line.Setting("apart");
        const Vec3 way = Vec3{targets[i], chestHeight, 0} - from;
        ModelKeys places, turns;
        for (int step = 0; step <= steps; step++) {
            const float part = static_cast<float>(step) / steps, time = start + seconds * part;
            places.push_back({time, from + way * part + Vec3{0, 4 * arc * part * (1 - part), 0}});
            const float heading = std::atan2(way.y + 4 * arc * (1 - 2 * part), way.x);
            turns.push_back({time, {heading * 180 / std::numbers::pi_v<float>}});
        }
        const std::string path = AddEffect(file, parent, line, start, from);
        file.Move(path, ModelFile::Pos, places);
        file.Move(path, ModelFile::Turn, turns);
        file.Switch(path, start + seconds, false);
    }
}

}  // namespace

void AddCamera(ModelFile& file, const Performance& performance, float x, float side) {
    constexpr Vec3 wide{0, 5.8f, -47};  // sees all six slots
    const std::vector<Glide> views = Glides(performance, "view", [&](const MotionLine& line, Vec3 before) {
        const Vec3 now = wide + before;
        return Vec3{line.Setting("x", now.x), line.Setting("y", now.y), -line.Setting("far", -now.z)} - wide;
    });
    ModelKeys keys = Sampled(views, performance.Length(), wide);
    const std::vector<Cue> nudges = performance.Cues("nudge");
    for (ModelKey& key : keys) {
        for (const Cue& nudge : nudges) key.value += Nudge(nudge, key.time);
        key.value.x = (key.value.x - x) * side;
    }
    // The battle slides "cam" itself, and turns what it sees back by a quarter.
    file.Set("cam", "pos", Short({x * side, 0, 0}));
    file.Set("cam/view", "pos", Short(keys.front().value));
    file.Set("cam/view", "rot", "[0,90,0]");
    file.Attach("cameras", "cam/view", R"("fov":30,"near":0.3,"far":1000)");
    file.Move("cam/view", ModelFile::Pos, keys);

    file.Set("Place/bg", "pos", Short({x * side, 0, 0}));
    const std::vector<Glide> shades = Glides(performance, "shade", [](const MotionLine& line, Vec3) {
        return Vec3{line.Setting("light", 1) - 1};
    });
    if (shades.empty()) return;
    file.Set("Place", "Tint", "{}");
    file.Move("Place", ModelFile::Shade, Sampled(shades, performance.Length(), {1}));
}

void AddStreaks(ModelFile& file) {
    constexpr Box streaks[] = {{{26, 1.5f}, {34, 0.5f}}, {{38, 4.2f}, {44, 0.9f}},  {{25, 7}, {26, 0.4f}},
                               {{44, 9}, {36, 0.5f}},    {{29, 11.5f}, {40, 0.8f}}, {{48, 14}, {30, 0.4f}}};
    std::vector<std::string> points, colors;
    std::vector<size_t> triangles;
    for (const float side : {-1.0f, 1.0f})
        for (const Box& box : streaks) {
            const size_t first = points.size();
            const Vec2 middle = box.Center();
            for (const Vec2 point : {Vec2{box.min.x, middle.y},
                                     {middle.x, box.Max().y},
                                     {middle.x, box.min.y},
                                     {box.Max().x, middle.y}})
                points.push_back(Short({point.x * side, point.y, 0}));
            colors.push_back(R"("#FFF0","#FFFA","#FFFA","#FFF0")");
            triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 1, first + 3, first + 2});
        }
    file.Set("Streaks", "MeshRenderer", PlainMesh("#FFF", points, colors, triangles));
    file.Switch("Streaks", 0, true);
    file.Switch("Streaks", file.length, false);  // the scene stays during the action
}

void AddCues(ModelFile& file, const std::string& parent, const Performance& performance,
             const std::vector<float>& targets) {
    static const std::map<std::string, std::pair<const char*, const char*>> named = {
        {"sound", {"soundEffects", "soundName"}},
        {"voice", {"voices", "soundName"}},
        {"sprite", {"sprites", "spriteName"}},
        {"cutin", {"cutins", "spriteName"}},
    };
    for (const Cue& cue : performance.cues) {
        const std::string& word = cue.line.words.front();
        if (word == "effect") PlaceEffect(file, parent, performance, cue, targets);
        if (word == "shot") Shoot(file, parent, cue, performance.tempo, targets);
        if (!named.contains(word)) continue;
        const auto& [list, key] = named.at(word);
        const std::string path = file.AddNew(parent, word);
        file.Attach(list, path, fmt::format(R"("{}":"{}")", key, cue.line.Word(1)));
        file.SwitchOnAt(path, cue.time);
    }
}

}  // namespace models
