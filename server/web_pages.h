// The pages that the game shows inside itself: news, rules, help. Each is a piece of HTML in "NAME.html"; what they
// have in common is in "frame.html", around the word {page}. Below "pictures/" they find those of the app package.
#pragma once

#include "server/file_folder.h"

class WebPages {
  public:
    WebPages(std::filesystem::path folder, std::filesystem::path package)
        : files_(std::move(folder)), pictures_(std::move(package)) {}
    // Each draw has a page of its own, "gacha_ID.html": the client names it beside "gacha".
    HttpReply Answer(std::string_view name, std::string_view gachaId = {}) const;

  private:
    FileFolder files_, pictures_;
};
