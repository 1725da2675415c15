#include "server/file_folder.h"

#include "engine/base/text.h"
#include "engine/files/file.h"

HttpReply FileFolder::Answer(std::string_view path) const {
    const std::string name = PercentDecode(path);
    const std::filesystem::path relative(name);
    bool inside = relative.is_relative() && name.find('\0') == name.npos;
    for (const std::filesystem::path& part : relative) inside &= part != "..";

    std::error_code error;
    const std::filesystem::path file = folder_ / relative;
    if (!inside || !std::filesystem::is_regular_file(file, error)) return {404, "text/plain", "Not Found"};
    HttpReply reply{200, "application/octet-stream"};
    if (!ReadFile(file, reply.body)) return {500, "text/plain", "Internal Server Error"};
    return reply;
}
