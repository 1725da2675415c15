// Part of the development scene "AssetBundleLoader". The battle viewer passes through it once if it is set to use
// bundles.
#pragma once

#include "engine/scene/developer_tool.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace battle {

class AssetBundleAutoLoader : public DeveloperTool {
    FIELDS(AssetBundleAutoLoader, DeveloperTool,
        (Ref<Text>, m_DisplayFilePath)
        (Ref<Image>, m_DisplayProgress))

    static inline std::string AssetBundleRootDirectory;
    static inline bool IsLoadedAssetBundle = false;

    static void Open(std::string rootDirectory);
    void Start() override;  // returns to the viewer
};

}  // namespace battle
