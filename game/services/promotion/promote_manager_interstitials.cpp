// The stock of house interstitials, and the cache of their videos.
#include "engine/data/files.h"
#include "engine/draw/screen.h"
#include "game/services/promotion/promote_manager.h"
#include "game/services/promotion/promote_requests.h"

namespace TAMSOR::MoreGame {

namespace {

constexpr int kMostVideoTries = 3;
// A stored file of up to 9 bytes counts as broken and is deleted when its path is asked for.
constexpr int64_t kTruncatedBytes = 9;
// A downloaded body of 10 bytes or fewer is not written to the cache.
constexpr size_t kShortestVideo = 11, kLongestExtension = 8;

// Materials are read only for the advert's own type, so the fields of the other type keep their
// defaults. The order in the braces must match the members of the material structs.
InterstitialDataModel readInterstitial(const zr::JSONObject& data) {
    InterstitialDataModel advert{.appLink = data.GetString("appLink"),
                                 .appName = data.GetString("appName"),
                                 .appId = data.GetString("appId"),
                                 .materialType = data.GetString("materialType"),
                                 .icon = data.HasKey("icon") ? data.GetString("icon") : "",
                                 .linkType = data.GetString("linkType"),
                                 .appLaunchUrl = data.GetString("appLaunchUrl"),
                                 .videoJumpDelay = data.GetFloat("videoJumpDelay"),
                                 .isVideoSkip = data.GetBool("isVideoSkip")};
    const auto material = [&](const char* key) { return data.GetJSONObject("materials")->GetString(key); };
    if (advert.isPicture()) advert.materialsPic = {material("pic")};
    if (advert.isVideo()) advert.materialsVid = {material("vid"), material("name"), material("pic"), material("desc")};
    return advert;
}

/// With its dot; "" when the address ends in anything but a short word.
std::string extensionOf(const std::string& url) {
    // Query and fragment go first, so "clip.mp4?v=2" gives ".mp4". In "host.com/clip" the last dot
    // belongs to the host; the word "com/clip" holds a slash and is refused.
    const std::string path = url.substr(0, url.find_first_of("?#"));
    const size_t dot = path.rfind('.');
    if (dot == std::string::npos) return "";
    const std::string word = path.substr(dot + 1);
    const bool isWord = std::ranges::all_of(word, [](unsigned char c) { return std::isalnum(c) != 0; });
    return isWord && !word.empty() && word.size() <= kLongestExtension ? "." + word : "";
}

// Asking for the full path removes a truncated file first, so such a file counts as not cached.
bool isVideoCached(const InterstitialDataModel& advert) {
    return advert.isVideo() && engine::files::exists(PromoteManager::GetVideoFullLocalPath(advert.materialsVid.vid));
}

}

// The stock

engine::Routine PromoteManager::fetchInterstitial() {
    const InterstitialRequestModel request{
        .appId = appId(),
        .channel = channel(),
        .deviceType = deviceModel(),
        .landOrPort = engine::screen().windowWidth > engine::screen().windowHeight ? "LAND" : "PORT",
        .language = isChinese() ? "CN" : "EN",
        .udid = udid(),
        .launchTime = launchTime()};
    return Requests::RequestInfo<zr::JSONObject>(Requests::interstitialUrl(), engine::toRecordJson(request),
                                                 std::bind_front(&PromoteManager::onInterstitial, this));
}

void PromoteManager::onInterstitial(const engine::WebQuery& request, const zr::JSONObject& reply) {
    if (reply.GetInt("act") == 0) {
        // Ends the loop in DoWork, so no more adverts are requested. Those already in stock can
        // still be shown.
        isDisabledByServer = true;
        return LogWarning(
            engine::concat(request.url, "\n", request.body, "\n-> Get Interstitial Failed ", reply.GetString("msg")));
    }
    mInterstitialData.push_back(readInterstitial(*reply.GetJSONObject("data")));
    // Works on the stored element, not on a copy, so the try count stays with the advert in the
    // queue.
    tryVideoDownload(mInterstitialData.back());
}

// Moves the next usable advert out of the queue and holds it until it is reset with nullptr, which
// also ends the life of the returned pointer. Repeated calls give the same advert. The held one no
// longer counts as stock, so the loop may fetch a replacement meanwhile.
const InterstitialDataModel* PromoteManager::currentInterstitial() {
    while (!_currentInterstitial && !mInterstitialData.empty()) {
        if (mInterstitialData.front().willDrop)
            Log("INTERSTITIAL: video cache failed, tried 3 times");
        else
            _currentInterstitial = std::move(mInterstitialData.front());
        mInterstitialData.pop_front();
    }
    return _currentInterstitial ? &*_currentInterstitial : nullptr;
}

bool PromoteManager::isIntertitialVideo() {
    const InterstitialDataModel* advert = currentInterstitial();
    return advert && advert->isVideo();
}

// Looks for an advert that can be shown now and leaves it as the current one. A picture is ready
// at once, a video only when its file is on disk. Videos without a file go to the back of the
// queue and get another download try. With uncached A and B, A moves behind B, B behind A, then
// the marked A comes up again and the answer is false.
bool PromoteManager::isInterstitialReady() {
    if (mInterstitialData.empty() && !_currentInterstitial) {
        Log("INTERSTITIAL: count==0  <----" + Requests::interstitialUrl());
        return false;
    }
    for (const InterstitialDataModel* advert = currentInterstitial(); advert;) {
        if (advert->isPicture() || isVideoCached(*advert)) return true;
        Log("INTERSTITIAL: recycle not cached data");
        // The copy must be made before the reset below destroys the advert that the pointer refers
        // to. It carries the try count along, so tries add up over the rounds.
        InterstitialDataModel& recycled = mInterstitialData.emplace_back(*advert);
        recycled.isRecycled = true;
        tryVideoDownload(recycled);
        currentInterstitial(nullptr);

        advert = currentInterstitial();
        if (advert && advert->isRecycled) {  // once round the queue
            // The marks hold for one search only; left in place, they would end the next search
            // before it had tried every advert.
            for (InterstitialDataModel& waiting : mInterstitialData) waiting.isRecycled = false;
            Log("INTERSTITIAL: video not cached");
            return false;
        }
    }
    // Reached when no advert is left to take because the remaining ones were marked to be dropped.
    return false;
}

std::optional<DisplayInterstitialModel> PromoteManager::GetInterstitialDisplayModel() {
    if (!isInterstitialReady()) return std::nullopt;
    // Never null here, since a positive answer leaves the advert current. Building the model does
    // not use it up; the caller resets it once it was shown.
    const InterstitialDataModel& advert = *currentInterstitial();
    return DisplayInterstitialModel{.videoUrl = advert.materialsVid.vid,
                                    .videoSkipDelay = advert.videoJumpDelay,
                                    .gameIconUrl = advert.icon,
                                    .gameName = advert.appName,
                                    .gameDesc = advert.materialsVid.desc,
                                    .isShowSkip = advert.isVideoSkip,
                                    .bgUrl = advert.materialsVid.pic,
                                    .appLink = advert.appLink,
                                    .pictureId = advert.materialsPic.pic,
                                    .pictureName = advert.materialsPic.pic,
                                    .videoName = advert.materialsVid.name,
                                    .videoId = advert.materialsVid.vid};
}

// Videos

std::string PromoteManager::GetVideoShortLocalPath(const std::string& url) {
    constexpr const char* kFolder = "more_game/video/";
    engine::files::makeFolders(engine::concat(engine::folders().persistent, "/", kFolder));
    // The name is derived from the address alone, so a cached video is found again without an
    // index. The hash covers the query as well, so addresses that differ only there get separate
    // files.
    return engine::concat(kFolder, int(engine::hashText(url)), extensionOf(url));
}

std::string PromoteManager::GetVideoFullLocalPath(const std::string& url) {
    std::string path = engine::folders().persistent + "/" + GetVideoShortLocalPath(url);
    // A length that cannot be read counts as 0, and the file is removed.
    if (engine::files::exists(path) && engine::files::length(path).value_or(0) <= kTruncatedBytes)
        engine::files::remove(path);
    return path;
}

// Called when an advert arrives and each time it is recycled. The count rises even if the file is
// already there; the download starts only if it is not.
void PromoteManager::tryVideoDownload(InterstitialDataModel& advert) {
    if (!advert.isVideo()) return;
    if (advert.triedCount++ > kMostVideoTries) advert.willDrop = true;
    if (!isVideoCached(advert)) startRoutine(downloadVideo(advert.materialsVid.vid));
}

// Takes the address by value, because the routine outlives the call that started it. It does not
// retry by itself: a failed or too short download is asked for again only when isInterstitialReady
// recycles the advert.
engine::Routine PromoteManager::downloadVideo(std::string url) {
    const engine::WebRequest request = engine::send({.url = url});
    co_await request;
    const engine::WebAnswer& answer = request.answer();
    if (!answer.ok())
        LogError(engine::concat("failed to fetch video: ", url, "\n", answer.error));
    else if (answer.body.size() >= kShortestVideo && engine::files::replace(GetVideoFullLocalPath(url), answer.body))
        Log("INTERSTITIAL: video cache succeed <-- " + url);
}

}
