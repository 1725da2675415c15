#include "engine/draw/package_sprites.h"

#include <fmt/format.h>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/files/package.h"

namespace {

struct PictureNote : Record {
    FIELDS(PictureNote, Record,
        (std::vector<float>, border)   // left, top, right and bottom, in points
        (int, cells, 1))
};

}  // namespace

SpritePtr PackageSprites::Find(std::string_view path) {
    if (const std::vector<SpritePtr>& whole = All(path); !whole.empty()) return whole[0];
    const size_t line = path.rfind('_');
    if (line == path.npos) return nullptr;
    const std::vector<SpritePtr>& sheet = All(path.substr(0, line));
    const std::optional<int> cell = ToInt(path.substr(line + 1));
    return cell && *cell >= 0 && size_t(*cell) < sheet.size() ? sheet[*cell] : nullptr;
}

const std::vector<SpritePtr>& PackageSprites::All(std::string_view path) {
    const auto [found, isNew] = read_.try_emplace(ToLower(path));
    if (isNew) found->second = Read(path);
    return found->second;
}

std::vector<SpritePtr> PackageSprites::Read(std::string_view path) const {
    const Package::File* file = package_.Find(path, AssetKind::Picture);
    if (!file) return {};
    std::string bytes;
    Picture picture;
    Outcome outcome = package_.Read(*file, bytes);
    if (outcome) outcome = DecodePicture(bytes, picture);
    PictureNote note;
    if (std::string text; outcome && package_.Find(path, AssetKind::Template)) {
        outcome = package_.Read(path, AssetKind::Template, text);
        if (outcome) outcome = ReadJson(text, note);
    }
    if (!outcome) return Log::Error("{}: {}", path, outcome.error), std::vector<SpritePtr>{};

    const auto texture = std::make_shared<Texture>(std::move(picture));
    const std::string name(path.substr(path.rfind('/') + 1));
    std::vector<SpritePtr> sprites;
    for (int cell = 0; cell < std::max(1, note.cells); cell++) {
        Sprite sprite(note.cells > 1 ? fmt::format("{}_{}", name, cell) : name, texture);
        sprite.width /= std::max(1, note.cells);
        sprite.x = sprite.width * cell;
        if (note.border.size() == 4)
            sprite.border =
                Sides{note.border[0], note.border[3], note.border[2], note.border[1]} * sprite.pixelsPerPoint;
        sprites.push_back(std::make_shared<const Sprite>(std::move(sprite)));
    }
    return sprites;
}
