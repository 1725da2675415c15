#include "game/api/words_for_player.h"

#include "engine/base/text.h"

std::string WordsForPlayer(std::string_view transportError) {
    const int status = ToInt(transportError.substr(0, transportError.find(' '))).value_or(0);
    switch (status / 100) {
        case 4: return "サーバーに受け付けられませんでした。\nしばらくしてから、もう一度お試しください。";
        case 5: return "サーバーが応答できませんでした。\nしばらくしてから、もう一度お試しください。";
        default: return "通信できませんでした。\n通信状態をご確認ください。";
    }
}
