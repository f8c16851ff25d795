#include "game/services/support/ai_helper_mono.h"

#include "engine/data/json.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/service_setting_asset.h"
#include "game/services/support/support_client.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"

namespace zr {

namespace {

constexpr const char* kEntranceId = "E001";

struct EntranceNames {
    const char *tag, *ori;
};
EntranceNames namesOf(EAiHelpEntrance entrance) {
    switch (entrance) {
        case EAiHelpEntrance::blockAccount: return {"ban", "ban"};
        case EAiHelpEntrance::rateUs: return {"ori_rating", "rating"};
        default: return {"ori_setting", "settings"};
    }
}

std::string customData(EAiHelpEntrance entrance) {
    const auto world = GameWorld::getInstance();
    const auto level = world->newestLevel ? world->newestLevel : world->LastEnterLevel();
    return engine::writeJson(engine::Any::Map{{"recharge", StoreManager::getInstance()->storeSavedData.purchaseCount},
                                              {"island", IslandMan::getInstance()->getCurrentIslandID()},
                                              {"kitchen", level ? DunlinTrackHelper::GetTovKitchenId(level->mapId) : 0},
                                              {"level", level ? level->displayId : 0},
                                              {"gem", GameDataManager::GetCoinNumber(CoinType::Diamond)},
                                              {"coin", GameDataManager::GetCoinNumber(CoinType::CoinType1)},
                                              {"ori", namesOf(entrance).ori}});
}

}

void AiHelperMono::fields(engine::Fields& f) {
    engine::Component::fields(f);
    f.message("OnSupportInitialized", &AiHelperMono::OnSupportInitialized);
}

void AiHelperMono::Initialize() {
    if (const auto settings = ServiceSettingAsset::Instance())
        SupportClient::init(settings->supportAppKey, settings->supportAppDomain, settings->supportAppId,
                            defaultLanguage, name());
}

void AiHelperMono::OnSupportInitialized(const std::string&) { engine::logError("the support client is ready"); }

void AiHelperMono::Show(EAiHelpEntrance entrance) {
    currentEntrance = entrance;
    engine::logError(kEntranceId);
    const bool hasPaid = StoreManager::getInstance()->storeSavedData.accumulatedPaymentUS > 0;
    const std::string tags = engine::concat(hasPaid ? "pay" : "free", ",", namesOf(entrance).tag);
    engine::logError("UserTag: ", tags);
    const std::string data = customData(entrance);
    engine::logError("customData: ", data);
    const auto login = ZRAuthSystem::getInstance();
    UpdateUserInfo(login->UserId, login->LoginName, tags, data);
    SupportClient::show(kEntranceId);
    DunlinTrackHelper::SendAIHelpShow(entrance);
}

void AiHelperMono::UpdateUserInfo(const std::string& userId, const std::string& userName, const std::string& userTags,
                                  const std::string& customDataJson) {
    SupportClient::updateUserInfo(userId, userName, userTags, customDataJson);
}

void AiHelperMono::ResetUserInfo() { SupportClient::resetUserInfo(); }
void AiHelperMono::UpdateLanguage(const std::string& lan) { SupportClient::updateLanguage(lan); }

}
