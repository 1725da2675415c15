#include "game/team/driver/driver_control.h"

#include "engine/base/log.h"
#include "game/app/frame/common_message.h"
#include "game/data/card/card_hand_over.h"
#include "game/tutorial/scene_tutorial_manager.h"

void DriverControl::Start() {
    SetTitle(CommonMessage::Driver, CommonMessage::MessageCharacter);
    Refresh();
    SceneTutorialManager::Open("Driver", 1);
}

void DriverControl::Refresh() {
    Fetch(APICharacterTop(), [this](ResponseCharacterTop& reply) { OnSuccessCharacterTopApi(reply); });
}

void DriverControl::OnSuccessCharacterTopApi(const ResponseCharacterTop& reply) {
    Log::Info("成功");
    _carousel->Show(reply.user_character_list);
    _iconMenu->Show(reply.user_character_list);
    _cardBadge->SetActive(reply.new_card_count != 0);
    _albumBadge->SetActive(reply.new_album_count != 0);
    Unfold();
}

void DriverControl::OpenCardList(Card::ViewType view) {
    cardHandOver.list._currentViewType = view;
    ClickAndLeave("CardList");
}
