#include "game/retention/piggybank/piggy_bank_man.h"

#include "game/activities/activity_man.h"
#include "game/config/auto_config_man.h"
#include "game/config/config.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/piggybank/piggy_bank_reward_controller.h"
#include "game/services/account/network_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/time_setting_asset.h"
#include "game/state/analytics_names.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {
constexpr int kByLargestPurchase = 1, kBought = 1;
const std::string kClaimedTime = "PiggyBankClaimed", kHeldBackNews = "piggyBankBuyStateChanged";
const std::string kAskedFor = "PiggyBankAskedFor";  // the start of the bank that the player is paying for

int64_t now() { return GameUtil::GetTimeStampL(); }

const EventConfigTemlate* findEvent(const std::string& eId, int localId) {
    return ActivityMan::getInstance()->findCommonConfig(eId, ActivityId::PIGGY_BANK_2, localId);
}

/// It was full, and the player saw it and left it.
bool wasRefused(const piggyBankData* bank) {
    return bank && bank->buyTimes == 0 && bank->hasPopped && bank->reachedMax;
}

void saveWindow(int64_t begin, int64_t end) {
    storage().setBeginnerPiggyBeginTime(begin);
    storage().setBeginnerPiggyFinishTime(end);
}
}

void PiggyBankMan::Initialize() {
    if (!TimeSettingAsset::Instance()->mayStillJump()) return restore();
    const auto tryAgain = [this] {
        if (TimeSettingAsset::Instance()->mayStillJump()) return;
        stopRepeating("restore");
        restore();
        dispatch<activity_show_icon>();
    };
    repeat("restore", tryAgain, 0, 0.1);
}

void PiggyBankMan::restore() {
    if (checkOpenBeginner(nullptr)) loadBeginnerConfig();
    IsPassLevel = isOpenLevelPassed();
    CheckCD();
    if (!_config) return;
    if (const piggyBankData* saved = storage().getPiggyBankData(getInstanceId())) {
        storedGems = lastStoredGems = saved->storedGems;
        buyTimes = saved->buyTimes;
        hasPopped = saved->hasPopped;
        reachedMax = saved->reachedMax;
        bankLevel = saved->bankLevel;
        unlockTimstamp = saved->unlockTimstamp;
    }
    needDecreaseLevel = wasRefused(getLastBankData(getInstanceId()));
    if (!_config->instanceId.empty()) clearExpiredStorageData(_config->instanceId);
}

// Its window

std::string PiggyBankMan::getInstanceId() const {
    if (!_config) return "";
    return _config->instanceId.empty() ? engine::concat("piggy-bank-", _config->id) : _config->instanceId;
}

int64_t PiggyBankMan::getProgressingTimeLeft() const {
    return _config ? std::max<int64_t>(_config->unlockEndTime - now(), 0) : 0;
}

bool PiggyBankMan::isOpen() const {
    return _config && _config->open && _config->unlockStartTime <= now() && now() <= _config->unlockEndTime;
}

bool PiggyBankMan::isOpenLevelPassed() const {
    return _commonActivityConfig && LevelHelper::isLevelPass(engine::toText(_commonActivityConfig->openLevel));
}

bool PiggyBankMan::goesWith(int activityId) const {
    return _commonActivityConfig &&
           _commonActivityConfig->compatible.find(engine::toText(activityId)) != std::string::npos;
}

bool PiggyBankMan::canPopInIsland(const std::string& islandId) const {
    if (isInClaimedCD || isInFinishCD) return false;
    const auto activity = ActivityMan::getInstance()->getActivityByIsland(islandId);
    return !activity || goesWith(activity->getActivityId());
}

bool PiggyBankMan::load(const std::string& eId, int localId) {
    _commonActivityConfig = findEvent(eId, localId);
    if (!_commonActivityConfig) return false;
    const auto* row = AutoConfigMan::getInstance()->getPiggyBankConfig(engine::toText(localId));
    if (row) _config.emplace().unmarshal(*row);
    return row != nullptr;
}

int64_t PiggyBankMan::savedStart() {
    return believedTime("piggyBegginerTimeBegin", storage().piggyBegginerTimeBegin, now());
}
int64_t PiggyBankMan::savedEnd() {
    return storage().piggyBegginerTimeEnd - storage().piggyBegginerTimeBegin + savedStart();
}

bool PiggyBankMan::checkOpenBeginner(const LevelConfig* wonLevel) {
    if (storage().createVersion < CreateVersion::PIGGY_BANK) return false;
    const EventConfigTemlate* event = findEvent("", GlobalConfig::beginnerPiggyBankId);
    if (!event || _config) return false;
    const std::string openLevel = engine::toText(event->openLevel);
    if (wonLevel ? wonLevel->levelId != openLevel : !LevelHelper::isLevelPass(openLevel)) return false;
    _commonActivityConfig = event;  // not earlier: the HUD starts banks as soon as it knows their schedule
    if (storage().piggyBegginerTimeEnd != 0) return now() < savedEnd();
    saveWindow(now(), now() + GlobalConfig::localPiggyBankTime);
    return true;
}

void PiggyBankMan::loadBeginnerConfig() {
    const int64_t begin = savedStart(), end = savedEnd();
    if (now() < begin || now() > end || !load("", GlobalConfig::beginnerPiggyBankId)) return;
    _config->instanceId = engine::concat(int(ActivityId::PIGGY_BANK), "_beginner");
    _config->unlockStartTime = begin;
    _config->unlockEndTime = end;
    _config->duration = GlobalConfig::localPiggyBankTime;
}

void PiggyBankMan::loadServerConfig(const piggyBankServerConfig& config) {
    if (!load(config.eId, config.localId)) return;
    _config->id = config.localId;
    _config->instanceId = config.instanceId;
    _config->unlockStartTime = config.begin;
    _config->unlockEndTime = config.end;
    _config->duration = config.duration;
    PiggyBankStartTime = double(config.begin);
    saveWindow(config.begin, config.end);
}

void PiggyBankMan::CheckCD() {
    if (!IsPassLevel) return;
    PiggyBankClaimedTime = 0;
    PlayerPrefsEx::ReadText(kClaimedTime, [this](const std::string& text) {
        PiggyBankClaimedTime = double(believedTime(kClaimedTime, int64_t(GameUtil::doubleParse(text)), now()));
    });
    const EventConfigTemlate* event = _commonActivityConfig;
    const auto since = [](double time) { return double(now()) - time; };
    if (getProgressingTimeLeft() > 0) {
        isInClaimedCD = event && PiggyBankClaimedTime != 0 && since(PiggyBankClaimedTime) <= event->resetCdTime;
        return;
    }
    if (PiggyBankStartTime == 0) PiggyBankStartTime = double(savedStart());
    if (event) isInFinishCD = since(PiggyBankStartTime) <= event->nextCdTime - event->duration;
}

void PiggyBankMan::SetPiggyBankClaimedTime(double seconds) {
    PiggyBankClaimedTime = seconds;
    PlayerPrefsEx::SetString(kClaimedTime, engine::toText(int64_t(seconds)));
}

// A fresh bank

void PiggyBankMan::tryToUnlock(bool isForceClear) {
    if (!_config || (!isForceClear && storage().getPiggyBankData(getInstanceId())) || !canUnlock()) return;
    if (const piggyBankData* ended = storage().getPiggyBankData(getInstanceId())) {
        needDecreaseLevel = wasRefused(ended);
        if (ended->storedGems > 0) {
            storage().piggyBankDataPatch = ended->storedGems;  // its purchase may still be on the way
            storage().save("PiggyBankDataPatch");
        }
    }
    storedGems = lastStoredGems = buyTimes = 0;
    unlockTimstamp = now();
    isUnlockInThisSession = true;
    reachedMax = hasPopped = false;
    isInFinishCD = false;  // whoever has started this bank, the rest before it is over
    bankLevel = getBankLevel();
    flush();
}

bool PiggyBankMan::canUnlock() {
    if (_commonActivityConfig) engine::logInfo("canUnlock:", _commonActivityConfig->openLevel);
    IsPassLevel = isOpenLevelPassed();
    return isOpen() && haveTimesLeft() && IsPassLevel;
}

bool PiggyBankMan::haveTimesLeft() const {
    return _config && (_config->maxBuyCount == -1 || buyTimes < _config->maxBuyCount);
}

int PiggyBankMan::getBankLevel() const {
    if (_config && _config->pushStrategy == kByLargestPurchase) return getBankLevelByMaxPurchase();
    return std::max(getBankLevelByIAPLevel() - (needDecreaseLevel ? 1 : 0), 0);
}

int PiggyBankMan::getBankLevelByMaxPurchase() const {
    if (!_config) return -1;
    const auto store = StoreManager::getInstance();
    std::vector<float> prices;
    for (const std::string& id : _config->shopItemId)
        if (const auto product = store->GetProductById(id)) prices.push_back(product->price);
    std::ranges::stable_sort(prices);
    const auto first = std::ranges::lower_bound(prices, store->storeSavedData.maxSinglePurchase);
    return std::min(int(first - prices.begin()), int(prices.size()) - 1);
}

int PiggyBankMan::getBankLevelByIAPLevel() const {
    const int spending = getPlayerIAPLevel();
    for (int level = 0; _config && level < std::ssize(_config->iapLevel); ++level)
        if (Util::toId(_config->iapLevel[level]) >= spending) return level;
    return 0;
}

int PiggyBankMan::getPlayerIAPLevel() {
    const int cents = int(std::floor(StoreManager::getInstance()->storeSavedData.accumulatedPaymentUS * 100));
    if (cents == 0) return 0;
    const auto& ladder = AutoConfigMan::getInstance()->getIAPLevelMap();
    for (int level = 1; level < std::ssize(ladder); ++level)
        if (ladder[level - 1]->total_payment < cents && cents <= ladder[level]->total_payment) return level;
    return int(ladder.size()) - 1;
}

// Filling

void PiggyBankMan::onLevelStart(const std::shared_ptr<GameFSM>&) {
    lastStoredGems = storedGems;
    gemsGotThisLevel = 0;
}

void PiggyBankMan::onLevelSuccess(const LevelResult*, const LevelConfig& level) {
    if (checkOpenBeginner(&level)) loadBeginnerConfig();
    if (!isProgressing() || !_commonActivityConfig || _config->bonusDiamond.empty()) return;
    if (_config->pinkLevelValid == 0 && LevelHelper::isLevelReopen(level.levelId)) return;
    const auto activity = ActivityMan::getInstance()->getActivityByLevelId(level.levelId);
    if (activity && !goesWith(activity->getActivityId())) return;
    const int gems = tryGetGems(Util::toId(getArrayValueByBankLevel(_config->bonusDiamond)));
    if (gems > 0) addGems(gems);
}

int PiggyBankMan::tryGetGems(int winGems) const {
    if (winGems > 0 && _config) return _config->gemsForWin(winGems, storedGems, base(), ceiling());
    engine::logError("piggy-bank: invalid win gems.");
    return -1;
}

void PiggyBankMan::addGems(int delta) {
    if (!isProgressing()) return engine::logError("piggy-bank: failed to add gems due to not unlock");
    if (delta <= 0) return engine::logError("piggy-bank: invalid delta added.");
    lastStoredGems = storedGems;
    storedGems = std::min(storedGems + delta, ceiling());
    reachedMax |= isStoredGemsFull();
    gemsGotThisLevel = delta;
    flush();
    updateBuyState();
}

/// The arrival chain tells of changes only from a certain level on; an earlier one is remembered until then.
void PiggyBankMan::updateBuyState() {
    if (!_config) return;
    const bool mayTell = LevelHelper::isLevelPass(engine::toText(GlobalConfig::piggyBankLevel));
    if (mayTell && PlayerPrefsEx::GetInt(kHeldBackNews) == 1) {
        PlayerPrefsEx::SetInt(kHeldBackNews, 0);
        buyStateChanged = reachBase();
        return;
    }
    const auto hasPassed = [this](int mark) { return lastStoredGems < mark && mark <= storedGems; };
    buyStateChanged = hasPassed(base()) || hasPassed(ceiling());
    if (buyStateChanged) PlayerPrefsEx::SetInt(kHeldBackNews, mayTell ? 0 : 1);
}

int PiggyBankMan::base() const { return _config ? Util::toId(getArrayValueByBankLevel(_config->Base)) : 0; }
int PiggyBankMan::ceiling() const { return _config ? Util::toId(getArrayValueByBankLevel(_config->limit)) : 0; }

std::string PiggyBankMan::getArrayValueByBankLevel(const List& list) const {
    if (list.empty()) return "";
    if (bankLevel >= 0 && bankLevel < std::ssize(list)) return list[bankLevel];
    engine::logError("error index", bankLevel);
    return list.front();
}

// Buying

std::string PiggyBankMan::getCrushStateString() const {
    if (isStoredGemsFull()) return "full";
    return canCrushPiggyBank() ? "canbuy" : "cantbuy";
}

std::shared_ptr<const ShopProduct> PiggyBankMan::findProduct() const {
    if (!_config || _config->shopItemId.empty()) return nullptr;
    return StoreManager::getInstance()->GetProductById(getArrayValueByBankLevel(_config->shopItemId));
}

std::string PiggyBankMan::getPrice() const {
    const auto product = findProduct();
    return product ? product->GetCurrentPrice() : "";
}

std::string PiggyBankMan::getPiggyBankShopProductId() const {
    const auto product = findProduct();
    return product ? product->pid : "";
}

float PiggyBankMan::getOriPriceArrayValueByBankLevel(const List& shopItemIds) const {
    const auto* row =
        shopItemIds.empty() ? nullptr : ShopConfigTemplateByte::Tem({getArrayValueByBankLevel(shopItemIds)});
    return row ? row->price : 0;
}

void PiggyBankMan::crushPiggyBank(Callback callback) {
    if (!canCrushPiggyBank() || _config->shopItemId.empty()) return;
    BMUtils::getInstance()->bmPurchaseEntry = BMPurchaseEntry::packageWinowPop;
    // The bank may end while the player pays, and the next one begin.
    PlayerPrefsEx::SetInt(kAskedFor, int(unlockTimstamp));
    const auto paid = [gems = getStoredGems(), dollars = getOriPriceArrayValueByBankLevel(_config->shopItemId),
                       callback = std::move(callback)] {
        StoreManager::getInstance()->storeSavedData.countPayment(dollars);
        StoreManager::getInstance()->SaveData();
        if (callback) callback();
        getInstance()->cliaimed(true);
        getInstance()->claimGems();
        BrightmoorHelper::Track("savingPot", {kBought, gems});
    };
    const auto failed = [](auto) {
        StoreManager::getInstance()->ShowPurchaseFailed([] {
            engine::logInfo("retry");
            getInstance()->crushPiggyBank();
        });
    };
    StoreManager::getInstance()->BuyProductById(getArrayValueByBankLevel(_config->shopItemId), paid, failed);
}

bool PiggyBankMan::isEarlierBankPaid() const {
    if (storage().piggyBankDataPatch <= 0) return false;
    if (!_config) return getLastPhaseStoredGems() <= 0;
    const int asked = PlayerPrefsEx::GetInt(kAskedFor);
    return asked != 0 ? asked != unlockTimstamp : !reachBase();  // what cannot be bought yet was not paid for
}

void PiggyBankMan::cliaimed(bool pop) {
    const int held = _config ? storedGems : getLastPhaseStoredGems();
    const int gems = isEarlierBankPaid() ? storage().piggyBankDataPatch : held;
    const std::string pid = getPiggyBankShopProductId();
    const std::vector rewards{Reward(reward_id::kGems, gems)};
    RewardsMan::getInstance()->AddRewardsData(rewards, ItemChangeReason::BUY_PIGGY_BANK, ResourcesFromType::none, pid);
    NetworkManager::getInstance()->UploadUserDataInSilently();
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), CoinType::Diamond,
                                           ResourcesFromType::get_purchase, gems, pid);
    dispatch<PIGGY_BANK_CLAIMING>();
    if (!pop) return;
    if (const auto popup = PopupWindow::PopupWindowFactory::Create<PiggyBankRewardController>()) {
        popup->createAndPopup(rewards, {});
        popup->Show();
    }
}

void PiggyBankMan::claimGems() {
    if (isEarlierBankPaid())
        storage().resetPiggyBankDataPatch();
    else
        storedGems = lastStoredGems = 0;
    ++buyTimes;
    flush();
    if (getLastPhaseStoredGems() > 0) {
        const std::string lastId = storage().piggyBankData.keys().back();
        piggyBankData emptied = *storage().getPiggyBankData(lastId);
        emptied.storedGems = 0;
        storage().updatePiggyBankData(lastId, emptied);
    }
    PlayerPrefsEx::SetInt(kAskedFor, 0);
    dispatch<PIGGYBANK_CLAIMED>();
}

void PiggyBankMan::setHasPopped() {
    hasPopped = true;
    flush();
}

// Names

std::string PiggyBankMan::getActivityName() const {
    return _commonActivityConfig ? _commonActivityConfig->activityName : "piggybank";
}

std::string PiggyBankMan::getEntranceResType() const {
    return getResType() == PIGGY_BANK_RES ? "map_ui_icon_piggy_bank.ccbi" : "map_ui_icon_black_friday.ccbi";
}

std::string PiggyBankMan::getResTypeByShopItemId(const std::string& itemId) {
    for (const auto* row : AutoConfigMan::getInstance()->getPiggyBankConfigs())
        if (row->shopItemId.find(itemId) != std::string::npos) return row->uiRes;
    return PIGGY_BANK_RES;
}

// The save

void PiggyBankMan::flush() {
    if (!_config) return;
    storage().updatePiggyBankData(getInstanceId(),
                                  {storedGems, buyTimes, hasPopped, reachedMax, bankLevel, unlockTimstamp});
}

const piggyBankData* PiggyBankMan::getLastBankData(const std::string& instanceId) {
    const piggyBankData* last = nullptr;
    for (const auto& [id, record] : storage().getAllPigBankData())
        if (id != instanceId) last = &record;
    return last;
}

void PiggyBankMan::clearExpiredStorageData(const std::string& instanceId) {
    storage().clearOtherPiggyBankData(instanceId);
}

int PiggyBankMan::getLastPhaseStoredGems() const {
    const piggyBankData* last = _config ? nullptr : getLastBankData("");
    return last ? last->storedGems : 0;
}

void PiggyBankMan::clearData_debug() {
    buyTimes = storedGems = lastStoredGems = 0;
    unlockTimstamp = 0;
    flush();
}

}
