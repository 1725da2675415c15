// The flat films that are shown over a battle: cut-ins and alerts that its scenes start, what a fallen enemy drops, and
// the announcements of the display.
#pragma once

#include "game/assets/sprite_anim_list.h"
#include "game/battle/control/battle_facts.h"

namespace battle {

class BattleFilms {
  public:
    explicit BattleFilms(const BattleFacts& facts) : facts_(facts) {}

    Object* OnStartSprite(const SpriteAnimParam& param) const;

    // Flies from a damage number to the top of the screen, and counts once it is there.
    void StartDropItem(std::vector<DropItem> items, const Object* number) const;

    // `ended` runs at once when there is nothing to play. The film stays; `Announce` hides it afterwards.
    static void Play(SpriteAnimation* film, Callback<> ended, SpriteAnimationRange range = {});
    static void Announce(SpriteAnimation* film, Callback<> ended = {});

  private:
    Object* ViewAt(int depth) const;
    SpritePtr BossAlert() const;

    BattleFacts facts_;
};

}  // namespace battle
