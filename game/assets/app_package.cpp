#include "game/assets/app_package.h"

#include "engine/files/package.h"
#include "engine/scene/template.h"
#include "engine/ui/content.h"

namespace {

std::shared_ptr<const Package> sceneBundle;
std::optional<ContentMount> sceneContent;

void Use(std::shared_ptr<const Package> bundle) {
    sceneBundle = std::move(bundle);
    sceneContent.reset();
    if (sceneBundle) sceneContent.emplace(sceneBundle);
}

}  // namespace

Outcome OpenAppPackage(const std::filesystem::path& folderOrZip) {
    const Outcome opened = Package::App().Open(folderOrZip);
    FindContentIn({&Package::App()});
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
