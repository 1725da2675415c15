#include "game/cards/card_requests.h"

#include "game/ui/dialog/simple_dialog.h"

void AskForCards(Screen& screen, std::function<void(ResponseCardList&)> then) {
    ownedCards.areCurrent = false;
    screen.Fetch(APICardList(), [then = std::move(then)](ResponseCardList& reply) {
        ownedCards.Take(reply);
        then(reply);
    });
}

void AskForCard(Screen& screen, Card& handedOver, std::function<void(ResponseCardList&)> then) {
    AskForCards(screen, [&handedOver, then = std::move(then)](ResponseCardList& reply) {
        if (const Card* now = ownedCards.Find(handedOver)) {
            handedOver = *now;
            return then(reply);
        }
        SimpleDialog::CreateOneButton("確認", "\nこのカードはもうありません。", [] {
            Screen::Leave("");
        })->Show();
    });
}
