#include "engine/draw/atlas_page.h"

#include <algorithm>

std::optional<AtlasPage::Spot> AtlasPage::Take(int width, int height) {
    if (width > size_ || height > size_) return std::nullopt;
    const int step = height <= 64 ? 8 : 32;
    const int shelfHeight = std::min((height + step - 1) / step * step, size_);

    const auto takeFrom = [&](int tallest) -> std::optional<Spot> {
        for (Shelf& shelf : shelves_) {
            if (shelf.height < height || shelf.height > tallest) continue;
            const auto span =
                std::ranges::find_if(shelf.free, [&](const Span& free) { return free.width >= width; });
            if (span == shelf.free.end()) continue;
            const Spot spot{span->x, shelf.y};
            span->x += width;
            span->width -= width;
            if (span->width == 0) shelf.free.erase(span);
            return spot;
        }
        return std::nullopt;
    };

    if (const auto spot = takeFrom(shelfHeight + step)) return spot;
    if (top_ + shelfHeight <= size_) {
        shelves_.push_back({top_, shelfHeight, {{0, size_}}});
        top_ += shelfHeight;
    }
    return takeFrom(size_);
}

void AtlasPage::GiveBack(Spot spot, int width) {
    const auto shelf = std::ranges::find(shelves_, spot.y, &Shelf::y);
    auto& free = shelf->free;
    auto span = std::ranges::find_if(free, [&](const Span& other) { return other.x > spot.x; });
    span = free.insert(span, {spot.x, width});
    if (const auto next = span + 1; next != free.end() && next->x == span->x + span->width) {
        span->width += next->width;
        free.erase(next);
    }
    if (span != free.begin() && (span - 1)->x + (span - 1)->width == span->x) {
        (span - 1)->width += span->width;
        free.erase(span);
    }
    while (!shelves_.empty() && !shelves_.back().free.empty() && shelves_.back().free[0].width == size_) {
        top_ = shelves_.back().y;
        shelves_.pop_back();
    }
}
