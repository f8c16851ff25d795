/*
 * Fills the HUD's left and right columns with icons for what runs at the moment, and drives the
 * cycle of the beginners' piggy bank. creatEntranceIcons is the way in: extras, offers and
 * activities are made in turn, then the left column is measured for scrolling. A creator fills an
 * iconInfo with defaults, lets readPlace overrule them from the table, and has showIcon put the
 * template into a column. The names in _blockMap keep repeated calls from making an icon twice, so
 * a name must be erased, or its block bypassed, before that icon can come back. The piggy bank
 * methods change the bank first and then call creatEntranceIcons to show the result.
 */
#include "game/activities/activity_man.h"
#include "game/config/auto_config_man.h"
#include "game/config/tables/activities.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/shop_product.h"
#include "game/monetisation/offers/new_offer_entrance_controller.h"
#include "game/monetisation/offers/new_special_offer_man.h"
#include "game/retention/piggybank/piggy_bank_entrance_controller.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/services/account/network_manager.h"
#include "game/services/server_config_manager.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/offer_records.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/input/drag_scroll_rect.h"

namespace zr {

namespace {

/// The table says where an icon stands; one without a row keeps what it has.
void readPlace(iconInfo& info, size_t shortestPlaces) {
    const auto* row = AutoConfigMan::getInstance()->getEntranceIconConfig(info.cfgType, info.cfgValue);
    if (!row) return;
    // A pos other than 0 or 1 clears both sides, even a side the caller had set as default;
    // addEntranceIcon then makes nothing and blocks the name.
    info.inLeft = row->pos == 0;
    info.inRight = row->pos == 1;
    info.index = row->weight;
    const std::string& places = row->islandPlace;  // "[main,festival]"
    // "[main,festival]" has 15 characters, so substr(1, 13) drops the brackets and leaves two
    // names. A minimum of at least 2 keeps size() - 2 from wrapping around; with 3, an empty "[]"
    // leaves the caller's default in place.
    if (places.size() >= shortestPlaces) info.islandPlace = engine::split(places.substr(1, places.size() - 2), ",");
}

// An empty path means that the activity gets no icon here. A type added to this switch also needs
// a field in iconOfActivity, or its icon can be neither replaced nor removed later.
std::string templateOf(const IActivity& activity) {
    switch (activity.getActivityId()) {
        case ActivityId::COMMON_COLLECTION:
            return activity.getActivityLocalId() == 7 ? "CommonCollection/Prefabs/rush02"
                                                      : "CommonCollection/Prefabs/rush04";
        case ActivityId::MARATHON: return "Marathon/Prefabs/hd/Marathon02";
        case ActivityId::BOOSTS_WIN:
            return "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/hdIcon/BoostsWinIcon.prefab";
        default: return "";
    }
}

int64_t now() { return GameUtil::GetTimeStampL(); }

/// A bank that has not begun in this run takes the start that was saved.
int64_t secondsSinceStart(PiggyBankMan& bank) {
    // The saved start is written back into the bank, so later calls count from the same moment. If
    // the saved start is 0 as well, the result is the whole current timestamp.
    if (bank.PiggyBankStartTime == 0) bank.PiggyBankStartTime = double(PiggyBankMan::savedStart());
    return now() - int64_t(bank.PiggyBankStartTime);
}

// Clears the reference along with the object, because the creators read an empty reference as
// "there is no icon". An empty one may be passed in.
template <class Icon>
void removeIcon(Ref<Icon>& icon) {
    if (icon) engine::destroy(icon->object());
    icon = nullptr;
}
}

void CommonUI::creatEntranceIcons() {
    engine::logInfo("creatEntranceIcons");
    // A nested call is dropped, not queued; the outer pass goes on with the lists it is working
    // through.
    if (isCreating) return;  // an icon that is made or ends here may announce itself
    isCreating = true;
    // A shared_ptr made with a deleter runs it even for a null pointer, so the flag falls on every
    // way out of this method. It needs a name: a temporary would reset the flag at once.
    const std::shared_ptr<void> whenDone(nullptr, [this](void*) { isCreating = false; });
    createExtraIcons();
    createOfferIcons(IslandMan::getInstance()->getCurrentIslandID());
    createActivityIcons();
    // Comes last, since it counts the icons that the steps above have left in the column.
    scrollWhenLong();
}

void CommonUI::createExtraIcons() {
    const bool hasBank = PiggyBankMan::getInstance()->isProgressing();
    if (!hasBank) removeIcon(piggyControl);
    // Without an icon the name is freed, so that the next bank can have one. This must come before
    // create, which refuses blocked names.
    if (!piggyControl) std::erase(_blockMap, "piggyBank");

    // No side is set as default, so an entrance without a table row gets no icon. The name is
    // blocked before the icon is made, which means one attempt for each name, whether or not it
    // yields an icon.
    const auto create = [this](bool isDue, const std::string& name, const std::string& type, const std::string& path) {
        if (!isDue || isBlocked(name)) return Ref<EntranceIcon>();
        iconInfo info{.name = name, .cfgType = type};
        readPlace(info, 2);
        _blockMap.push_back(name);
        return showIcon(path, info);
    };
    if (!piggyControl)
        piggyControl = engine::as<PiggyBankEntranceController>(
            create(hasBank, "piggyBank", "piggybank", "Prefabs/CommonUI/piggyBankIcon"));
    if (piggyControl) piggyControl->updateTime();
    // The reference is not kept; the blocked name alone prevents a second icon.
    create(AdUtil::getInstance()->CanShowAd() && ServerConfigManager::getInstance()->IsOpenInterstitial(), "buyads",
           "buyads", "NoAdsAndOthers/Prefabs/NoAdsIcon");
    // On later passes the name is blocked and create returns null, so the notice kept from the
    // first pass is not overwritten.
    if (const auto notice = create(!ActivityMan::getInstance()->hasFinishBeginnerActivities(), "beginnerActivity",
                                   "beginnernotice", "CommonCollection/Prefabs/rush03_yg")) {
        activityNoticeControl = notice;
        notice->object()->setActive(false);  // it shows itself when an activity is about to open
    }
}

void CommonUI::createOfferIcons(int island) {
    // Offer icons are rebuilt on each pass, unlike the others, so an offer that has ended loses
    // its icon here. Their names are therefore not blocked when an icon is made.
    for (auto& icon : newOfferControls) removeIcon(icon);
    const auto event = ActivityMan::getInstance()->getActivityByIsland(engine::toText(island));
    size_t next = 0;
    for (const auto& [slot, expert] : NewSpecialOfferMan::getInstance()->experts) {
        if (slot != NewSpecialOfferType::Beginner && slot != NewSpecialOfferType::Unpaid)
            continue;  // only these have icons
        const bool isBeginner = slot == NewSpecialOfferType::Beginner;
        const std::string name = isBeginner ? "offer_Beginner" : "offer_Unpaid";
        // The opening offer is asked for only when the slot is open and not blocked; otherwise the
        // null runs through to the test of config below.
        const BeginnerSaveConfig* offer =
            !isBlocked(name) && expert->isOpen(false) ? expert->getOpeningOffer() : nullptr;
        const SpecialOfferConfig* config = offer ? expert->getOfferConfig(offer->offer) : nullptr;
        // Leaves the name unblocked, so the offer is tried again on the next pass, for example
        // once the server opens gift bags.
        if (!config || (config->serverControlVisible && !ServerConfigManager::getInstance()->IsOpenGiftBag())) continue;
        iconInfo info{.inLeft = true,
                      .name = name,
                      .cfgType = "specialoffer",
                      .islandPlace = {"main"},
                      .cfgValue = int(config->offerType)};
        readPlace(info, 2);
        if (!checkIslandPlace(info.islandPlace, island, event && event->isHoliday() == 1,
                              event ? event->getActivityIslandName() : "")) {
            // An offer that does not belong on this island is blocked and not tried again by this
            // HUD.
            _blockMap.push_back(name);
            continue;
        }
        const auto icon = engine::as<NewOfferEntranceController>(
            showIcon(isBeginner ? "Prefabs/CommonUI/BeginnerPack" : "Prefabs/CommonUI/LimitedPack", info));
        if (!icon) continue;
        // next moves on only for an icon that was really made, so the array fills from the front
        // without gaps.
        newOfferControls[next++] = icon;
        icon->show(expert, *offer, slot);
    }
}

void CommonUI::createActivityIcons() {
    for (const auto& [id, activity] : ActivityMan::getInstance()->activitiesMap) {
        const std::string name = engine::concat("activity", id, activity->getActivityLocalId());
        Ref<EntranceIcon>* kept = iconOfActivity(id);
        // An icon that is kept but hidden while its activity is open is rebuilt in spite of the
        // block.
        const bool runsAgain = kept && *kept && !(*kept)->object()->activeSelf() && activity->isOpen();
        if (isBlocked(name) && !runsAgain) continue;
        engine::logInfo("_______activityName:", activity->getActivityName());
        // A closed activity goes on only if it wants an icon and does not restrict it to its open
        // time. The name is not blocked here, so the activity is looked at again on the next pass.
        if (!activity->isOpen() && (!activity->shouldShowEntranceIcon() || activity->isEntranceVisibleOnlyWhenOpen())) {
            engine::logInfo("_______activityIsClose:", activity->getActivityName());
            if (kept) removeIcon(*kept);
            continue;
        }
        engine::logInfo("_______activityIsOpen:", activity->getActivityName());
        iconInfo info{.inRight = true,
                      .name = name,
                      .activityId = engine::toText(id),
                      .cfgType = "activity",
                      .islandPlace = {"main"},
                      .cfgValue = id};
        readPlace(info, 3);
        _blockMap.push_back(name);
        // The field belongs to the kind of activity, while the name also contains the local id. A
        // new run with another local id passes the block, and the icon of the previous run has to
        // go before the field is overwritten.
        if (kept) removeIcon(*kept);
        const std::string path = templateOf(*activity);
        const auto icon = path.empty() ? nullptr : showIcon(path, info);
        activity->SetIconShow();
        if (kept) *kept = icon;
    }
}

// Returns the address of the field, so that the caller can test, clear and refill it. Null means
// that no field keeps an icon for this activity.
Ref<EntranceIcon>* CommonUI::iconOfActivity(int activityId) {
    switch (activityId) {
        case ActivityId::COMMON_COLLECTION: return &activityControl;
        case ActivityId::MARATHON: return &marathonEntranceController;
        case ActivityId::BOOSTS_WIN: return &boostsWinEntranceController;
        default: return nullptr;
    }
}

ObjectRef CommonUI::addEntranceIcon(const std::string& iconNodePath, iconInfo& info) {
    engine::logInfo("______CalculateActivities4", info.activityId);
    if (!info.inLeft && !info.inRight) {
        _blockMap.push_back(info.name);
        return nullptr;
    }
    // The left column wins if both sides are set.
    const ObjectRef icon = GameUtil::InstantiateDump(iconNodePath, info.inLeft ? nodeLeft : nodeRight);
    if (icon && info.inLeft) icon->add<DragScrollRect>()->setScrollRect(scrollLeft);
    if (info.nickName.empty()) info.nickName = iconNodePath;
    return icon;
}
// Null can also mean that the object was made but its template has no EntranceIcon; the object
// then stays in the column.
Ref<EntranceIcon> CommonUI::showIcon(const std::string& path, iconInfo& info) {
    const ObjectRef icon = addEntranceIcon(path, info);
    return icon ? icon->get<EntranceIcon>() : nullptr;
}

void CommonUI::scrollWhenLong() {
    const bool isSignedIn = !facebookBtn->activeSelf();
    // Icons removed earlier in the same pass may still hang in the column until they are really
    // gone, so they are not counted.
    const auto icons = std::ranges::count_if(nodeLeft->children(), [](auto& icon) { return !icon->isDestroying(); });
    // A visible Facebook button lowers the limit by one: four icons scroll while it shows, but not
    // once the player is signed in.
    const bool isLong = icons > (isSignedIn ? 4 : 3);
    scrollLeft->vertical = isLong;
    scrollbar->alpha = isLong ? 1 : 0;
    if (const auto shield = scrollLeft->object()->child(0)->get<engine::Image>()) shield->setEnabled(isLong);
}

bool CommonUI::checkIslandPlace(const std::vector<std::string>& places, int islandId, bool isHoliday,
                                const std::string& activityIslandName) {
    const auto lists = [&](std::string_view name) { return std::ranges::count(places, name) > 0; };
    // Below 100 only "main" counts, and from 100 on "main" no longer helps. With {"main",
    // "festival"}, island 5 passes, while island 100 passes only during a holiday or if its
    // activity island bears one of these names.
    if (islandId < 100) return lists("main");
    if (isHoliday && lists("festival")) return true;
    return !activityIslandName.empty() && lists(activityIslandName);
}

// The piggy bank of beginners

void CommonUI::InitPig() {
    const auto bank = PiggyBankMan::getInstance();
    if (!bank->isProgressing() && !bank->isInFinishCD) TestCreatePiggyBank();
}

void CommonUI::TestCreatePiggyBank(bool isForce) {
    engine::logInfo("TestCreatePiggyBank");
    const auto bank = PiggyBankMan::getInstance();
    if (bank->isProgressing()) return;
    const EventConfigTemlate* row = bank->_commonActivityConfig;
    const int64_t passed = secondsSinceStart(*bank);
    // Unforced, a new bank needs a config and must have outlasted the old one plus its pause. With
    // a duration of 86400 and a pause of 3600, it starts after more than 90000 seconds; exactly
    // 90000 is too early.
    if (!isForce && (!row || passed <= row->duration + row->nextCdTime)) return;

    engine::logInfo("CreatePiggyBank");
    // Only a forced call can get here without a row. If the lookup finds none either, the bank
    // lasts a day.
    if (!row)
        row = ActivityMan::getInstance()->findCommonConfig("", ActivityId::PIGGY_BANK_2,
                                                           GlobalConfig::beginnerPiggyBankId);
    const int duration = row ? row->duration : 24 * 60 * 60;
    bank->loadServerConfig({.localId = GlobalConfig::beginnerPiggyBankId,
                            .instanceId = engine::concat(int(ActivityId::PIGGY_BANK), "_beginner"),
                            .begin = now(),
                            .end = now() + duration,
                            .duration = duration});
    bank->tryToUnlock(true);
    creatEntranceIcons();
}

void CommonUI::UpdatePig() {
    const auto bank = PiggyBankMan::getInstance();
    if (!bank->IsPassLevel) return;
    // updateTime may end the bank, so isProgressing has to be asked after it.
    const EventConfigTemlate* row = bank->_commonActivityConfig;
    if (piggyControl) piggyControl->updateTime();  // at zero it ends the bank
    if (bank->isProgressing()) {
        if (bank->PiggyBankClaimedTime != 0 && row && bank->isInClaimedCD &&
            now() - int64_t(bank->PiggyBankClaimedTime) > row->resetCdTime) {
            // Clearing the flag makes this branch run once for each claim pause.
            bank->isInClaimedCD = false;
            creatEntranceIcons();
        }
        return;
    }
    removeIcon(piggyControl);
    const int64_t passed = secondsSinceStart(*bank);
    if (!row) return;
    const int total = row->duration + row->nextCdTime;
    if (passed > total) {
        // The pause is over. TestCreatePiggyBank repeats the same comparison against the same
        // start, so it goes on to make the new bank.
        bank->isInFinishCD = false;
        TestCreatePiggyBank();
    }
    engine::logInfo("pigOffsetTime", passed, "totalTime", total);
}

}
