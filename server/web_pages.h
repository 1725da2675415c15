// The pages that the game shows inside itself: news, rules, help. Each is a piece of HTML in "NAME.html"; what they
// have in common is in "frame.html", around the word {page}.
#pragma once

#include "server/file_folder.h"

class WebPages {
  public:
    explicit WebPages(std::filesystem::path folder) : files_(std::move(folder)) {}
    // Each draw has a page of its own, "gacha_ID.html": the client names it beside "gacha".
    HttpReply Answer(std::string_view name, std::string_view gachaId = {}) const;

  private:
    FileFolder files_;
};
