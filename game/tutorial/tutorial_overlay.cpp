#include "game/tutorial/tutorial_overlay.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/base/text.h"
#include "engine/scene/game.h"
#include "engine/scene/tween.h"
#include "game/assets/resource_manager.h"

namespace {

constexpr float glanceSeconds = 0.6f;

void ShowAt(Object& object, Vec2 at) {
    object.SetPosition({at.x, at.y, 0});
    object.SetActive(true);
}

void Cover(Object& panel, Vec2 from, Vec2 to) {
    panel.SetSize(to - from);
    ShowAt(panel, (from + to) / 2);
}

}  // namespace

void TutorialOverlay::Run(const TutorialLine& line) {
    using Line = const TutorialLine&;
    using Self = TutorialOverlay&;
    // clang-format off
    static const std::map<std::string_view, void (*)(Self, Line)> commands = {
        {"[MaskOpen]",        [](Self o, Line l) { o.MaskOpen(l.Point(), l.Point(2)); }},
        {"[MaskFull]",        [](Self o, Line)   { o.MaskFull(); }},
        {"[MaskClear]",       [](Self o, Line)   { o.MaskClear(); }},
        {"[SetNaviMessage]",  [](Self o, Line l) { o.SetNaviMessage(l.Point(), l.Field(2), l.Field(3)); }},
        {"[HideNaviMessage]", [](Self o, Line)   { o._naviFrame->SetActive(false); }},
        {"[SetArrow]",        [](Self o, Line l) { o.SetArrow(l.Point(), l.Field(2)); }},
        {"[HideArrow]",       [](Self o, Line)   { o._arrowObject->SetActive(false); }},
        {"[SetPush]",         [](Self o, Line l) { ShowAt(*o._pushObject, l.Point()); }},
        {"[HidePush]",        [](Self o, Line)   { o._pushObject->SetActive(false); }},
        {"[SetImage]",        [](Self o, Line l) { o.SetImage(l.Point(), l.Field(2)); }},
        {"[HideImage]",       [](Self o, Line)   { o._imageObject->object().SetActive(false); }}};
    // clang-format on
    if (const auto command = commands.find(line.word); command != commands.end())
        command->second(*this, line);
}

void TutorialOverlay::Clear() {
    MaskClear();
    for (Object* part : {_naviFrame.Get(), _arrowObject.Get(), _pushObject.Get(), &_imageObject->object()})
        part->SetActive(false);
}

bool TutorialOverlay::IsMessageNew() const { return Game::Current().RealTime() < readableAt_; }

void TutorialOverlay::MaskOpen(Vec2 corner, Vec2 size) {
    const Vec2 half = _baseMask->Size() / 2, far = corner + size;
    Cover(*_maskArray[0], {-half.x, -half.y}, {corner.x, half.y});
    Cover(*_maskArray[1], {corner.x, far.y}, {far.x, half.y});
    Cover(*_maskArray[2], {far.x, -half.y}, half);
    Cover(*_maskArray[3], {corner.x, -half.y}, {far.x, corner.y});
}

void TutorialOverlay::MaskFull() {
    MaskClear();
    const Vec2 half = _baseMask->Size() / 2;
    Cover(*_maskArray[0], {-half.x, -half.y}, half);
}

void TutorialOverlay::MaskClear() {
    for (const Ref<Object>& panel : _maskArray) panel->SetActive(false);
}

void TutorialOverlay::SetNaviMessage(Vec2 at, const std::string& icon, const std::string& text) {
    ShowAt(*_naviFrame, at);
    readableAt_ = Game::Current().RealTime() + glanceSeconds;
    _naviMessage->text = Replace(text, "\\n", "\n");
    _naviIcon->sprite = ResourceManager::LoadAsset("Tutorial/Sprites/tutorial_ch_" + icon);
    Tween::StopAll(*_naviFrame);
    _naviFrame->SetScale({0.9f, 0.9f, 1});
    Tween::Scale(*_naviFrame, {1, 1, 1}, 0.25f).With(Ease::OutBack).RealTime();
}

void TutorialOverlay::SetArrow(Vec2 at, const std::string& direction) {
    const float degrees = direction == "U" ? 90 : direction == "L" ? 180 : direction == "D" ? 270 : 0;
    _arrowObject->SetRotation(Quat::Euler({0, 0, degrees}));
    ShowAt(*_arrowObject, at);
}

void TutorialOverlay::SetImage(Vec2 at, const std::string& path) {
    _imageObject->sprite = ResourceManager::LoadAsset(path);
    _imageObject->SetNativeSize();
    ShowAt(_imageObject->object(), at);
}

void TutorialArrow::Update() {
    constexpr float perFrame = 0.05f, lighting = 0.25f, fading = 0.15f;  // of one round
    _count = std::fmod(_count + perFrame, 1.f);
    const float left = std::min((1 - _count) / fading, 1.f);
    for (float start = 0; Image * chevron : {_arrow_00.Get(), _arrow_01.Get(), _arrow_02.Get()}) {
        chevron->color = {1, 1, 1, std::clamp((_count - start) / lighting, 0.f, left)};
        start += lighting;
    }
}
