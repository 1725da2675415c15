// Files that are handed out as they are: a folder, and nothing outside it.
#pragma once

#include <filesystem>
#include <string_view>

#include "server/http_server.h"

class FileFolder {
  public:
    explicit FileFolder(std::filesystem::path folder) : folder_(std::move(folder)) {}

    // `path` is as it stood in the request. `ending` is added to a name, for pages that are asked for without one.
    HttpReply Answer(std::string_view path, std::string_view ending = {}) const;

  private:
    std::filesystem::path folder_;
};
