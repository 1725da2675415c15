#include "game/cards/ask_for_card.h"

#include <algorithm>

#include "game/data/card/card_hand_over.h"
#include "game/ui/dialog/simple_dialog.h"

void AskForCard(Screen& screen, const Card& meant, std::function<void(Card, ResponseCardList&)> then) {
    cardHandOver.list.cards.clear();
    const auto isMeant = [type = meant.type, id = meant.id](const Card& card) {
        return card.type == type && card.id == id;
    };
    screen.Fetch(APICardList(), [isMeant, then](ResponseCardList& reply) {
        std::vector<Card>& cards = cardHandOver.list.cards;
        cards = Card::All(reply.user_tov_card_list, reply.user_scene_card_list);
        const auto found = std::ranges::find_if(cards, isMeant);
        if (found != cards.end()) return then(*found, reply);
        SimpleDialog::CreateOneButton("確認", "\nこのカードはもうありません。", [] {
            Screen::Leave("");
        })->Show();
    });
}
