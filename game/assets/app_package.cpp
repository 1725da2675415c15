#include "game/assets/app_package.h"

#include "engine/base/log.h"
#include "engine/files/package.h"
#include "engine/scene/template.h"
#include "game/assets/package_sprites.h"

namespace {

// One package that is looked through, with the sprites made from it.
struct Shelf {
    std::shared_ptr<const Package> package;
    std::shared_ptr<PackageSprites> sprites;

    Shelf() = default;
    explicit Shelf(std::shared_ptr<const Package> p)
        : package(std::move(p)), sprites(package ? std::make_shared<PackageSprites>(*package) : nullptr) {}
};

Shelf ofScene, ofApp;

std::optional<std::string> FindTemplate(std::string_view path) {
    for (const Shelf* shelf : {&ofScene, &ofApp}) {
        if (!shelf->package || !shelf->package->Find(path, AssetKind::Template)) continue;
        std::string text;
        if (const Outcome read = shelf->package->Read(path, AssetKind::Template, text); read) return text;
        else Log::Error("{}: {}", path, read.error);
    }
    return {};
}

SpritePtr FindSprite(std::string_view path) {
    for (const Shelf* shelf : {&ofScene, &ofApp})
        if (SpritePtr sprite = shelf->sprites ? shelf->sprites->Find(path) : nullptr) return sprite;
    return nullptr;
}

void Use(Shelf scene) {
    ofScene = std::move(scene);
    Templates::SetSource(FindTemplate);  // forgets what it read from the bundle before
}

}  // namespace

Outcome OpenAppPackage(const std::filesystem::path& folderOrZip) {
    const Outcome opened = Package::App().Open(folderOrZip);
    ofApp = Shelf(std::shared_ptr<const Package>(&Package::App(), [](const Package*) {}));
    Use({});
    Sprite::SetSource(FindSprite);
    return opened;
}

Outcome LoadSceneFrom(std::shared_ptr<const Package> bundle, const std::string& scene, std::string_view text) {
    const Shelf old = ofScene;
    Use(Shelf(std::move(bundle)));
    Outcome loaded = Templates::LoadScene(scene, text, scene);
    if (!loaded) Use(old);
    return loaded;
}
