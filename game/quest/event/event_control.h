// The scene "Event": the banners of the events on offer. A tap slides them away for that event's difficulties, and the
// frame's back button brings them back. After a battle it opens on the event that was played.
#pragma once

#include "engine/ui/widgets/scroll_view.h"
#include "game/quest/detail/quest_screen.h"
#include "game/quest/event/event_difficulty_cell.h"
#include "game/quest/event/event_quest_cell.h"

class EventControl : public QuestScreen {
    FIELDS(EventControl, QuestScreen,
        (Ref<Object>, _multiButton)  // hidden until a quest for several players is on offer
        (Ref<Image>, _multiButtonEffect)
        (Ref<Object>, _questScrollView)
        (Ref<ScrollView>, _questScroll)  // on once the list has come
        (Ref<Object>, _questContentParent)
        (Prefab, _questContentPrefab)
        (Ref<Object>, _difficultyView)
        (std::vector<Ref<EventDifficultyCell>>, _difficultyCellList)  // the scene has the first; the others are copies
        (Ref<ScrollView>, _difficultyScroll)
        (Ref<Image>, _selectBossImage)
        (Ref<Image>, _selectTitleImage)
        (Ref<Text>, _selectTitleText))  // until the picture has come
    ACTIONS(EventControl, multiQuestButtonClick)

    void Start() override;
    void Refresh() override;
    bool OnBack() override;  // from an event to their list
    std::any Place() const override { return Spot{open_, ChoiceToKeep()}; }

    void OnSuccessEventQuestListApi(const ResponseQuestEventList& reply);
    void multiQuestButtonClick();

  private:
    using Spot = std::tuple<std::optional<ListedEvent::Key>, Choice>;
    struct MovingPart {
        Ref<Object> object;
        Vec2 withRows;
        Vec2 withList = {};  // as the scene has it
    };

    void OnSelectEvent(const ListedEvent& event, Image& banner);
    void SelectEventAtOnce(const std::vector<EventRow>& rows);
    void ShowRows(const std::vector<EventRow>& rows);
    void OpenQuest(const std::string& difficulty);  // if the event has it
    void ShowPictures(const std::vector<EventRow>& rows);
    void SelectMoveTween(Image& banner);
    void Fade(Object& object, float from, float to);

    std::vector<Ref<EventQuestCell>> m_QuestList;
    Ref<Image> _selectQuestImage;  // flies from the tapped banner to the title's place
    std::vector<MovingPart> movingParts_;
    std::optional<ListedEvent::Key> open_;  // whose difficulties are shown
    int threshold_ = 1;
};
