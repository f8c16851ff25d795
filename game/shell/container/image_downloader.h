/*
 * Declares a queue of picture downloads with a callback for each task and two hooks for all of
 * them.
 */
#pragma once
#include <deque>

#include "game/foundation/singletons.h"

namespace engine {
class Texture;
struct WebAnswer;
}

namespace zr {

/// Fetches pictures from web addresses, ten at a time, one more each frame.
class ImageDownloader : public MonoSingleton<ImageDownloader> {
public:
    using Picture = Ref<engine::Texture>;
    using PictureCallback = std::function<void(const Picture&)>;
    // At this count onFrame starts nothing, and further tasks wait in mQueue.
    static constexpr int MAX_REQUEST = 10;

    // Also called when the transfer worked but the body is no picture.
    std::function<void(const engine::WebAnswer&, const std::string& error)> OnError;
    // Runs after the task's own callback, with the same picture.
    std::function<void(const engine::WebAnswer&, const Picture&)> OnDone;

    void GetOne(const std::string& url, PictureCallback callback);
    void GetAll(const std::vector<std::string>& urls, const std::vector<PictureCallback>& callbacks);

protected:
    void onFrame() override;

private:
    struct TaskInfo {
        std::string url;
        PictureCallback callback;
    };
    void finish(const TaskInfo& task, const engine::WebAnswer& answer);
    std::deque<TaskInfo> mQueue;
    int mCurrentCount = 0;  // running downloads
};

}
