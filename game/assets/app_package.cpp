#include "game/assets/app_package.h"

#include "engine/files/package.h"
#include "engine/scene/template.h"
#include "engine/ui/content.h"

namespace {

std::shared_ptr<const Package> sceneBundle;

void Use(std::shared_ptr<const Package> bundle) {
    sceneBundle = std::move(bundle);
    if (sceneBundle)
        FindContentIn({sceneBundle.get(), &Package::App()});
    else
        FindContentIn({&Package::App()});
}

}  // namespace

Outcome OpenAppPackage(const std::filesystem::path& folderOrZip) {
    const Outcome opened = Package::App().Open(folderOrZip);
    Use(nullptr);
    return opened;
}

Outcome LoadSceneFrom(std::shared_ptr<const Package> bundle, const std::string& scene,
                      std::string_view text) {
    const std::shared_ptr<const Package> old = sceneBundle;
    Use(std::move(bundle));
    Outcome loaded = Templates::LoadScene(scene, text, scene);
    if (!loaded) Use(old);
    return loaded;
}
