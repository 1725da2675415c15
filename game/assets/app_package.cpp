#include "game/assets/app_package.h"

#include "engine/base/log.h"
#include "engine/files/package.h"
#include "engine/scene/template.h"
#include "game/assets/package_sprites.h"

Outcome OpenAppPackage(const std::filesystem::path& folderOrZip) {
    Templates::SetSource([](std::string_view path) -> std::optional<std::string> {
        std::string text;
        if (!Package::App().Find(path, AssetKind::Template)) return {};
        if (const Outcome read = Package::App().Read(path, AssetKind::Template, text); !read) {
            Log::Error("{}: {}", path, read.error);
            return {};
        }
        return text;
    });
    Sprite::SetSource([](std::string_view path) {
        static PackageSprites sprites(Package::App());
        return sprites.Find(path);
    });
    return Package::App().Open(folderOrZip);
}
