#include "game/cards/ask_for_card.h"

#include <algorithm>

#include "game/api/connection_manager.h"
#include "game/app/frame/screen.h"
#include "game/ui/dialog/simple_dialog.h"

namespace {

constexpr auto goBack = [] { Screen::Leave(""); };

Card Find(const auto& records, int id, auto idOf) {
    const auto found = std::ranges::find(records, id, idOf);
    return found == records.end() ? Card() : Card::Of(*found);
}

}  // namespace

void AskForCard(Component* screen, const Card& meant, std::function<void(Card, ResponseCardList&)> then) {
    const auto take = [isUnit = meant.IsUnit(), id = meant.id, then](ResponseCardList& reply) {
        Card card = isUnit ? Find(reply.user_tov_card_list, id, &TrnTovCardData::user_tov_card_id)
                           : Find(reply.user_scene_card_list, id, &TrnSceneCardData::user_scene_card_id);
        if (!card)
            return SimpleDialog::CreateOneButton("確認", "\nこのカードはもうありません。", goBack)->Show();
        then(std::move(card), reply);
    };
    ConnectionManager::Request(screen, APICardList(), {.success = take, .failureButton = goBack});
}
