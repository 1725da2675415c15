// Walks through the short lists that the design tables keep as text, such as "3|14|8", without allocating memory.
#pragma once

#include <string_view>

#include "engine/base/text.h"

namespace battle {

class TextList {
  public:
    explicit TextList(std::string_view text, char separator = '|')
        : rest_(text), separator_(separator), hasNext_(!text.empty()) {}

    bool HasNext() const { return hasNext_; }

    // Empty when the list has ended.
    std::string_view Next() {
        const size_t end = rest_.find(separator_);
        const std::string_view entry = rest_.substr(0, end);
        hasNext_ = end != std::string_view::npos;
        rest_ = hasNext_ ? rest_.substr(end + 1) : std::string_view();
        return entry;
    }

  private:
    std::string_view rest_;
    char separator_;
    bool hasNext_;
};

}  // namespace battle
