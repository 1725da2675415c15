// The panels of a battle look at it in every frame, and hardly anything changes. This remembers what a picture or a text
// was last made from, so that it is formatted and looked up only when that is new:
//
//     if (face_.Differs(fighter.m_TextureID)) image->sprite = LoadSprite("radar_{:04}", fighter.m_TextureID);
#pragma once

#include <optional>
#include <tuple>

namespace battle {

template <class... Values>
class LastShown {
  public:
    // True the first time, and whenever the values are others than the time before.
    bool Differs(Values... values) {
        const std::tuple<Values...> now{values...};
        if (last_ == now) return false;
        last_ = now;
        return true;
    }
    void Forget() { last_.reset(); }

  private:
    std::optional<std::tuple<Values...>> last_;
};

}  // namespace battle
