// The list of all bundles and of those that each one needs. A bundle named "base.variant" is one of several that can
// stand for "base". It is the file "AssetBundleManifest.json" in the bundle that is named like the platform's folder.
#pragma once

#include <string>
#include <vector>

#include "engine/base/fields.h"

struct AssetBundleInfo : Record {
    FIELDS(AssetBundleInfo, Record,
        (std::string, name)
        (std::vector<std::string>, dependencies))
};

struct AssetBundleManifest : Record {
    FIELDS(AssetBundleManifest, Record,
        (std::vector<AssetBundleInfo>, bundles))

    // Also what those need in their turn; each once, and never the bundle itself.
    std::vector<std::string> GetAllDependencies(const std::string& bundle) const;
    // The variant that stands earliest among the active ones; the name itself when it has none.
    std::string RemapVariantName(const std::string& bundle,
                                 const std::vector<std::string>& activeVariants) const;
};
