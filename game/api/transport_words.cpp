#include "game/api/transport_words.h"

#include "engine/base/log.h"
#include "engine/base/text.h"

std::string TransportWords(std::string_view error) {
    Log::Warning("{}", error);
    const int status = ToInt(error.substr(0, error.find(' '))).value_or(0);
    switch (status / 100) {
        case 4: return "サーバーに受け付けられませんでした。\nしばらくしてから、もう一度お試しください。";
        case 5: return "サーバーが応答できませんでした。\nしばらくしてから、もう一度お試しください。";
        default: return "通信できませんでした。\n通信状態をご確認ください。";
    }
}
