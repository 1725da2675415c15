// The panel of a quest on the map or of an event: its stars, its cost, its enemies and rewards. It also leads the player
// on from there: through the choice of supporter and team into the battle, or through a skip, and to more AP on the way.
//
//     ObjectUtil::AddChild(_detailViewParent.Get(), prefab)->Get<QuestDetailManager>()->setQuestDetail(quest);
#pragma once

#include <optional>

#include "engine/ui/text.h"
#include "engine/ui/widgets/toggle.h"
#include "game/api/endpoints/events.h"
#include "game/quest/detail/detail_panel.h"
#include "game/quest/detail/quest_screen.h"

class FriendSelectCharacterCell;
class TeamPager;

class QuestDetailManager : public DetailPanel {
    FIELDS(QuestDetailManager, DetailPanel,
        (Ref<Text>, _title)
        (std::vector<Ref<Toggle>>, _starList)
        (Ref<Text>, _goals)  // what each star asks for
        (Ref<Text>, _ap)   // of one run
        (Ref<Text>, _exp)
        (Ref<Object>, _enemyLine)
        (Ref<Object>, _itemLine)
        (Ref<Object>, _skipButton)
        (SpritePtr, _hostRewardSprite))  // marks what only the host of a room receives
    ACTIONS(QuestDetailManager, skipButtonClick, startButtonClick)

    virtual void setQuestDetail(const TrnQuestData& quest);
    virtual void setQuestDetail(const ResponseQuestEventList::EventDifficultyQuestData& quest);

    // What the screen finds its quest by: the area, or an event's difficulty.
    virtual std::string Mark() const;

    void skipButtonClick();
    virtual void startButtonClick();

  protected:
    void Fill(const std::string& title, int recommendedLevel, int ap, int exp,
              const std::vector<int>& enemies, const std::vector<RewardInfo>& rewards);
    void createEnemyIcon(int enemyId);
    void createRewardIcon(const RewardInfo& reward, bool isHostReward);
    void setStarOpen(int stars);
    void destroyObj() { object().Destroy(); }
    Callback<> GiveUp();  // for a dialog's cancel button

    std::string title_;  // of the dialogs that follow

    static QuestScreen* Screen();  // none in a scene that starts no quests
    bool IsEnoughAP() const;
    // Begins with the team that was shown last, and notes each other one.
    static void KeepTeam(TeamPager& pager);
    // Lets the player use items; `again` is the step that lacked the AP.
    void RecoverAp(Callback<> again);

  private:
    static void CallItemUseApi(int itemId, int count, Callback<> again);

    void ShowFriendSelect();
    void OnTapQuestStart(const FriendSelectCharacterCell* supporter, int deck);
    void ConnectQuestStart(const FriendSelectCharacterCell& supporter, int deck);
    void ConnectDifficultyQuestStart(const FriendSelectCharacterCell& supporter, int deck);
    template <class Api>
    void ConnectStart(Api request, const FriendSelectCharacterCell& supporter, int deck);
    // Adds what the battle must know and the server does not repeat.
    void NoteQuest(ResponseQuestStart& reply) const;
    void NoteQuest(ResponseEventDifficultyQuestStart& reply) const;

    void questSkip();
    void CallQuestSkipApi(int count, int deck);
    static void OnSuccessQuestSkipApi(ResponseQuestSkip& reply);

    int _currentSelectMapId = 0, _currentSelectAreaId = 0;
    std::optional<ResponseQuestEventList::EventDifficultyQuestData> _difficultyQuestData;
    int apCost_ = 0, expGain_ = 0;
};
