// Who acts next. Every fighter on the field has eight actions ahead, spaced the closer the higher its
// mobility; the first entry is the action being played. Requested abilities go in before the next normal
// action.
#pragma once

#include <vector>

namespace battle {

class BattleCharacterStatus;
class BattleInformation;

struct BattleTimelineItem {
    int CharacterIndex = 0;  // 1, 2 ... for the team's roster, -1, -2 ... for the wave's, 0 for nobody
    int Combo = 0;           // of an ability: the place at which it was put in
    bool IsAbility = false;

    bool IsPlayer() const { return CharacterIndex >= 0; }
};

class BattleTimeline {
  public:
    struct TimeTimelineItem : BattleTimelineItem {
        int Time = 0;
        int Interval = 0;  // 0 for abilities

        int AfterTime() const { return Time + Interval; }
        int BeforeTime() const { return Time - Interval; }
    };

    explicit BattleTimeline(const BattleInformation& battle);

    const std::vector<TimeTimelineItem>& Items() const { return m_TimelineItems; }
    BattleTimelineItem Head() const;  // names nobody when the timeline is empty

    void Setup();  // starts anew with the fighters on the field

    // After each action, in this order.
    void Step(int index);  // the head has acted: it lines up again
    void AdjustSpeed();    // those who have become faster or slower are timed anew
    void SwapCharacter();  // those who left the field go, those who came line up

    void InsertAbility(int rosterIndex);            // of a team member
    void InsertAttack(int index, int insertIndex);  // one action more, before the fighter's next
    void Remove(int index);

  private:
    static constexpr int ActionsAhead = 8;

    // Who is in the list, and how fast it was when it lined up.
    struct Lane {
        int CharacterIndex;
        const BattleCharacterStatus* Fighter;
        int Mobility;
    };

    void LineUp(int index, int firstTime, int interval);

    const BattleInformation& battle_;
    std::vector<TimeTimelineItem> m_TimelineItems;
    std::vector<Lane> lanes_;
};

}  // namespace battle
