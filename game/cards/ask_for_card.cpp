#include "game/cards/ask_for_card.h"

#include <algorithm>

#include "game/data/card/card_hand_over.h"
#include "game/ui/dialog/simple_dialog.h"

namespace {

// The same of the player's cards, grown since or not.
bool IsSame(const Card& one, const Card& other) { return one.type == other.type && one.id == other.id; }

}  // namespace

void AskForCard(Screen& screen, const Card& meant, std::function<void(Card, ResponseCardList&)> then) {
    cardHandOver.list.cards.clear();
    screen.Fetch(APICardList(), [meant, then](ResponseCardList& reply) {
        std::vector<Card>& cards = cardHandOver.list.cards;
        cards = Card::All(reply.user_tov_card_list, reply.user_scene_card_list);
        const auto found =
            std::ranges::find_if(cards, [&meant](const Card& card) { return IsSame(card, meant); });
        if (found != cards.end()) return then(*found, reply);
        SimpleDialog::CreateOneButton("確認", "\nこのカードはもうありません。", [] {
            Screen::Leave("");
        })->Show();
    });
}

void BringBack(Card& handedOver, Card left) {
    if (!IsSame(left, handedOver)) handedOver = std::move(left);
}
