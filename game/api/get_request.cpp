#include "game/api/get_request.h"

#include "engine/base/log.h"
#include "game/api/connect_code.h"
#include "game/data/game_settings.h"

void GetRequest::Set(std::string_view key, std::string values) {
    for (auto& [known, old] : _requestParam)
        if (known == key) return old.swap(values);
    _requestParam.emplace_back(key, std::move(values));
}

std::string GetRequest::CreateRequestGetUrl(std::string url) const {
    if (_requestParam.empty()) return url;
    url += '?';
    Log::Info("=====get url====\n{}", url);
    std::string pairs;
    for (const auto& [key, values] : _requestParam)
        pairs += (pairs.empty() ? "" : "&") + PercentEncode(key) + "=" + values;
    return url +
           (GameSettings::CONNECT_ENCRYPTION ? ConnectCode(GameSettings::PayloadKey).Encode(pairs) : pairs);
}
