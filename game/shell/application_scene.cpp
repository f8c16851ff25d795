#include "game/shell/application_scene.h"

#include "engine/data/json.h"
#include "game/config/config.h"
#include "game/config/tables/general.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/native/ts_native.h"
#include "game/services/support/ai_helper_mono.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

void ApplicationScene::fields(engine::Fields& f) {
    engine::Component::fields(f);
    f.message("ApplicationDidEnterBackground", &ApplicationScene::ApplicationDidEnterBackground);
}

void ApplicationScene::onAwake() {
    mEnterBackgroundTime = engine::clock().local();
    engine::keep(object());
    const auto native = TSNative::Instance();
    native->CallAction_Void_Callback(4002, 0, "", {this, &ApplicationScene::onAttribution});
    startRoutine(WaitGDPR());
    IapManager::Init();
    *IapManager::redelivery = {this, &ApplicationScene::onRedelivery};
    AiHelperMono::getInstance()->Startup();
    const auto* channel = CommonTemplateByte::Tem({native->GetChannelName()});
    if (!channel) {
        engine::logError("Null channelInfo");
        channel = CommonTemplateByte::Tem({"OPPO"});
    }
    native->Start();
    if (channel) native->UpdateMoreGameData(channel->THIS_APP_ID);
    native->InitPromote();
    native->SetTamsorNativeAndroidVersion(2);
    native->CallAction_Void(14, "");
    native->SyncHuaWeiStorePlist();
}

void ApplicationScene::onFocus(bool gained) {
    *hasFocus = gained;
    TSNative::Instance()->ClearAllLocalNotifications();
}

/// A purchase that was paid in an earlier run and never delivered. One that the game does not know stays open.
void ApplicationScene::onRedelivery(const std::string& sku) {
    const IapManager::SkuInfo* info = sku.empty() ? nullptr : IapManager::GetSkuInfo(sku);
    if (!info) return;
    engine::logError("重新获取掉单信息成功！", sku);
    const StoreManager::Grant grant = StoreManager::getInstance()->HandleShuInfo(*info);
    if (!grant.recognised) return;
    IapManager::finishGranted(sku);
    dispatch<PackageRefresh>();  // nobody may buy a pack again that has just come
    if (const auto map = MainScene::current()) map->showLateGoods();
    if (!grant.rewards.empty())
        BMUtils::getInstance()->BMGemPurchaseIsFirst = BMUtils::getInstance()->BMGemRecommend = -1;
}

// Consent and analytics

engine::Routine ApplicationScene::WaitGDPR() {
    co_await InitBm([] { return *Config::s_isGDPRComplete; });
    GDPRConsentStatus status;
    while (true) {
        status = TSNative::Instance()->GetGDPRAdsConsent();
        engine::logError("------------------------>", engine::enumNames<GDPRConsentStatus>().nameOf(int(status)));
        if (status != GDPRConsentStatus::SDK_NOT_INITIALIZED) break;
        *Config::_GDPRPoping = true;
        co_await engine::seconds(0.5);
    }
    *Config::s_isGDPRComplete = true;
    *Config::_GDPRPoping = false;
    *Config::s_isAgreeGDPR = status == GDPRConsentStatus::HAS_USER_CONSENT;
    if (*Config::s_isAgreeGDPR) DunlinTrackHelper::_SendDeviceUID();
}

engine::Routine ApplicationScene::InitBm(std::function<bool()> isReady) {
    while (!*Config::s_isDataInited) co_await engine::seconds(0.1);
    const auto analytics = BrightmoorHelper::Instance();
    analytics->Initialize(&ApplicationScene::levelNumber, std::move(isReady));
    analytics->TriggerAppStartEvent();
}

int ApplicationScene::levelNumber(const std::string&) {
    const auto world = GameWorld::getInstance();
    const auto islands = IslandMan::getInstance();
    if (!world || !islands) return 0;  // a full reload is on its way
    if (GameDataManager::GetRunPageName() == GameUtil::GetPageName(PageNumber::P001)) {
        const auto level = world->LastEnterLevel();
        return level ? Util::toId(level->levelId) * 10000 + level->displayId
                     : GlobalConfig::firstUnlockLevelId * 10000 + 1;
    }
    const int id = Util::toId(UserDataManager::getInstance()->MaxUnlockLevelId());
    const auto level = islands->getLevelConfig(id);
    return level ? id * 10000 + level->displayId : 0;
}

void ApplicationScene::onAttribution(int, const std::string& answer) {
    if (answer.empty()) return;
    engine::logError("Adjust Track Info : ", answer);
    try {
        const auto info = engine::fromRecordJson<AdjustTrackInfo>(answer);
        if (info.network.empty()) return;
        DunlinTrackHelper::SendFristInstallChannel(info.network);
        BrightmoorHelper::Instance()->TrackDomesticActiveUser(info.network);
    } catch (const std::exception&) { engine::logInfo("Parse Adjutst Track Info Fail."); }
}

}
