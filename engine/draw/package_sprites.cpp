#include "engine/draw/package_sprites.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/files/package.h"
#include "engine/files/picture.h"

PackageSprites::PackageSprites(const Package& package) : package_(package) {
    std::string table;
    if (!package.Find("sprites", AssetKind::Text) || !package.Read("sprites", AssetKind::Text, table)) return;
    for (const std::string& line : Split(table, '\n')) {
        const std::vector<std::string> cells = Split(Trim(line), ',');
        if (cells.size() != 6 || cells[0] == "picture") continue;
        const auto number = [&](size_t i) { return static_cast<float>(ToNumber(cells[i]).value_or(0)); };
        notes_[ToLower(cells[0])] = {{number(1), number(4), number(3), number(2)},
                                     ToInt(cells[5]).value_or(1)};
    }
}

SpritePtr PackageSprites::Find(std::string_view path) {
    const std::string key = ToLower(path);
    if (const auto known = known_.find(key); known != known_.end())
        if (SpritePtr sprite = known->second.lock()) return sprite;
    return package_.Find(path, AssetKind::Picture) ? Load(path) : Cell(path);
}

SpritePtr PackageSprites::Load(std::string_view path) {
    std::string bytes;
    Picture picture;
    Outcome read = package_.Read(path, AssetKind::Picture, bytes);
    if (read) read = DecodePicture(bytes, picture);
    if (!read) return Log::Error("{}: {}", path, read.error), nullptr;
    auto sprite = std::make_shared<Sprite>(std::string(path), std::make_shared<Texture>(std::move(picture)));
    if (const auto notes = notes_.find(ToLower(path)); notes != notes_.end())
        sprite->border = notes->second.border * sprite->pixelsPerPoint;
    known_[ToLower(path)] = sprite;
    return sprite;
}

SpritePtr PackageSprites::Cell(std::string_view path) {
    const size_t mark = path.rfind('_');
    if (mark == path.npos) return nullptr;
    const std::string_view sheetPath = path.substr(0, mark);
    const std::optional<int> cell = ToInt(path.substr(mark + 1));
    const auto notes = notes_.find(ToLower(sheetPath));
    if (!cell || notes == notes_.end() || *cell < 0 || *cell >= notes->second.cells) return nullptr;
    const SpritePtr sheet = Find(sheetPath);
    if (!sheet) return nullptr;
    // It keeps the sheet known, so that the other cells find the same texture.
    const std::shared_ptr<Sprite> sprite(new Sprite(*sheet), [kept = sheet](Sprite* own) mutable {
        delete own;
        kept.reset();
    });
    sprite->name = path;
    sprite->width /= notes->second.cells;
    sprite->x = *cell * sprite->width;
    known_[ToLower(path)] = sprite;
    return sprite;
}
