#include "server/kept_replies.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/api/request_id.h"

namespace {

constexpr size_t longestId = 64;  // of requests and devices

}  // namespace

Error::CodeType KeptReplies::Once(const Order& order, DateTime now, std::string& reply,
                                  const std::function<Error::CodeType()>& act) {
    if (std::max(order.id.size(), order.deviceId.size()) > longestId) return Error::COMMON_PARAMETER_INVALID;
    {
        Sqlite::Query known(file_,
                            "SELECT reply FROM answer WHERE device_id = ? AND request_id = ?"
                            " UNION ALL SELECT '' FROM spent WHERE request_id = ?",
                            order.deviceId, order.id, order.id);
        if (known.Row()) {
            reply = known.Text(0);
            return reply.empty() ? Error::COMMON_PARAMETER_INVALID : Error::NO_ERROR;
        }
        if (!known.IsAtEnd())
            return Error::CONNECT_ERROR;  // the file can't be read, so the order may have acted
    }
    if (const Error::CodeType failure = act()) return failure;
    const bool isStored = file_.Write("INSERT INTO answer VALUES (?, ?, '', ?, ?)", order.deviceId, order.id,
                                      reply, now.Text()) &&
                          (order.needsSession || Spend(order.id));
    return isStored ? Error::NO_ERROR : Error::CONNECT_ERROR;
}

bool KeptReplies::GiveUp(std::string_view ids) {
    const std::vector<std::string> all = Split(ids, ',');
    if (all.size() > RequestId::MostGivenUp) return false;
    return std::ranges::all_of(all, [this](const std::string& id) { return Spend(id); });
}

bool KeptReplies::Spend(std::string_view id) {
    return id.size() <= longestId && file_.Write("INSERT OR IGNORE INTO spent VALUES (?)", id);
}

void KeptReplies::Drop(std::string_view deviceId) {
    file_.Write("DELETE FROM answer WHERE device_id = ?", deviceId);
}
