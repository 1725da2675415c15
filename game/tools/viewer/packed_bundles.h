// The battle's bundles where the pack tool has left them, for a viewer without a server. It puts them into the device's
// cache and lists their checksums for as long as it lives, so that they load as they do in a battle.
#pragma once

#include <filesystem>
#include <map>

#include "game/battle/setup/battle_bundles.h"
#include "game/data/common_data.h"

namespace battle {

class PackedBundles {
  public:
    explicit PackedBundles(const std::filesystem::path& folder);  // what the resource server would deliver
    ~PackedBundles();
    PackedBundles(const PackedBundles&) = delete;
    PackedBundles& operator=(const PackedBundles&) = delete;

    std::vector<BattleBundle> bundles;  // to load; sounds come when they are played
    std::vector<int> wardens, enemies;  // models, in order
    std::vector<std::string> backgrounds;

    bool IsStale() const;  // the pack tool has run since

    // What a battle would put into the film of that name, by the film's own pictures.
    static std::map<int, std::string> FilmPictures(std::string_view film, int model);

  private:
    void Add(const std::string& name);
    std::filesystem::file_time_type PackedAt() const;

    const std::filesystem::path root_;
    const std::filesystem::file_time_type packedAt_ = PackedAt();
    const decltype(CommonData::_assetBundleVersionDict) listedBefore_ = CommonData::_assetBundleVersionDict;
};

}  // namespace battle
