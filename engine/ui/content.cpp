#include "engine/ui/content.h"

#include <filesystem>

#include "engine/base/log.h"
#include "engine/draw/package_sprites.h"
#include "engine/files/package.h"
#include "engine/scene/template.h"

void FindContentIn(std::vector<const Package*> packages) {
    Templates::SetSource([packages](std::string_view path) -> std::optional<std::string> {
        std::string text;
        for (const Package* package : packages)
            if (package->Find(path, AssetKind::Template) && package->Read(path, AssetKind::Template, text))
                return text;
        return std::nullopt;
    });
    std::vector<std::shared_ptr<PackageSprites>> sprites;
    for (const Package* package : packages) sprites.push_back(std::make_shared<PackageSprites>(*package));
    Sprite::SetSource([sprites](std::string_view path) -> SpritePtr {
        for (const auto& book : sprites)
            if (SpritePtr found = book->Find(path)) return found;
        return nullptr;
    });
}

void FindContentInSources(const Package* scene) {
    static Package templates, pictures;
    static const bool hasPictures = [] {
        const auto open = [](Package& package, const char* folder) {
            if (!std::filesystem::is_directory(folder)) return false;
            const Outcome opened = package.Open(folder);
            if (!opened) Log::Error("{}", opened.error);
            return bool(opened);
        };
        open(templates, "content/package");
        return open(pictures, "build/package");
    }();
    std::vector<const Package*> packages{&templates, &pictures};
    if (scene) packages.insert(packages.begin(), scene);
    FindContentIn(std::move(packages));
    if (hasPictures) return;
    Sprite::SetSource([](std::string_view path) {
        static const auto blank = std::make_shared<const Texture>(Picture(200, 100));
        return std::make_shared<const Sprite>(std::string(path.substr(path.rfind('/') + 1)), blank);
    });
}
