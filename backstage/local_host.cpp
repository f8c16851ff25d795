#include "backstage/local_host.h"

#include <SDL2/SDL.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <random>

#include "engine/core/faults.h"
#include "engine/core/log.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "engine/data/property_list.h"
#include "engine/draw/screen.h"
#include "engine/net/request.h"

namespace backstage {

using engine::Any;

namespace {

constexpr const char* kLibrary = "qv.utils.TSLibraryAndroidVesta";
constexpr const char* kChannel = "com.tamsor.jni.ChannelUtils";
constexpr const char* kTracker = "com.tamsor.calmtrail.TrackHelper";
constexpr const char* kSupport = "com.copperladle.Support";
constexpr const char* kPlatform = "local";  // the network that serves the adverts
constexpr const char* kProducts = "/store/productInfo.plist";
constexpr size_t kLongestRecord = 10'000;

engine::SystemLanguage systemLanguage() {
    using enum engine::SystemLanguage;
    const char* set = std::getenv("LC_ALL");
    if (!set || !*set) set = std::getenv("LANG");
    const std::string name = set ? set : "";
    const std::pair<const char*, engine::SystemLanguage> languages[] = {{"zh_TW", ChineseTraditional},
                                                                        {"zh_HK", ChineseTraditional},
                                                                        {"zh", ChineseSimplified},
                                                                        {"fr", French},
                                                                        {"de", German},
                                                                        {"ja", Japanese},
                                                                        {"ko", Korean},
                                                                        {"pt", Portuguese},
                                                                        {"es", Spanish}};
    for (const auto& [start, language] : languages)
        if (name.starts_with(start)) return language;
    return English;
}

std::string textOf(const engine::HostArgument& argument) {
    const auto* text = std::get_if<std::string>(&argument);
    return text ? *text : engine::toText(std::get<int>(argument));
}

std::string bannerSize(const std::string& size) {
    if (size == "1") return "(320,50)";
    if (size == "2") return "(300,250)";
    if (size == "3") return "(468,60)";
    return "(728,90)";
}

std::vector<std::string> textsOf(const Any& list) {
    std::vector<std::string> texts;
    for (const Any& item : list.list())
        if (item.isText()) texts.push_back(item.get<std::string>());
    return texts;
}
Any listOf(const std::vector<std::string>& texts) { return Any::List(texts.begin(), texts.end()); }
bool contains(const std::vector<std::string>& texts, const std::string& text) {
    return std::ranges::find(texts, text) != texts.end();
}

/// The packaged products; none when there is no list or it cannot be read.
Any::List packagedProducts() {
    const std::string path = engine::folders().streaming + kProducts;
    if (!engine::files::exists(path)) return {};
    try {
        const Any list = engine::parsePropertyList(engine::files::read(path).value_or(""));
        return list.isList() ? list.list() : Any::List();
    } catch (const engine::DataError& error) { engine::logFault(path, ": ", error.what()); }
    return {};
}

std::string member(const Any& product, std::string_view name) {
    const Any& value = product[name];
    return value.isText() ? value.get<std::string>() : "";
}

}

int LocalHost::Call::action() const {
    const int* number = arguments.empty() ? nullptr : std::get_if<int>(&arguments.front());
    return number ? *number : -1;
}
std::string LocalHost::Call::text() const { return arguments.empty() ? "" : textOf(arguments.back()); }

LocalHost::LocalHost(std::unique_ptr<Stage> stage)
    : stage_(stage ? std::move(stage) : std::make_unique<ScriptedStage>()) {}

void LocalHost::step(double realSeconds) {
    stage_->step(realSeconds);
    if (services_) {
        engine::web().settle();  // a request under way hears the time at which it was sent
        services_->setTime(engine::clock().utcSeconds() + serversAhead);
    }
    std::erase_if(finishing_, [&](Finish& finish) { return (finish.left -= realSeconds) <= 0; });
    engine::Device& device = engine::device();
    device.screenWidth = engine::screen().windowWidth;
    device.screenHeight = engine::screen().windowHeight;
    if (clipboard_ == device.clipboard) return;
    clipboard_ = device.clipboard;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(clipboard_.c_str());
}

void LocalHost::serve(const std::string& hostName, Services::Options options) {
    std::random_device chance;  // not the game's: its seed is known
    options.secret = engine::concat(chance(), "-", chance(), "-", chance(), "-", chance());
    engine::web().localSecret = options.secret;
    services_ = std::make_unique<Services>(std::move(options));
    services_->setTime(engine::clock().utcSeconds() + serversAhead);
    engine::web().localHosts[hostName] = services_->port();
}

void LocalHost::describeDevice() {
    engine::Device& device = engine::device();
    utsname system{};
    if (uname(&system) == 0) {
        device.system = engine::concat(system.sysname, " ", system.release);
        device.processor = system.machine;
    }
    device.memoryMegabytes = int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
    device.language = systemLanguage();
    const std::string file = engine::folders().persistent + "/device-id";
    if (const auto known = engine::files::read(file); known && !known->empty()) {
        device.id = *known;
        return;
    }
    std::random_device chance;  // not the game's: players must differ whatever the seed
    device.id = engine::format("desktop-{0:X}{1:X}", int(chance() >> 4), int(chance() >> 4));
    engine::files::replace(file, device.id);
}

std::optional<std::string> LocalHost::record(const Call& call) {
    if (calls_.size() >= kLongestRecord) calls_.erase(calls_.begin(), calls_.begin() + kLongestRecord / 2);
    calls_.push_back(call);
    return script ? script(call) : std::nullopt;
}

std::string LocalHost::callStatic(std::string_view className, std::string_view method,
                                  const std::vector<engine::HostArgument>& arguments) {
    const Call call{std::string(className), std::string(method), arguments};
    if (auto scripted = record(call)) return *scripted;
    const int action = call.action();
    const std::string text = call.text();

    if (className == kLibrary && method == "android_callaction_void") return act(action, -1, text), "";
    if (className == kLibrary && method == "android_callaction_void_callback" && arguments.size() == 3) {
        act(action, std::get<int>(arguments[1]), text);
        if (action == 137) {  // owned items, with code -1: a handler hears only one answer that bears its action
            loadPurchases();
            for (const std::string& sku : owned_) reply(-1, sku, -1);
        }
        return "";
    }
    if (className == kLibrary && method == "android_callaction_retstring") return answer(action, text);
    if (className == kChannel && method == "android_call_action_return_string")
        return action == 1000 ? (allowsStore ? "Y" : "N") : action == 1402 ? language : "";
    if (className == kTracker) return "";  // the record above is all that becomes of it
    if (className == kSupport) {
        support(call);
        return "";
    }
    engine::logFault("the host has no ", className, ".", method);
    return "";
}

std::string LocalHost::idToken() const {
    return engine::base64(engine::writeJson(Any::Map{{"userId", playerId}, {"displayName", playerName}}));
}

/// The message that `Native_Callback` of the game takes apart.
void LocalHost::reply(int tag, std::string_view value, int code) {
    engine::sendFromHost("_TSLibraryVesta_", "Native_Callback", engine::concat(tag, "#$#", value, "#$#", code));
}

std::string LocalHost::answer(int action, const std::string& text) {
    switch (action) {
        case 52:
        case 118: return advertsReady && !advertRuns_ ? "1" : "0";
        case 73: return engine::device().applicationId;
        case 102: return bannerSize(text);
        case 105:
        case 112: return engine::device().id;
        case 106: return engine::device().system;
        case 107: return engine::device().model;
        case 126: return channel;
        case 136: return "Y";
        case 138: return consent;
        case 147: return engine::joinTexts(engine::preferences().keys(), "##@##");
        default: return "";
    }
}

void LocalHost::act(int action, int tag, const std::string& text) {
    const std::vector<std::string> parts = engine::split(text, "|");
    switch (action) {
        case 1: stage_->ask({"This page opens in a browser", parts[0]}, {}); break;
        case 2: stage_->ask({"Write to us", text}, {}); break;
        case 7: stage_->ask({parts.size() > 1 ? parts[0] : "", parts.back()}, {}); break;
        case 12:
            stage_->showBanner("An advert would be here");
            reply(0, kPlatform, 153);
            break;
        case 13:
        case 35:
            stage_->showBanner("");
            if (action == 13) reply(0, kPlatform, 154);
            break;
        case 22:
        case 23:
        case 124: {  // title, text, address, …
            const std::vector<std::string> rating = engine::split(text, ",");
            stage_->ask({rating[0], rating.size() > 1 ? rating[1] : ""}, {});
            break;
        }
        case 29: stage_->ask({"Awards", parts.back()}, {}); break;
        case 31: showInterstitial(); break;
        case 51: showRewardedVideo(); break;
        case 4002: reply(tag, engine::writeJson(Any::Map{{"network", installNetwork}}), 4002); break;
        case 7550:
            stage_->ask({"Sign in?", "Everything stays on this computer.", "Sign in", "Cancel"}, [this](bool yes) {
                engine::sendFromHost("FireAuthManager", "Google_Native_LoginCallback", yes ? idToken() : "");
            });
            break;
        case 21203:
            stage_->ask({"Sign in?", "Everything stays on this computer.", "Sign in", "Cancel"}, [this, tag](bool yes) {
                reply(tag, yes ? engine::concat(playerId, ",", playerName, ",") : "1", 21203);
            });
            break;
        default: break;  // told for information only: more games, notifications, attribution, sign-out
    }
}

// ---- customer support

void LocalHost::support(const Call& call) {
    if (call.method == "init") engine::sendFromHost(call.text(), "OnSupportInitialized", "");
    if (call.method == "updateUserInfo" && call.arguments.size() > 1) supportName_ = textOf(call.arguments[1]);
    if (call.method == "resetUserInfo") supportName_.clear();
    if (call.method != "show") return;
    const std::string greeting = supportName_.empty() ? "" : supportName_ + "\n";
    stage_->ask({"Support", greeting + "On a phone you could write to us here."}, {});
}

// ---- adverts

void LocalHost::showInterstitial() {
    if (!advertsReady || std::exchange(advertRuns_, true)) return;
    reply(0, kPlatform, 119);
    stage_->showAdvert({"Here other games would be advertised.", 5, 1}, [this](bool) {
        advertRuns_ = false;
        reply(0, kPlatform, 120);
    });
}

void LocalHost::showRewardedVideo() {
    if (!advertsReady || std::exchange(advertRuns_, true)) return;
    reply(0, kPlatform, 54);
    // "Skip" waits a second: it comes up under the finger that has just tapped "Watch".
    stage_->showAdvert({"Here a short film would run.\nWait for the end to get your reward.", 5, 1},
                       [this](bool watched) {
                           advertRuns_ = false;
                           if (watched) reply(1, kPlatform, 53);
                           reply(watched, kPlatform, 55);
                       });
}

// ---- purchases

std::string LocalHost::callObject(std::string_view getter, std::string_view method,
                                  const std::vector<engine::HostArgument>& arguments) {
    const Call call{std::string(getter), std::string(method), arguments};
    if (auto scripted = record(call)) return *scripted;
    if (getter == "getIabHelper" && method == "syncIabInfo")
        syncProducts();
    else if (getter == "getIabHelper" && method == "purchaseItem")
        purchase(call.text());
    else if (getter == "getIabHelper" && method == "finishTransaction")
        finish(call.text());
    else
        engine::logFault("the host has no ", getter, "().", method);
    return "";
}

namespace {
std::string purchasesFile() { return engine::folders().persistent + "/local-purchases.json"; }
}

void LocalHost::tellShop(const std::string& message) const {
    if (billingPost) return billingPost(message);
    engine::sendFromHost("__IAP_MANAGER__", "Iap_Native_Callback", message);
}

void LocalHost::loadPurchases() {
    if (std::exchange(purchasesLoaded_, true) || !engine::files::exists(purchasesFile())) return;
    try {
        const Any record = engine::parseJson(engine::files::read(purchasesFile()).value_or(""));
        owned_ = textsOf(record["owned"]);
        unfinished_ = textsOf(record["unfinished"]);
    } catch (const engine::DataError& error) {
        engine::logFault(purchasesFile(), " is put aside: ", error.what());
        engine::files::putAside(purchasesFile());
    }
}
void LocalHost::savePurchases() {
    engine::files::replace(purchasesFile(),
                           engine::writeJson(Any::Map{{"owned", listOf(owned_)}, {"unfinished", listOf(unfinished_)}}));
}

bool LocalHost::lasts(const std::string& sku) {
    for (const Any& product : packagedProducts())
        if (member(product, "productID") == sku)
            return member(product, "productType") != "1" && member(product, "productType") != "3";
    return false;
}

std::vector<std::string> LocalHost::listedPurchases() const {
    std::vector<std::string> all = unfinished_;
    for (const Finish& finish : finishing_)
        if (!contains(all, finish.sku)) all.push_back(finish.sku);
    return all;
}

/// Writes the list of products with their prices, and tells what was paid for and never delivered.
void LocalHost::syncProducts() {
    loadPurchases();
    Any::List products;
    for (const Any& product : packagedProducts()) {
        const std::string price = member(product, "productPrice");
        const size_t digit = std::min(price.find_first_of("0123456789"), price.size());
        products.push_back(Any::Map{{"productID", member(product, "productID")},
                                    {"productPriceNumber", price.substr(digit)},
                                    {"productCurrencyCode", price.starts_with("￥") ? "CNY" : "USD"},
                                    {"productLocalizedPrice", price}});
    }
    engine::files::replace(engine::folders().persistent + kProducts, engine::writePropertyList(products));
    const std::vector<std::string> listed = listedPurchases();
    tellShop("12100##@##" + (listed.empty() ? "NoEntitlement" : engine::joinTexts(listed, "|||")));
}

void LocalHost::purchase(const std::string& sku) {
    loadPurchases();
    auto tell = [this, sku](int result) { tellShop(engine::concat("12110##@##", result, "##@##", sku)); };
    if (engine::device().reachability == engine::Reachability::NotReachable) return tell(400);
    const auto isOwned = [this, sku] { return contains(owned_, sku) || contains(listedPurchases(), sku); };
    if (isOwned()) return tell(1);
    std::string price;
    for (const Any& product : packagedProducts())
        if (member(product, "productID") == sku) price = member(product, "productPrice") + "\n";
    stage_->ask({"Practice purchase", price + "No money is taken.", "Get it", "Cancel"}, [=, this](bool yes) {
        if (!yes) return tell(100);
        if (isOwned()) return tell(1);
        if (purchaseResult == 0 || takesEveryPayment) {
            // Written down first: whatever ends the game now, it is delivered later.
            unfinished_.push_back(sku);
            savePurchases();
        }
        tell(purchaseResult);
    });
}

void LocalHost::completePayment(const std::string& sku) {
    loadPurchases();
    if (contains(owned_, sku) || contains(unfinished_, sku)) return;  // nobody can pay for it again
    unfinished_.push_back(sku);
    savePurchases();
    syncProducts();
}

void LocalHost::finish(const std::string& sku) {
    loadPurchases();
    const auto found = std::ranges::find(unfinished_, sku);
    if (found == unfinished_.end()) return;
    unfinished_.erase(found);
    if (finishTime > 0) finishing_.push_back({sku, finishTime});
    if (lasts(sku) && !contains(owned_, sku)) owned_.push_back(sku);
    savePurchases();
}

}
