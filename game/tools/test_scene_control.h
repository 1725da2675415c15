// The scene "Test": tries the way of a bundle from the development resource server to the screen, on one warden's
// textures.
#pragma once

#include "engine/scene/developer_tool.h"
#include "engine/scene/template.h"
#include "game/assets/loading/asset_bundle_multi_loader.h"

class TestSceneControl : public DeveloperTool {
    FIELDS(TestSceneControl, DeveloperTool,
        (Prefab, m_Picture))  // a cell with an "Image" and its "Name"; they become this object's children
    ACTIONS(TestSceneControl, Download, CacheClear, OnBack)

    void Download();
    void CacheClear();
    void OnBack();

    void Start() override;

  private:
    using Loader = AssetBundleMultiLoader;

    void OnSuccess(const Loader::DownloadRequest& request);
    void OnLoadSuccess(const Loader::LoadRequest& request);
    static void OnError(const std::string& bundle, const std::string& error);
};
