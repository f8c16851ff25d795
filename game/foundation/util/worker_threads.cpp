/*
 * Runs a job on its own thread and answers on the main one. `begin` starts the worker, `onFrame`
 * polls its flag, and once that is set the object is destroyed and the callback gets the text. The
 * MD5 and LZMA variants only choose the job and what follows it.
 */
#include "game/foundation/util/worker_threads.h"

#include "game/foundation/util/crypt_utils.h"

namespace TAMSOR {

void ThreadWatcher::begin(std::function<std::string()> work, std::function<void(const std::string&)> finished) {
    work_ = std::make_shared<Work>();
    onFinished = std::move(finished);
    thread = std::thread([work = std::move(work), into = work_] {
        engine::guarded("a worker", "", [&] { into->result = work(); });
        // Set last, so that whoever sees the flag also sees the finished `result`.
        into->ended = true;
    });
}

void ThreadWatcher::onFrame() {
    if (!work_ || !work_->ended) return;
    // Callback and result move into locals, because `destroyNow` ends this component and its
    // members must not be read afterwards.
    const auto finished = std::exchange(onFinished, nullptr);
    const auto work = work_;
    engine::destroyNow(object());
    if (finished) finished(work->result);
}

void ThreadWatcher::onDestroy() {
    // Destroying a joinable `std::thread` terminates the program, so an object that goes early
    // waits here for its job.
    if (thread.joinable()) thread.join();
}

Ref<MD5Thread> MD5Thread::Create(std::function<std::string()> digest,
                                 std::function<void(const std::string&)> onfinished) {
    const auto watcher = engine::create("__MD5Thread__")->add<MD5Thread>();
    watcher->begin(std::move(digest), [onfinished = std::move(onfinished)](const std::string& value) {
        *CryptUtils::lastMd5Value = value;
        if (onfinished) onfinished(value);
    });
    return watcher;
}

Ref<LZMAThread> LZMAThread::Create(const std::string& name,
                                   std::function<void(const std::string&, const std::string&)> pack,
                                   std::function<void(const std::string&)> onfinished, const std::string& inFile,
                                   const std::string& outFile) {
    const auto watcher = engine::create("__LZMAThread__")->add<LZMAThread>();
    watcher->begin(
        [=] {
            // Works on copies, since the references given to `Create` may be gone by the time the
            // worker runs.
            pack(inFile, outFile);
            return name;
        },
        std::move(onfinished));
    return watcher;
}

}
