#include "game/assets/unopened/asset_bundle_manifest.h"

#include <algorithm>

#include "engine/base/log.h"

std::vector<std::string> AssetBundleManifest::GetAllDependencies(const std::string& bundle) const {
    std::vector<std::string> all{bundle};
    for (size_t i = 0; i < all.size(); i++) {
        const auto info = std::ranges::find(bundles, all[i], &AssetBundleInfo::name);
        if (info == bundles.end()) continue;
        for (const std::string& needed : info->dependencies)
            if (std::ranges::find(all, needed) == all.end()) all.push_back(needed);
    }
    all.erase(all.begin());
    return all;
}

std::string AssetBundleManifest::RemapVariantName(const std::string& bundle,
                                                  const std::vector<std::string>& activeVariants) const {
    const std::string base = bundle.substr(0, bundle.find('.')) + ".";
    for (const std::string& variant : activeVariants)
        if (std::ranges::find(bundles, base + variant, &AssetBundleInfo::name) != bundles.end())
            return base + variant;
    const auto any =
        std::ranges::find_if(bundles, [&](const auto& info) { return info.name.starts_with(base); });
    if (any == bundles.end()) return bundle;
    Log::Warning("Ambigious asset bundle variant chosen because there was no matching active variant: {}",
                 any->name);
    return any->name;
}
