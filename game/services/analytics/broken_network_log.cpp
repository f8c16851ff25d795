#include "game/services/analytics/broken_network_log.h"

#include "engine/data/files.h"
#include "game/services/analytics/brightmoor_setting_asset.h"
#include "game/services/native/ts_native.h"

namespace zr {

namespace {
constexpr const char* _SAVE_FILE_NAME = "BMBrokenNetworkLog.txt";
constexpr const char* _SPLIT_MARK = "#BMJsonSplit#";
constexpr size_t _SAVE_MAX_COUNT = 3000;
}

engine::Static<Ref<BrokenNetworkLog>> BrokenNetworkLog::_instance;

std::string BrokenNetworkLog::SaveFilePath() { return engine::folders().persistent + "/" + _SAVE_FILE_NAME; }

void BrokenNetworkLog::Initialize(const ObjectRef& parent, std::function<void(const std::string&)> resend,
                                  std::function<bool()> isBMReady, std::vector<Rewrite> replaces) {
    if (*_instance) return;
    const auto store = engine::create("BrokenNetworkLog", parent)->add<BrokenNetworkLog>();
    store->_resend = std::move(resend);
    store->_isBMReady = std::move(isBMReady);
    store->_replaces = std::move(replaces);
}

void BrokenNetworkLog::AddNewLog(std::string text) {
    if (!*_instance) return;
    auto& texts = (*_instance)->cacheJsonList;
    if (texts.size() >= _SAVE_MAX_COUNT) texts.pop_front();
    texts.push_back(std::move(text));
}

void BrokenNetworkLog::SaveToLocalFile() {
    const std::vector<std::string> texts(cacheJsonList.begin(), cacheJsonList.end());
    engine::files::replace(SaveFilePath(), engine::joinTexts(texts, _SPLIT_MARK));
}

void BrokenNetworkLog::onAwake() {
    *_instance = this;
    if (engine::files::exists(SaveFilePath())) {
        const std::vector<std::string> texts =
            engine::split(engine::files::read(SaveFilePath()).value_or(""), _SPLIT_MARK);
        cacheJsonList.assign(texts.begin(), texts.end());
    }
    preCacheCount = cacheJsonList.size();
}

void BrokenNetworkLog::onFrame() {
    if (cacheJsonList.empty()) return;
    const auto settings = BrightmoorSettingAsset::Instance();
    if (!TSNative::Instance()->IsNetworkAvailable()) {
        if (noNetworkSaveTimer >= settings->noNetworkSaveGapTime) {
            noNetworkSaveTimer = 0;
            if (preCacheCount != cacheJsonList.size()) {
                preCacheCount = cacheJsonList.size();
                SaveToLocalFile();
            }
        }
        noNetworkSaveTimer += engine::clock().unscaledDelta;
        return;
    }
    // A client that is not ready would only keep the texts in memory, where they are lost when the game ends.
    if (!_resend || (_isBMReady && !_isBMReady())) return;
    std::vector<std::string> leaving;
    for (int i = settings->noNetworkPerFrameSendCount; i > 0 && !cacheJsonList.empty(); --i) {
        leaving.push_back(std::move(cacheJsonList.front()));
        cacheJsonList.pop_front();
    }
    SaveToLocalFile();
    for (std::string& text : leaving) {
        if (text.empty()) continue;
        for (const Rewrite& rewrite : _replaces) text = rewrite(text);
        _resend(text);
    }
}

void BrokenNetworkLog::onPause(bool paused) {
    if (paused) SaveToLocalFile();
}
void BrokenNetworkLog::onDestroy() {
    SaveToLocalFile();
    if (*_instance == this) *_instance = nullptr;
}

}
