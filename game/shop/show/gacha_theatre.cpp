#include "game/shop/show/gacha_theatre.h"

#include "game/audio/simple_audio_manager.h"
#include "game/parts/quick_sound.h"

namespace {

constexpr double frame = 1.0 / 30;
constexpr int CHARACTER_FALL_START_FRAME = 28, fallFrames = 18;
constexpr int firstCapsuleFrame = 17, framesBetweenCapsules = 7;
constexpr double restAfterLastCapsule = 0.75;  // seconds to see their colours
constexpr float perchScale = 0.62f, launchArc = 70;

}  // namespace

void GachaTheatre::Set(const std::vector<Card>& cards, DrawHints hints, bool isJikuusekiGacha) {
    hints_ = std::move(hints);
    if (hints_._isGoldenCurtain)
        for (const CurtainCell& cell : _curtain) cell.part->sprite = cell.golden;
    if (!isJikuusekiGacha) _machineBody->sprite = _machineLow;
    for (const Card& card : cards) {
        Object& capsule = *_capsule.Create(_capsuleParent.Get());
        capsule.name = "Capsule" + std::to_string(capsules.size());
        capsule.SetAnchoredPosition(_mouth);
        capsule.SetScale({0.2f, 0.2f, 1});
        capsule.SetActive(false);
        capsules.emplace_back(capsule.Get<GachaCapsule>())->Fill(card);
    }
    QuickSound::Load(*this, SoundName::Fall);
}

Routine GachaTheatre::OpenCurtain() {
    SimpleAudioManager::Instance()->PlayJingle("gacha_curtain");
    _machine->Play("wake");
    const std::vector<int>& slots = hints_._characterAnimationIndexList;
    for (size_t i = 0; i < slots.size(); i++)
        PlayCharacterFallAnimation(slots[i], CHARACTER_FALL_START_FRAME * frame + hints_.DelayOf(i));
    co_await PlayPhase("first");
}

Routine GachaTheatre::PlayCharacterFallAnimation(int slot, double delay) {
    co_await Seconds(delay);
    _charaAnimationRootArray[static_cast<size_t>(slot)]->SetActive(true);
    co_await Seconds(fallFrames * frame);
    QuickSound::Play(SoundName::Fall);
}

// Follows the time of the phase's clip, so that the capsules come out in step with it.
Routine GachaTheatre::RollOut() {
    SimpleAudioManager::Instance()->PlayJingle("velk_jingle004_2");
    _machine->Play("crank");
    Get<Animator>()->Play("second");
    const Animator::State& phase = *Get<Animator>()->Current();
    for (size_t i = 0; i < capsules.size(); i++) {
        while (phase.time < static_cast<double>(firstCapsuleFrame + framesBetweenCapsules * i) * frame)
            co_await NextFrame();
        SimpleAudioManager::Instance()->PlayJingle("velk_jingle004_3");
        _machine->Play("pop");
        capsules[i]->object().SetActive(true);
        capsules[i]->FlyTo(PlaceOf(i).perch, perchScale * std::sqrt(PlaceOf(i).scale), launchArc);
    }
    co_await Seconds(restAfterLastCapsule);
}

Routine GachaTheatre::Rise() {
    for (size_t i = 0; i < capsules.size(); i++) capsules[i]->FlyTo(PlaceOf(i).place, PlaceOf(i).scale, 0);
    co_await PlayPhase("third");
}

Routine GachaTheatre::PlayPhase(std::string clip) {
    Get<Animator>()->Play(clip);
    while (Get<Animator>()->IsPlaying()) co_await NextFrame();
}

const CapsulePlace& GachaTheatre::PlaceOf(size_t capsule) const {
    return (capsules.size() > 1 ? _multi : _single)[capsule];
}
