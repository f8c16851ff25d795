#pragma once
#include <atomic>
#include <thread>
#include "game/prelude.h"

namespace TAMSOR {

/// Waits for a worker, answers on the main thread, then ends its own object.
class ThreadWatcher : public engine::Component {
protected:
    void begin(std::function<std::string()> work, std::function<void(const std::string&)> finished);
    void onFrame() override;
    void onDestroy() override;

private:
    struct Work {
        std::string result;
        std::atomic<bool> ended = false;
    };
    std::shared_ptr<Work> work_;
    std::thread thread;
    std::function<void(const std::string&)> onFinished;
};

class MD5Thread final : public ThreadWatcher {
public:
    /// `digest` runs on the worker; its result goes to `onfinished`.
    static Ref<MD5Thread> Create(std::function<std::string()> digest,
                                 std::function<void(const std::string&)> onfinished);
};

class LZMAThread final : public ThreadWatcher {
public:
    /// `pack` turns one file into another; `onfinished` gets the name.
    static Ref<LZMAThread> Create(const std::string& name,
                                  std::function<void(const std::string& in, const std::string& out)> pack,
                                  std::function<void(const std::string&)> onfinished, const std::string& inFile,
                                  const std::string& outFile);
};

}
