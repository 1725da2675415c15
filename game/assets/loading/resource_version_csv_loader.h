// Keeps the list of all bundles with their checksums up to date: after a login it fetches the lists that the server
// names, tells which bundles are new or have changed, and stores the whole. Every fetch of a bundle relies on it.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/callback.h"
#include "engine/scene/routine.h"
#include "engine/scene/singleton_mono.h"
#include "game/data/master/table_base.h"

struct ResourceVersionCsv : TableBase {
    FIELDS(ResourceVersionCsv, TableBase,
        (std::string, assetbundle_name)
        (std::string, crc))
};

struct ResourceVersionCsvParent : Record {
    FIELDS(ResourceVersionCsvParent, Record, (std::vector<ResourceVersionCsv>, res_version_csv_list))
};

class ResourceVersionCsvLoader : public SingletonMono<ResourceVersionCsvLoader> {
    FIELDS(ResourceVersionCsvLoader, SingletonMono<ResourceVersionCsvLoader>, )

    static constexpr const char* KEY_RESOURCE_VERSION_JSON = "KEY_RESOURCE_VERSION_JSON";
    static constexpr double TIME_OUT_LIMIT = 20;  // seconds of silence
    static constexpr int RETRY_COUNT = 5;         // of each list

    using DownloadList = std::map<std::string, uint32_t>;  // bundle to checksum

    struct Handlers {
        Callback<const DownloadList&> complete;
        Callback<> failed;
        Callback<int> progress;  // the number of the list that is fetched next, from 1
    };

    // With `isAllAssets` every bundle is to be downloaded, changed or not.
    void DownloadVersionCsv(std::vector<std::string> fileNames, Handlers handlers, bool isAllAssets = false);

    // For logins that name no lists: what was stored the last time holds. False when nothing was.
    static bool UseStoredVersions();

  private:
    Routine DownloadCoroutine(std::vector<std::string> fileNames, Handlers handlers, bool isAllAssets);
};
