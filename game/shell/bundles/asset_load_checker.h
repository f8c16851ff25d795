#pragma once
#include "game/foundation/setting_asset.h"

namespace zr {

/// One asset that was loaded, in which variants and how often.
struct AssetLoadArgument {
    std::string asset;
    std::vector<std::string> variant;
    int loadCount = 0;
    FIELDS(asset, variant, loadCount)
    static constexpr const char* FORMAT = "{0}|{1}";
    std::string key() const {
        return engine::format(FORMAT, asset, variant.empty() ? "default" : engine::joinTexts(variant, "_"));
    }
};

/// The switch for developers who add records.
class AssetLoadingCheckerScript : public engine::Component {
public:
    static inline engine::Static<bool> shouldRecord{[] { return true; }};
};

/// A development aid: counts loads, and keeps them in its asset.
class AssetLoadRecordAsset : public BaseSettingAsset<AssetLoadRecordAsset> {
public:
    std::vector<AssetLoadArgument> records;
    FIELDS_OF(engine::Asset, records)

    void AddRecord(const AssetLoadArgument& record) {
        const auto same = std::ranges::find(records, record.key(), &AssetLoadArgument::key);
        if (same == records.end())
            records.push_back(record);
        else
            same->loadCount += 1;
    }
};

struct AssetLoadResult {
    std::string asset;
    bool isLoaded = false;
    float time = 0;
    int64_t iterateCount = 0;
    int loadedCount = 0;
    AssetLoadArgument argument;
    FIELDS(asset, isLoaded, time, iterateCount, loadedCount, argument)
};

/// What a check run over those records found.
class CheckReportAsset : public engine::Asset {
public:
    std::string createTime;
    std::vector<AssetLoadResult> assetLogs;
    FIELDS_OF(engine::Asset, createTime, assetLogs)
};

}
