#pragma once
#include <deque>

#include "game/prelude.h"

namespace zr {

/// Messages of the analytics client that found no network. They wait in a file, also over a restart, and go back to the
/// client a few each frame once there is a network and the client is ready.
class BrokenNetworkLog : public engine::Component {
public:
    using Rewrite = std::function<std::string(const std::string&)>;

    /// Does nothing when there is a store already. Each text passes the rewrites, in order, before it is sent again.
    static void Initialize(const ObjectRef& parent, std::function<void(const std::string&)> resend,
                           std::function<bool()> isBMReady, std::vector<Rewrite> replaces);
    static void AddNewLog(std::string text);  ///< a full store loses its oldest text
    static std::string SaveFilePath();
    void SaveToLocalFile();

protected:
    void onAwake() override;
    void onFrame() override;
    void onPause(bool paused) override;
    void onDestroy() override;

private:
    static engine::Static<Ref<BrokenNetworkLog>> _instance;
    std::deque<std::string> cacheJsonList;
    size_t preCacheCount = 0;
    float noNetworkSaveTimer = 0;
    std::function<void(const std::string&)> _resend;
    std::function<bool()> _isBMReady;
    std::vector<Rewrite> _replaces;
};

}
