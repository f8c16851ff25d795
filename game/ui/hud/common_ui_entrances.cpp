#include "game/config/auto_config_man.h"
#include "game/services/account/network_manager.h"
#include "game/services/server_config_manager.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/input/drag_scroll_rect.h"

namespace zr {

namespace {
constexpr int kCollection = 10, kMarathon = 17, kPiggyBank = 12, kPiggyBankRow = 22, kBoostsWin = 45;

/// The table says where an icon stands; one without a row keeps what it has.
void readPlace(iconInfo& info, size_t shortestPlaces) {
    const auto* row = AutoConfigMan::getInstance()->getEntranceIconConfig(info.cfgType, info.cfgValue);
    if (!row) return;
    info.inLeft = row->pos == 0;
    info.inRight = row->pos == 1;
    info.index = row->weight;
    const std::string& places = row->islandPlace;  // "[main,festival]"
    if (places.size() >= shortestPlaces) info.islandPlace = engine::split(places.substr(1, places.size() - 2), ",");
}

std::string templateOf(const HudFeatures::Activity& activity) {
    switch (activity.id) {
        case kCollection:
            return activity.localId == 7 ? "CommonCollection/Prefabs/rush02" : "CommonCollection/Prefabs/rush04";
        case kMarathon: return "Marathon/Prefabs/hd/Marathon02";
        case kBoostsWin: return "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/hdIcon/BoostsWinIcon.prefab";
        default: return "";
    }
}

int64_t now() { return GameUtil::GetTimeStampL(); }
}

void CommonUI::creatEntranceIcons(const engine::Any&) {
    engine::logInfo("creatEntranceIcons");
    if (isCreating) return;  // an icon that is made or ends here may announce itself
    isCreating = true;
    const std::shared_ptr<void> whenDone(nullptr, [this](void*) { isCreating = false; });
    createExtraIcons();
    createOfferIcons(IslandMan::getInstance()->getCurrentIslandID());
    createActivityIcons();
    scrollWhenLong();
}

void CommonUI::createExtraIcons() {
    HudFeatures& features = HudFeatures::current();
    const bool hasBank = features.piggyBank().isProgressing;
    if (!hasBank) removeIcon(piggyControl);
    if (!piggyControl) std::erase(_blockMap, "piggyBank");

    const auto create = [this](bool isDue, const std::string& name, const std::string& type, const std::string& path) {
        if (!isDue || isBlocked(name)) return Ref<EntranceIcon>();
        iconInfo info{.name = name, .cfgType = type};
        readPlace(info, 2);
        _blockMap.push_back(name);
        return showIcon(path, info);
    };
    if (!piggyControl) piggyControl = create(hasBank, "piggyBank", "piggybank", "Prefabs/CommonUI/piggyBankIcon");
    if (piggyControl) piggyControl->refresh();
    create(features.canShowAds() && ServerConfigManager::getInstance()->IsOpenInterstitial(), "buyads", "buyads",
           "NoAdsAndOthers/Prefabs/NoAdsIcon");
    if (const auto notice = create(!features.hasFinishedBeginnerActivities(), "beginnerActivity", "beginnernotice",
                                   "CommonCollection/Prefabs/rush03_yg")) {
        activityNoticeControl = notice;
        notice->object()->setActive(false);  // it shows itself when an activity is about to open
    }
}

void CommonUI::createOfferIcons(int island) {
    for (auto& icon : newOfferControls) removeIcon(icon);
    HudFeatures& features = HudFeatures::current();
    const HudFeatures::IslandEvent event = features.eventOf(island);
    size_t next = 0;
    for (const HudFeatures::Offer& offer : features.offers()) {
        const std::string name = "offer_" + offer.slot;
        if (isBlocked(name) || next == newOfferControls.size()) continue;
        if (offer.serverControlVisible && !ServerConfigManager::getInstance()->IsOpenGiftBag()) continue;
        iconInfo info{.inLeft = true,
                      .name = name,
                      .cfgType = "specialoffer",
                      .islandPlace = {"main"},
                      .cfgValue = offer.offerType};
        readPlace(info, 2);
        if (!checkIslandPlace(info.islandPlace, island, event)) {
            _blockMap.push_back(name);
            continue;
        }
        if (offer.icon.empty()) continue;
        const auto icon = showIcon("Prefabs/CommonUI/" + offer.icon, info);
        if (!icon) continue;
        newOfferControls[next++] = icon;
        if (offer.show) offer.show(icon);
    }
}

void CommonUI::createActivityIcons() {
    for (const HudFeatures::Activity& activity : HudFeatures::current().activities()) {
        const std::string name = engine::concat("activity", activity.id, activity.localId);
        if (isBlocked(name)) continue;
        engine::logInfo("_______activityName:", activity.name);
        Ref<EntranceIcon>* kept = iconOfActivity(activity.id);
        if (!activity.isOpen && (!activity.shouldShowEntranceIcon || activity.isEntranceVisibleOnlyWhenOpen)) {
            engine::logInfo("_______activityIsClose:", activity.name);
            if (kept) removeIcon(*kept);
            continue;
        }
        engine::logInfo("_______activityIsOpen:", activity.name);
        iconInfo info{.inRight = true,
                      .name = name,
                      .activityId = engine::toText(activity.id),
                      .cfgType = "activity",
                      .islandPlace = {"main"},
                      .cfgValue = activity.id};
        readPlace(info, 3);
        _blockMap.push_back(name);
        if (kept) removeIcon(*kept);
        const std::string path = templateOf(activity);
        const auto icon = path.empty() ? nullptr : showIcon(path, info);
        if (activity.SetIconShow) activity.SetIconShow();
        if (kept) *kept = icon;
    }
}

Ref<EntranceIcon>* CommonUI::iconOfActivity(int activityId) {
    switch (activityId) {
        case kCollection: return &activityControl;
        case kMarathon: return &marathonEntranceController;
        case kBoostsWin: return &boostsWinEntranceController;
        default: return nullptr;
    }
}

ObjectRef CommonUI::addEntranceIcon(const std::string& iconNodePath, iconInfo& info) {
    engine::logInfo("______CalculateActivities4", info.activityId);
    if (!info.inLeft && !info.inRight) {
        _blockMap.push_back(info.name);
        return nullptr;
    }
    const ObjectRef icon = GameUtil::InstantiateDump(iconNodePath, info.inLeft ? nodeLeft : nodeRight);
    if (icon && info.inLeft) icon->add<DragScrollRect>()->setScrollRect(scrollLeft);
    if (info.nickName.empty()) info.nickName = iconNodePath;
    return icon;
}
Ref<EntranceIcon> CommonUI::showIcon(const std::string& path, iconInfo& info) {
    const ObjectRef icon = addEntranceIcon(path, info);
    return icon ? icon->get<EntranceIcon>() : nullptr;
}
void CommonUI::removeIcon(Ref<EntranceIcon>& icon) {
    if (icon) engine::destroy(icon->object());
    icon = nullptr;
}

void CommonUI::scrollWhenLong() {
    const bool isSignedIn = !facebookBtn->activeSelf();
    const auto icons = std::ranges::count_if(nodeLeft->children(), [](auto& icon) { return !icon->isDestroying(); });
    const bool isLong = icons > (isSignedIn ? 4 : 3);
    scrollLeft->vertical = isLong;
    scrollbar->alpha = isLong ? 1 : 0;
    if (const auto shield = scrollLeft->object()->child(0)->get<engine::Image>()) shield->setEnabled(isLong);
}

bool CommonUI::checkIslandPlace(const std::vector<std::string>& places, int islandId,
                                const HudFeatures::IslandEvent& event) {
    const auto lists = [&](std::string_view name) { return std::ranges::count(places, name) > 0; };
    if (islandId < 100) return lists("main");
    if (event.isHoliday && lists("festival")) return true;
    return !event.activityIslandName.empty() && lists(event.activityIslandName);
}

// The piggy bank of beginners

void CommonUI::InitPig() {
    const HudFeatures::PiggyBank& bank = HudFeatures::current().piggyBank();
    if (!bank.isProgressing && !bank.isInFinishCD) TestCreatePiggyBank();
}

void CommonUI::TestCreatePiggyBank(bool isForce) {
    engine::logInfo("TestCreatePiggyBank");
    HudFeatures::PiggyBank& bank = HudFeatures::current().piggyBank();
    if (bank.isProgressing) return;
    if (bank.startTime == 0) bank.startTime = storage().piggyBegginerTimeBegin;
    const int64_t begin = now();
    if (!isForce && (!bank.config || begin - bank.startTime <= bank.config->duration + bank.config->nextCdTime)) return;

    engine::logInfo("CreatePiggyBank");
    int64_t duration = 24 * 60 * 60;
    if (bank.config)
        duration = bank.config->duration;
    else if (const auto row = HudFeatures::current().eventDuration(kPiggyBankRow, GlobalConfig::beginnerPiggyBankId))
        duration = *row;
    HudFeatures::current().startPiggyBank(engine::concat(kPiggyBank, "_beginner"), GlobalConfig::beginnerPiggyBankId,
                                          begin, begin + duration);
    creatEntranceIcons();
}

void CommonUI::UpdatePig() {
    HudFeatures::PiggyBank& bank = HudFeatures::current().piggyBank();
    if (!bank.isPassLevel) return;
    if (bank.isProgressing) {
        if (piggyControl) piggyControl->refresh();
        if (bank.claimedTime != 0 && bank.config && bank.isInClaimedCD &&
            now() - bank.claimedTime > bank.config->resetCdTime) {
            bank.isInClaimedCD = false;
            creatEntranceIcons();
        }
        return;
    }
    removeIcon(piggyControl);
    if (bank.startTime == 0) bank.startTime = storage().piggyBegginerTimeBegin;
    if (!bank.config) return;
    const int64_t passed = now() - bank.startTime, total = bank.config->duration + bank.config->nextCdTime;
    if (passed > total) {
        bank.isInFinishCD = false;
        TestCreatePiggyBank();
    }
    engine::logInfo("pigOffsetTime", passed, "totalTime", total);
}

}
