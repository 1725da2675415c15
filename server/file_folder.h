// Files that are handed out as they are: a folder, and nothing outside it.
#pragma once

#include <filesystem>
#include <string_view>

#include "server/http_server.h"

class FileFolder {
  public:
    explicit FileFolder(std::filesystem::path folder) : folder_(std::move(folder)) {}

    HttpReply Answer(std::string_view path) const;  // as it stood in the request

  private:
    std::filesystem::path folder_;
};
