#include "game/monetisation/billing/iap_manager.h"

#include <deque>

#include "engine/core/faults.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "engine/data/property_list.h"
#include "engine/host/host.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/account/network_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/loading_scene.h"
#include "game/shell/middle_loading_scene.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/tutorials/guide/guider_man.h"

namespace zr {

namespace {
constexpr const char* kListFile = "/store/productInfo.plist";
constexpr const char *kFieldSeparator = "##@##", *kSkuSeparator = "|||";

enum IapCallbackAction { SyncFinished = 12100, PurchaseFinished = 12110, RestoreFinished = 12900 };
// Values of the analytics event "pay"
enum BMIapAction { BMOpenStoreUI, BMIapStart, BMIapSuccess, BMIapFailed };
enum FailedReason { UserCancel = 1, PayFailed, RestorePurchase };

/// What this run knows of the payments for a SKU. The service numbers neither them nor its answers; these marks tell
/// them apart, and `DeliversEachPaymentOnceWhateverTheOrder` knows what each is good for.
struct Payments {
    int unanswered = 0;  ///< requests
    /// The goods have come and nobody has asked for more, so a success that is told now is the same one again.
    bool isDelivered = false;
    /// The goods came before the success that is still to come, which then brings none.
    bool isSuccessSpent = false;
    /// A list names it as paid while its buyer waits: the goods are due, whatever the answer is.
    bool isListed = false;
    /// An earlier payment was delivered, and no list has shown yet that the service knows it as finished.
    bool wasDelivered = false;
    /// `wasDelivered` at the last request: "already owned" means that payment, whose goods have come.
    bool mayOwnDelivered = false;
    /// The first list that was asked for after the last delivery. Earlier ones cannot know of it.
    int listAfterDelivery = 0;
    /// The same for the last request. What an earlier one names, the service may have finished since and hold another.
    int listAfterRequest = 0;
    /// The same for a failure; the list knows whether there is something to deliver or to finish. 0: it has come.
    int listAfterFailure = 0;
};

constexpr engine::Seconds kLongestOpening = 10;  // of the service's own window, which then takes all taps
constexpr engine::Seconds kDoubleTap = 0.3;      // a late answer to an earlier request may come between its taps
constexpr engine::Seconds kUsualFinish = 3;      // by then the service no longer lists what it was told to finish
constexpr engine::Seconds kLongestAnswer = 30;   // a list that has not come by then never will
constexpr engine::Seconds kNever = std::numeric_limits<engine::Seconds>::infinity();

struct State {
    Ref<IapManager> instance;
    engine::OrderedMap<std::string, IapManager::SkuInfo> skuInfoDict, skuLocalInfoDict;
    std::map<std::string, Payments> payments;  // by SKU
    std::string awaitedSku;                    // of the buyer who waits
    engine::Seconds now = 0;                   // of play: while the phone sleeps, nobody can answer
    engine::Seconds requestedAt = 0, busyFor = 0;
    engine::Seconds listAskedAt = 0, listAgainAt = kNever, listAgainAfter = kUsualFinish;
    int listsAsked = 0, listsHeard = 0;  // they come late, but in order
    std::deque<std::string> messages;    // of the host, the oldest first
};
engine::Static<State> state;

const IapManager::SkuInfo* look(const engine::OrderedMap<std::string, IapManager::SkuInfo>& list,
                                const std::string& sku) {
    const auto* found = list.find(sku);
    if (!found) engine::logError("Sku ", sku, "is Not Found! Please Check Your productInfo.plist file!");
    return found;
}

std::string textOf(const engine::Any& product, std::string_view member) {
    const engine::Any& value = product[member];
    return value.isText() ? value.get<std::string>() : value.isNone() ? "" : engine::toText(value.get<double>());
}

/// The products of a list file; none, with the reason in the log, when it cannot be read.
engine::Any::List productsOf(const std::string& path) {
    const auto text = engine::files::read(path);
    if (!text) return {};
    try {
        return engine::parsePropertyList(*text).list();
    } catch (const engine::DataError& error) { engine::logFault(path, ": ", error.what()); }
    return {};
}

bool askHost(std::string_view method, std::vector<engine::HostArgument> arguments = {}) {
    if (!engine::host().hasActivity()) {
        engine::logInfo("IabHelper Java Object is NULL.");
        return false;
    }
    engine::host().callObject("getIabHelper", method, arguments);
    return true;
}

/// The service answers with a list of what is paid and not finished.
void askForList() {
    if (state->now - std::exchange(state->listAskedAt, state->now) > kLongestAnswer && state->messages.empty())
        state->listsHeard = state->listsAsked;
    ++state->listsAsked;
    askHost("syncIabInfo");
}

/// A list without the SKU ends its marks, before they hide another payment. The service may need a moment to finish, so
/// it is asked again, ever less often while it still names the SKU.
void askForListAgain() { state->listAgainAt = state->now + state->listAgainAfter; }

bool isBusy() { return state->now < state->requestedAt + state->busyFor; }

/// Set in the save that holds a purchase's goods. The billing service never confirms a finish, so it stays until the
/// service no longer lists the SKU, or until the SKU is bought again.
std::string grantedKey(const std::string& sku) { return "iapGranted_" + sku; }
bool isGranted(const std::string& sku) { return PlayerPrefsEx::GetInt(grantedKey(sku)) == 1; }

void rememberGrant(const std::string& sku) {
    PlayerPrefsEx::SetInt(grantedKey(sku), 1);
    PlayerPrefsEx::Save();
}

/// On disk too, where it would pass the next purchase of this SKU off as delivered.
void forgetGrant(const std::string& sku) {
    if (!isGranted(sku)) return;
    PlayerPrefsEx::SetInt(grantedKey(sku), 0);
    PlayerPrefsEx::Save();
}

Payments& paymentsOf(const std::string& sku) {
    return state->payments.try_emplace(sku, Payments{.isDelivered = isGranted(sku)}).first->second;
}

int take(int& marker) { return std::exchange(marker, -1); }
std::string markerText(int marker) { return marker == -1 ? "" : engine::toText(marker); }
}

void IapManager::fields(engine::Fields& f) {
    engine::Component::fields(f);
    f.message("Iap_Native_Callback", &IapManager::Iap_Native_Callback);
}

void IapManager::Init(SDKType) {
    if (!state->instance) {
        const auto object = engine::create("__IAP_MANAGER__");
        state->instance = object->add<IapManager>();
        engine::keep(object);
        engine::logInfo("remoteIapFilePath:", engine::folders().persistent, kListFile);
    }
    engine::logInfo("IapManager Init - Instance Creation Finished.");
    if (!engine::host().hasActivity()) engine::logInfo("IapManager Init - Get Java Activity Failed.");
    SyncIapInfo();
    engine::logInfo("IapManager Init - All Finished.");
}

// Products

void IapManager::SyncIapInfo() {
    readPackagedList();
    askForList();
}

void IapManager::readPackagedList() {
    state->skuInfoDict.clear();
    for (const engine::Any& product : productsOf(engine::folders().streaming + kListFile)) {
        SkuInfo info;
        info.identifier = textOf(product, "productID");
        info.valid = true;
        const std::string type = textOf(product, "productType");
        info.skuType = type == "1" ? SkuType::Consumable : type == "3" ? SkuType::Subscription : SkuType::NonConsumable;
        info.fullPrice = textOf(product, "productPrice");
        info.currency = info.fullPrice.starts_with("￥") ? "CNY" : "USD";
        const size_t digit = info.fullPrice.find_first_of("0123456789");
        if (digit != std::string::npos) info.numericPrice = info.fullPrice.substr(digit);
        state->skuInfoDict.set(info.identifier, info);
    }
    state->skuLocalInfoDict = state->skuInfoDict;
}

void IapManager::readHostList() {
    const std::string path = engine::folders().persistent + kListFile;
    engine::logInfo("remoteIapFilePath:", path);
    if (!engine::files::exists(path)) {
        engine::logInfo("Native Side Failed to Sync Iap Info from Server.");
        return;
    }
    engine::logInfo("IapManager Read Remote Iap Info");
    for (auto& [sku, info] : state->skuInfoDict) info.valid = false;
    for (const engine::Any& product : productsOf(path)) {
        const std::string sku = textOf(product, "productID");
        if (!state->skuInfoDict.contains(sku))
            engine::logInfo("SKU Found in Server but not in Local productInfo.plist");
        SkuInfo& info = state->skuInfoDict[sku];
        info.identifier = sku;
        info.valid = true;
        info.numericPrice = textOf(product, "productPriceNumber");
        info.currency = textOf(product, "productCurrencyCode");
        info.fullPrice = textOf(product, "productLocalizedPrice");
        engine::logInfo("Remote SKU Info : ", sku, ", Price : ", info.numericPrice, ", Currency : ", info.currency,
                        ", fullPrice : ", info.fullPrice);
        if (product.has("productName")) info.name = textOf(product, "productName");
        if (product.has("productDescription")) info.description = textOf(product, "productDescription");
    }
}

const IapManager::SkuInfo* IapManager::GetSkuInfo(const std::string& sku) { return look(state->skuInfoDict, sku); }
const IapManager::SkuInfo* IapManager::GetSkuLocalInfo(const std::string& sku) {
    return look(state->skuLocalInfoDict, sku);
}
bool IapManager::IsSkuPuchased(const std::string& sku) { return PlayerPrefsEx::GetInt("iap_" + sku) == 1; }

// Buying

namespace {

constexpr int kPaid = 0, kUserCanceled = 1, kError = 6;  // codes of the billing service

void reportPurchase(const IapManager::SkuInfo& info, const std::string& dollars, int handle) {
    PelgarVerifyResult report;
    report.success = handle == kPaid;
    report.dollar = dollars;
    report.purchase_price = StoreManager::GetNumber(info.numericPrice);
    report.purchase_currency = info.currency;
    report.purchase_id = info.identifier;
    report.purchase_handle = handle;
    DunlinTrackHelper::SendPurchaseEvent(report);
}

}

void IapManager::Buy(const std::string&, const std::string& IapId, IapType type, IapFrom from, Callback SuccessCall,
                     std::function<void(IapResult)> FailedCall) {
    const SkuInfo* working = GetSkuInfo(IapId);
    if (!working) {
        if (FailedCall) FailedCall(IapResult::InvalidSku);
        return;
    }
    const SkuInfo* packaged = GetSkuLocalInfo(IapId);
    const std::string price = packaged ? packaged->numericPrice : working->numericPrice;
    const int isFirst = StoreManager::getInstance()->storeSavedData.purchaseCount == 0;
    const auto context = BMUtils::getInstance();
    const std::string isFirstGems = markerText(take(context->BMGemPurchaseIsFirst));
    const std::string isRecommended = markerText(take(context->BMGemRecommend));
    if (isBusy()) return;  // a second tap
    const auto track = [=](int stage, const engine::Any& reason) {
        const int entry = int(BMUtils::getInstance()->bmPurchaseEntry);
        BrightmoorHelper::Track("pay", {stage, price, entry, IapId, isFirstGems, reason, isFirst, isRecommended});
    };
    track(BMIapStart, "");

    Payments& payments = paymentsOf(IapId);
    payments.wasDelivered |= isGranted(IapId);
    payments.mayOwnDelivered = payments.wasDelivered;
    if (payments.wasDelivered) askForList();  // while it can still name no other payment than that one
    payments.isDelivered = false;
    payments.listAfterRequest = state->listsAsked + 1;
    payments.listAfterFailure = 0;
    payments.isSuccessSpent &= payments.unanswered > 0;
    forgetGrant(IapId);
    state->awaitedSku = IapId;
    *purchaseFinishDelegate = [=, info = *working](const std::string& sku, IapResult result,
                                                   const PelgarVerifyResult*) {
        const std::string name(engine::enumNames<IapResult>().nameOf(int(result)));
        if (int(result) > 2) {
            engine::logInfo("购买失败", name);
            if (FailedCall) FailedCall(result);
            const bool cancelled = result == IapResult::UserCancelled;
            reportPurchase(info, price, cancelled ? kUserCanceled : kError);
            track(BMIapFailed, int(cancelled ? UserCancel : PayFailed));
            return;
        }
        engine::logInfo("购买回调", name);
        AdUtil::getInstance()->RemoveAd();
        if (SuccessCall) SuccessCall();
        finishGranted(sku);
        if (result == IapResult::RepeatedPurchase) {
            BrightmoorHelper::Track("$pay", {int(BMIapFailed), int(from), int(type), int(RestorePurchase)});
            return;
        }
        track(BMIapSuccess, "");
        dispatch<StoreBuySuccess>();
        dispatch<PackageRefresh>();
        reportPurchase(info, price, kPaid);  // last: it reads the store's count of purchases
    };
    if (askHost("purchaseItem", {IapId})) {
        ++payments.unanswered;
        state->requestedAt = state->now;
        state->busyFor = kLongestOpening;
        state->listAgainAt = std::min(state->listAgainAt, state->requestedAt + kLongestOpening);
        state->listAgainAfter = kUsualFinish;
        return engine::logError("_inAppPurchaseAndroid call");
    }
    *purchaseFinishDelegate = nullptr;
    state->awaitedSku.clear();
    if (FailedCall) FailedCall(IapResult::Other);
}

void IapManager::FinishTransaction(const std::string& sku) {
    if (engine::preferences().hasFailed()) return;  // goods that are not on disk would be lost with the next kill
    askHost("finishTransaction", {sku});
}

void IapManager::finishGranted(const std::string& sku) {
    rememberGrant(sku);
    Payments& payments = paymentsOf(sku);
    payments.isDelivered = true;
    payments.isListed = payments.wasDelivered = false;
    payments.listAfterDelivery = state->listsAsked + 1;
    state->listAgainAfter = kUsualFinish;
    FinishTransaction(sku);
    askForListAgain();
    askForList();
}

// Messages of the host

void IapManager::onFrame() {
    state->now += engine::clock().unscaledDelta;
    takeMessages();
    if (state->now < state->listAgainAt) return;
    state->listAgainAt = kNever;
    state->listAgainAfter *= 2;
    askForList();
    if (!state->awaitedSku.empty()) askForListAgain();  // its answer may be lost, but the list knows what was paid
}

void IapManager::Iap_Native_Callback(const std::string& param) {
    state->messages.push_back(param);
    takeMessages();
}

void IapManager::takeMessages() {
    // A page on its way shows no goods, and nobody could take them from under a guide's dark layer. A reload replaces the
    // save and all managers, and a player who chooses between two saves would give up goods that the question left out.
    const auto mustWait = [] {
        return *LoadingScene::IsLoading || *MiddleLoadingScene::IsLoading ||
               NetworkManager::getInstance()->IsShowChooseProfileWindows || GuiderMan::isScreenDark();
    };
    while (!state->messages.empty() && !mustWait()) {
        const std::string message = std::move(state->messages.front());
        state->messages.pop_front();
        onMessage(message);
    }
}

void IapManager::onMessage(const std::string& message) {
    engine::logInfo("IAP_NATIVE_CALLBACK : PARAM : ", message);
    const std::vector<std::string> fields = engine::split(message, kFieldSeparator);
    const auto code = engine::tryParseInt(fields.front());
    if (!code || fields.size() < 2) return;  // it stands in the log
    if (*code == SyncFinished) {
        readHostList();
        onOwnedItems(fields[1]);
    } else if (*code == PurchaseFinished && fields.size() > 2) {
        const auto result = engine::tryParseInt(fields[1]);
        if (result == 0) engine::logInfo("IapManager - Purchase Success on Google Play Platform.");
        if (result) onPurchaseResult(fields[2], IapResult(*result));
    }
}

void IapManager::onOwnedItems(const std::string& skus) {
    const std::vector<std::string> owned = engine::split(skus, kSkuSeparator);
    state->listsHeard = std::min(state->listsHeard + 1, state->listsAsked);
    for (const auto& [sku, info] : state->skuInfoDict) {
        if (std::ranges::find(owned, sku) != owned.end()) continue;
        Payments& payments = paymentsOf(sku);
        if (state->listsHeard >= payments.listAfterDelivery) {
            payments.wasDelivered = false;
            forgetGrant(sku);
        }
        if (payments.listAfterFailure > 0 && state->listsHeard >= payments.listAfterFailure) {
            payments.listAfterFailure = 0;
            FinishTransaction(sku);
        }
    }
    if (skus == "NoEntitlement") engine::logInfo("启动时未发现已购买的一次性内购项目");
    for (const std::string& sku : owned) {
        if (!state->skuInfoDict.contains(sku)) continue;
        engine::logError("补偿掉单", sku);
        Payments& payments = paymentsOf(sku);
        const bool mayStillBeAnswered = isBusy() || payments.wasDelivered;
        if (payments.unanswered > 0 && sku == state->awaitedSku && mayStillBeAnswered) {
            payments.isListed = !payments.wasDelivered;  // the answer is on its way, and one of the two delivers
        } else if (isGranted(sku) || payments.wasDelivered) {
            if (state->listsHeard >= payments.listAfterRequest) FinishTransaction(sku);
            askForListAgain();
        } else {
            if (sku == state->awaitedSku) {  // whose answer is lost
                state->awaitedSku.clear();
                payments.unanswered = 0;
            }
            payments.isSuccessSpent = payments.unanswered > 0;
            (*redelivery)(sku);
        }
    }
}

void IapManager::onPurchaseResult(const std::string& sku, IapResult result) {
    Payments& payments = paymentsOf(sku);
    const bool isAnswer = payments.unanswered > 0;
    payments.unanswered -= isAnswer;
    if (sku == state->awaitedSku) state->busyFor = kDoubleTap;

    const bool isListed = std::exchange(payments.isListed, false);
    const bool mayOwnDelivered = std::exchange(payments.mayOwnDelivered, false);
    if (result == IapResult::RepeatedPurchase && isAnswer && mayOwnDelivered) {
        payments.isDelivered = true;
        result = IapResult::Other;  // a list that names it has it finished once more; then it can be bought again
    }
    if (result == IapResult::Success || result == IapResult::RepeatedPurchase) {
        const bool isPaidNow = isAnswer && result == IapResult::Success;
        if (isPaidNow ? std::exchange(payments.isSuccessSpent, false) : payments.isDelivered) {
            askForList();  // told again, as it seems: a list that names the SKU knows better
        } else {
            if (!isPaidNow) payments.isSuccessSpent = payments.unanswered > 0;
            if (!answerBuyer(sku, result)) (*redelivery)(sku);
        }
        return recordIfLasting(sku);
    }
    const bool isOver = result == IapResult::UserCancelled || result == IapResult::Other;  // else a success may follow
    if (isOver) answerBuyer(sku, result);  // first: the popup that it opens closes when the goods come
    if (isListed)
        (*redelivery)(sku);
    else if (payments.unanswered == 0 && payments.wasDelivered)
        rememberGrant(sku);
    if (!isOver) return;
    payments.listAfterFailure = state->listsAsked + 1;
    askForList();
}

/// False when nobody waits for this SKU.
bool IapManager::answerBuyer(const std::string& sku, IapResult result) {
    if (state->awaitedSku.empty() || sku != state->awaitedSku) return false;
    state->awaitedSku.clear();
    const PurchaseFinishDelegate waiting = std::exchange(*purchaseFinishDelegate, PurchaseFinishDelegate());
    waiting(sku, result, nullptr);
    return true;
}

void IapManager::recordIfLasting(const std::string& sku) {
    const SkuInfo* info = state->skuInfoDict.find(sku);
    if (!info || info->skuType != SkuType::NonConsumable) return;
    engine::logInfo("Record Non-Consumable Purchase Status.");
    PlayerPrefsEx::SetInt("iap_" + sku, 1);
}

}
