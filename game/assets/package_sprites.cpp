#include "game/assets/package_sprites.h"

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/files/package.h"
#include "engine/files/picture.h"

namespace {

struct SpriteNotes : Record {
    FIELDS(SpriteNotes, Record,
        (Sides, border)  // in points
        (int, cells, 1))
};

SpriteNotes NotesOn(const Package& package, std::string_view path) {
    SpriteNotes notes;
    std::string text;
    if (package.Find(path, AssetKind::Template) && package.Read(path, AssetKind::Template, text))
        if (const Outcome read = ReadJson(text, notes); !read) Log::Error("{}: {}", path, read.error);
    return notes;
}

}  // namespace

SpritePtr PackageSprites::Find(std::string_view path) {
    const std::string key = ToLower(path);
    if (SpritePtr sprite = known_[key].lock()) return sprite;
    const SpritePtr sprite = package_.Find(path, AssetKind::Picture) ? Load(path) : Cell(path);
    known_[key] = sprite;
    return sprite;
}

std::shared_ptr<Sprite> PackageSprites::Load(std::string_view path) const {
    std::string bytes;
    Picture picture;
    Outcome read = package_.Read(path, AssetKind::Picture, bytes);
    if (read) read = DecodePicture(bytes, picture);
    if (!read) return Log::Error("{}: {}", path, read.error), nullptr;
    auto sprite = std::make_shared<Sprite>(std::string(path), std::make_shared<Texture>(std::move(picture)));
    sprite->border = NotesOn(package_, path).border * sprite->pixelsPerPoint;
    return sprite;
}

std::shared_ptr<Sprite> PackageSprites::Cell(std::string_view path) {
    const size_t mark = path.rfind('_');
    if (mark == path.npos) return nullptr;
    const std::string_view sheetPath = path.substr(0, mark);
    const std::optional<int> cell = ToInt(path.substr(mark + 1));
    if (!cell || !package_.Find(sheetPath, AssetKind::Picture)) return nullptr;
    const int cells = NotesOn(package_, sheetPath).cells;
    const SpritePtr sheet = Find(sheetPath);
    if (!sheet || *cell < 0 || *cell >= cells) return nullptr;
    auto sprite = std::make_shared<Sprite>(*sheet);  // of the same texture
    sprite->name = path;
    sprite->width /= cells;
    sprite->x = *cell * sprite->width;
    return sprite;
}
