// Lists that give names to what battles play: sprite animations, sounds, effects. A list is a JSON text; a name that it
// lacks is looked up in the list behind it, so that a character only brings what is its own. `List` is a record with
// `Entries()`, whose entries have `m_Name` and `m_Path`.
#pragma once

#include <algorithm>
#include <optional>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/scene/component.h"

template <class Self, class List>
class NamedList : public Component {
  public:
    Ref<Self> Base;  // the list behind this one

    // Takes the place of the list before, even when the text is no list.
    bool Load(std::string_view json) {
        list_.reset();
        if (json.empty()) return false;
        List list;
        if (const Outcome read = ReadJson(json, list); !read)
            Log::Error("{}: {}", List::Type().name, read.error);
        else
            list_ = std::move(list);
        return IsLoaded();
    }
    void Take(const List& list) { list_ = list; }  // one that was read before
    bool IsLoaded() const { return list_.has_value(); }
    List* Get() { return list_ ? &*list_ : nullptr; }

    // `entries` picks one of them where a list has several kinds.
    using Entries = std::remove_reference_t<decltype(std::declval<List&>().Entries())>;
    using Pick = Entries& (List::*)();

    const Entries::value_type* Get(std::string_view name, Pick entries = &List::Entries) {
        if (list_)
            for (const auto& entry : (*list_.*entries)())
                if (entry.m_Name == name) return &entry;
        return Base ? Base->Get(name, entries) : nullptr;
    }

    void AppendPath(std::string_view prefix, std::string_view suffix = {}, Pick entries = &List::Entries) {
        if (!list_ || prefix.empty()) return;
        for (auto& entry : (*list_.*entries)())
            entry.m_Path = fmt::format("{}{}{}", prefix, entry.m_Path, suffix);
    }

  private:
    std::optional<List> list_;
};
