// All that is seen of a gift besides the face and the gauge: it flies over, the character hops, hearts rise, and a bubble
// has the character's own words. The motions are in the scene's templates, and begin whenever their object is shown.
#pragma once

#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

// What a character says to an item, to a new heart, or, with neither, to the visit.
struct GiftLine : Record {
    FIELDS(GiftLine, Record,
        (int, character)
        (int, item)
        (int, heart)
        (std::string, text))
};

class GiftSpeech : public Component {
    FIELDS(GiftSpeech, Component,
        (Ref<Object>, _bubble)
        (Ref<Text>, _text)
        (std::vector<GiftLine>, _lines))

    void Say(int character, int item = 0, int heart = 0);  // without such a line the bubble goes
};

class GiftShow : public Component {
    FIELDS(GiftShow, Component,
        (Ref<Object>, _levelUpEffectRoot)
        (Ref<Object>, _notLevelUpEffectRoot)
        (Ref<Object>, _handOver)
        (Ref<Image>, _gift)
        (Ref<Text>, _gain)
        (Ref<Animator>, _motion)  // of the character, the light behind, and the heart
        (Ref<GiftSpeech>, _speech))

    void Greet(int charaId);  // and ends what is left of a gift to somebody else
    // `newHeart` counts from 1; 0 when the gift has filled none.
    void Play(int charaId, int itemId, int gain, int newHeart);
    bool IsPlaying() const { return _motion->IsPlaying(); }

  private:
    void Clear();
};
