#include "server/file_folder.h"

#include <fstream>
#include <sstream>

#include "engine/base/text.h"

HttpReply FileFolder::Answer(std::string_view path, std::string_view ending) const {
    const std::string name = PercentDecode(path) + std::string(ending);
    const std::filesystem::path relative(name);
    bool inside = relative.is_relative() && name.find('\0') == name.npos;
    for (const std::filesystem::path& part : relative) inside &= part != "..";

    std::error_code error;
    const std::filesystem::path file = folder_ / relative;
    if (!inside || !std::filesystem::is_regular_file(file, error)) return {404, "text/plain", "Not Found"};
    std::ostringstream content;
    content << std::ifstream(file, std::ios::binary).rdbuf();
    return {200, file.extension() == ".html" ? "text/html; charset=utf-8" : "application/octet-stream",
            content.str()};
}
