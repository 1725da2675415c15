#include "server/web_pages.h"

#include <fmt/format.h>

#include "engine/base/text.h"

HttpReply WebPages::Answer(std::string_view name, std::string_view gachaId) const {
    constexpr std::string_view pictures = "pictures/";
    if (name.starts_with(pictures)) return pictures_.Answer(name.substr(pictures.size()));
    HttpReply reply = files_.Answer(fmt::format("{}{}{}.html", name, gachaId.empty() ? "" : "_", gachaId));
    if (reply.status != 200) return reply;
    reply.type = "text/html; charset=utf-8";
    reply.body = Replace(files_.Answer("frame.html").body, "{page}", reply.body);
    return reply;
}
