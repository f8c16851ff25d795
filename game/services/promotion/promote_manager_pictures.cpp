// The pictures of the promoted games: their cache on disk, and the models that views show.
#include "engine/data/files.h"
#include "game/services/promotion/promote_manager.h"
#include "game/services/promotion/promote_requests.h"
#include "game/shell/i18n.h"
#include "game/shell/resources_manager.h"
#include "game/state/save/player_prefs_ex.h"

namespace TAMSOR::MoreGame {

using zr::PlayerPrefsEx;

namespace {

// Limits the banners of one page and the characters kept from a URL as a file name.
constexpr size_t kMostBanners = 5, kLongestFileName = 100;
constexpr int kRoundAngle = 30;

// Without a slash `rfind` gives `npos`, and adding 1 wraps it to 0, so the whole text comes back.
// "a/b.png" gives "b.png", and a URL that ends in a slash gives an empty name.
std::string lastSegment(const std::string& url) { return url.substr(url.rfind('/') + 1); }

// `count` must not be 0; the callers rule out empty lists first.
size_t anyIndex(size_t count) { return size_t(engine::decoration().range(0, int(count))); }

/// Without what would break a file name or a line of the index.
std::string tidied(const std::string& name) {
    // The cut comes before the filter, so the result can be shorter than the limit. Taking each
    // character as unsigned puts bytes of non-ASCII text above '~', which drops them too.
    std::string tidy = name.substr(0, kLongestFileName);
    std::erase_if(tidy, [](unsigned char c) { return c < ' ' || c > '~' || c == '|' || c == '\\'; });
    return tidy;
}

}

// The cache

void PromoteManager::loadCacheIndex() {
    mCachedTextures.clear();
    const std::string index = PlayerPrefsEx::GetString(CACHE_KEY);
    if (index.empty()) return;
    for (const std::string& line : engine::split(index, "\n")) {
        const std::vector<std::string> parts = engine::split(line, "|");
        // An entry survives only as exactly one URL and one path whose file still exists. A URL
        // that itself holds a '|' splits into more parts and is dropped.
        if (parts.size() == 2 && engine::files::exists(parts[1])) mCachedTextures.set(parts[0], parts[1]);
    }
    // Writes the index back so that the entries dropped above are gone from the preferences too.
    saveCacheIndex();
}

// Writes one "url|path" line per picture, the form that `loadCacheIndex` splits again.
void PromoteManager::saveCacheIndex() {
    std::string index;
    for (const auto& [url, path] : mCachedTextures) index += engine::concat(url, "|", path, "\n");
    PlayerPrefsEx::SetString(CACHE_KEY, index);
    PlayerPrefsEx::Save();
}

/// The URL's last segment, behind a hash of the URL when it is no file name or belongs to another picture.
std::string PromoteManager::cachePathOf(const std::string& url) const {
    const std::string folder = engine::folders().persistent + "/more_game/";
    const std::string name = lastSegment(url);
    // A name that `tidied` would change is refused, which covers names over 100 characters as well
    // as forbidden ones.
    bool isUsable = !name.empty() && name != "." && name != ".." && name != "video" && name == tidied(name);
    // Two URLs can end alike: if "x/icon.png" already owns "icon.png", "y/icon.png" gets the
    // hashed name instead of overwriting it. The URL's own entry doesn't count, so a refetch can
    // reuse its path.
    for (const auto& [otherUrl, path] : mCachedTextures)
        if (otherUrl != url && path == folder + name) isUsable = false;
    return isUsable ? folder + name : engine::concat(folder, engine::hashText(url), "_", tidied(name));
}

// Answers at once and never waits. A fresh cached picture is returned; otherwise null comes back
// while a download starts, and a later call finds the result. `isForFetching` skips the cache, so
// it downloads even what is fresh and returns null.
Ref<engine::Texture> PromoteManager::GetTexture(const std::string& url, bool isForFetching) {
    if (url.empty()) return nullptr;
    if (const std::string* path = mCachedTextures.find(url); path && !isForFetching && G::IsCacheValid(*path)) {
        // The first use adds an empty slot. A file that can't be decoded leaves it empty, so the
        // next call tries again.
        std::unique_ptr<engine::Texture>& texture = decoded_[url];
        if (!texture) texture = engine::Texture::decode(engine::files::read(*path).value_or(""));
        if (!texture) LogError(*path + " is no picture");
        return texture.get();
    }
    // One download per URL at a time: views may ask for the same picture repeatedly while it is on
    // its way.
    if (std::ranges::count(mDownloading, url) == 0) startRoutine(fetchPicture(url));
    return nullptr;
}

// This is a plain function that returns the routine of `RequestImage`, so the URL is listed as
// soon as it is called. The callback holds `this`, so the manager must outlive the request.
engine::Routine PromoteManager::fetchPicture(std::string url) {
    mDownloading.push_back(url);
    return CommonRequests::RequestImage(
        url, [this](const engine::Texture& texture, const std::string& from) { OnTextureFetched(texture, from); });
}

// Renews only a picture that is in the cache and over a day old; a URL that was never cached is
// left alone.
engine::Routine PromoteManager::refetchIfStale(std::string url) {
    const std::string* path = mCachedTextures.find(url);
    if (path && !G::IsCacheValid(*path) && std::ranges::count(mDownloading, url) == 0) co_await fetchPicture(url);
}

// Puts a downloaded picture on disk, then into the index, then into the texture already on show.
// The index is touched only after the file is written, so a failed write adds no entry.
void PromoteManager::OnTextureFetched(const engine::Texture& texture, const std::string& url, bool isDisposeTex) {
    std::erase(mDownloading, url);
    const std::string path = cachePathOf(url);
    if (!engine::files::replace(path, engine::encodePng(texture.pixels()))) return;
    mCachedTextures.set(url, path);
    // Views may hold a reference to the decoded texture, so its pixels are changed in place rather
    // than the texture being replaced.
    if (const auto shown = decoded_.find(url); shown != decoded_.end() && shown->second)
        shown->second->setPixels(texture.pixels());
    // The file has just been written, so this normally decodes it into `decoded_` for the next
    // view.
    if (!isDisposeTex) GetTexture(url);
}

engine::Routine PromoteManager::preloadIcons() {
    // Works on a copy, as the member may be replaced during the pauses below.
    const std::vector<MoreGameEntryData> games = mMoreGameEntryDataList.value_or(std::vector<MoreGameEntryData>());
    for (const MoreGameEntryData& game : games) {
        GetTexture(game.highIconUrl, true);
        GetTexture(game.lowIconUrl, true);
        // Spreads the downloads, so that at most two icons are requested every five seconds.
        co_await engine::seconds(G::FiveSeconds);
    }
}

// The more-games icon

DisplayModel PromoteManager::GetRandomIcon(bool isSelfFetchEnable) {
    if (IsEntryDataReady())
        if (const auto served = GetEntryTexAction(); served && (served->icon || isSelfFetchEnable)) return *served;
    if (const auto packaged = GetRandomDefault()) return *packaged;
    return {.icon = defaultIcon()};
}

std::optional<DisplayModel> PromoteManager::GetEntryTexAction() {
    if (!mMoreGameEntryDataList) return std::nullopt;
    // An empty list is an answer, unlike a missing one: it gives a model without icon or link,
    // which `GetRandomIcon` passes on only with `isSelfFetchEnable`.
    if (mMoreGameEntryDataList->empty()) return DisplayModel{.roundAngle = kRoundAngle};
    const MoreGameEntryData& game = (*mMoreGameEntryDataList)[anyIndex(mMoreGameEntryDataList->size())];
    Log("MoreGame Internal Get Random:" + game.appLaunchUrl);
    return DisplayModel{.icon = GetTexture(game.lowIconUrl),
                        .iconUrl = game.lowIconUrl,
                        .textureId = lastSegment(game.lowIconUrl),
                        .link = game.appLaunchUrl,
                        .markType = game.markType,
                        .roundAngle = game.roundAngle};
}

std::optional<DisplayModel> PromoteManager::GetRandomDefault() {
    const auto game = zr::I18N::GetRandomPromoteGame();
    if (!game) return std::nullopt;
    // The part of the key before the first '_' names the icon: "abc_de" loads
    // "moregame/defaulticons/abc".
    const auto icon =
        zr::ResourcesManager::Load<engine::Texture>("moregame/defaulticons/" + engine::split(game->key, "_")[0], false);
    if (!icon) return std::nullopt;
    return DisplayModel{.icon = icon, .link = game->value, .markType = "ad", .roundAngle = kRoundAngle};
}

Ref<engine::Texture> PromoteManager::defaultIcon() {
    return zr::ResourcesManager::Load<engine::Texture>("tsmoregame_button_default");
}

// A page of more games

DisplayModel PromoteManager::displayModelOf(const MoreGameBaseItem& item) {
    return {.desc = item.desc,
            .icon = GetTexture(item.icon),
            .banner = GetTexture(item.banPic),
            .textureId = lastSegment(item.banPic),
            .launchUrl = item.launchUrl,
            .link = item.link,
            .appName = item.appName,
            .packageName = item.appId};
}

std::vector<DisplayModel> PromoteManager::GetBanners() {
    std::vector<DisplayModel> models;
    // `mMoreGameData` must hold a value here; the page inside it may be missing, which gives an
    // empty list. Banners past the fifth are not converted, so their pictures are not requested.
    if (const auto& page = *mMoreGameData)
        for (const BannerItem& item : page->appBannerData)
            if (models.size() < kMostBanners) models.push_back(displayModelOf(item));
    return models;
}

std::vector<DisplayModel> PromoteManager::GetTables() {
    std::vector<DisplayModel> models;
    if (const auto& page = *mMoreGameData)
        for (const TableItem& item : page->appTableData) models.push_back(displayModelOf(item));
    for (DisplayModel& model : models) model.buttonText = isChinese() ? "安装" : "Install";
    return models;
}

// Prefers a game whose icon is already cached, so that there is more likely something to show at
// once.
std::optional<DisplayModel> PromoteManager::GetTexAction() {
    const auto& page = *mMoreGameData;
    if (!page || page->appTableData.empty()) return std::nullopt;
    const std::vector<TableItem>& items = page->appTableData;
    auto item = items.end();
    // The cache holds other pictures too, so the URL drawn may be no table icon. `item` then stays
    // at the end, and a random game is taken below.
    if (!mCachedTextures.empty())
        item = std::ranges::find(items, mCachedTextures.keys()[anyIndex(mCachedTextures.size())], &TableItem::icon);
    const bool isCached = item != items.end();
    if (!isCached) item = items.begin() + std::ptrdiff_t(anyIndex(items.size()));
    Log((isCached ? "MoreGame Internal Get Cached:" : "MoreGame Internal Get Random:") + item->link);
    return DisplayModel{.icon = GetTexture(item->icon), .textureId = lastSegment(item->icon), .link = item->link};
}

}
