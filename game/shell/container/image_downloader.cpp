/*
 * Works through a queue of picture addresses, decodes each answer into a texture and reports the
 * result. onFrame moves one task at a time from the queue to a request, whose answer goes to
 * finish.
 */
#include "game/shell/container/image_downloader.h"

#include "engine/draw/texture.h"
#include "engine/net/request.h"

namespace zr {

namespace {
engine::Static<int> picturesFetched;
}

void ImageDownloader::GetOne(const std::string& url, PictureCallback callback) {
    mQueue.push_back({url, std::move(callback)});
}
void ImageDownloader::GetAll(const std::vector<std::string>& urls, const std::vector<PictureCallback>& callbacks) {
    // Callbacks may be fewer than addresses; the rest get an empty one, which finish skips.
    for (size_t i = 0; i < urls.size(); ++i) GetOne(urls[i], i < callbacks.size() ? callbacks[i] : PictureCallback());
}

void ImageDownloader::onFrame() {
    if (mQueue.empty() || mCurrentCount >= MAX_REQUEST) return;
    // Taken out of the queue before the pop and then copied into the handler, since the answer
    // comes later.
    const TaskInfo task = std::move(mQueue.front());
    mQueue.pop_front();
    engine::logInfo("Start: ", task.url);
    ++mCurrentCount;
    engine::send({.url = task.url}, this, [this, task](const engine::WebAnswer& answer) {
        --mCurrentCount;  // first: a callback may fail
        finish(task, answer);
    });
}

void ImageDownloader::finish(const TaskInfo& task, const engine::WebAnswer& answer) {
    // A good answer that doesn't decode counts as a failure too. The task's own callback then
    // hears nothing, only OnError does.
    auto picture = answer.ok() ? engine::Texture::decode(answer.body) : nullptr;
    if (!picture) {
        const std::string error = answer.ok() ? "no picture: " + task.url : answer.error;
        engine::logInfo(error);
        if (OnError) OnError(answer, error);
        return;
    }
    const Picture result = picture.get();
    // A path of its own: an earlier picture from this address may still be shown.
    engine::resources().add(engine::concat("Downloads/", ++*picturesFetched), std::move(picture));
    if (task.callback) task.callback(result);
    if (OnDone) OnDone(answer, result);
}

}
