#include "game/services/analytics/dunlin_track_helper.h"

namespace zr {

int DunlinTrackHelper::GetTovKitchenId(const std::string& mapId) {
    static const std::unordered_map<std::string, int> kitchenDic{{"5", 1}, {"1", 2}, {"4", 3}, {"2", 4},
                                                                 {"3", 5}, {"6", 6}, {"7", 7}};
    const auto listed = kitchenDic.find(mapId);
    return listed == kitchenDic.end() ? engine::tryParseInt(mapId).value_or(0) : listed->second;
}

DunlinTrackHelper::Dic DunlinTrackHelper::GetBaseInfo(const LevelConfig*) { return {}; }
DunlinTrackHelper::Dic DunlinTrackHelper::GetLevelResult(const LevelConfig*, const std::string&, const LevelResult*) {
    return {};
}
void DunlinTrackHelper::LevelReSultUserSet(const LevelConfig*, const std::string&) {}

void DunlinTrackHelper::SendReourceGetEvent(const LevelConfig*, const std::string&, const std::string&, int,
                                            const std::string&, const std::string&, const std::string&) {}
void DunlinTrackHelper::SendReourceGetEvent(const LevelConfig*, CoinType, ResourcesFromType, int, const std::string&,
                                            const std::string&, const std::string&) {}
void DunlinTrackHelper::SendReourceGetEvent(const LevelConfig*, BoostType, ResourcesFromType, int, const std::string&,
                                            const std::string&, const std::string&) {}
void DunlinTrackHelper::SendReourceGetEvent(const LevelConfig*, const std::string&, const std::vector<RewardData>&,
                                            const std::string&, const std::string&, const std::string&) {}
void DunlinTrackHelper::SendResourceUseEvent(const LevelConfig*, const std::string&, const std::string&, int, int) {}
void DunlinTrackHelper::SendResourceUseEvent(const LevelConfig*, CoinType, ResourcesFromType, int, int) {}
void DunlinTrackHelper::SendResourceUseEvent(const LevelConfig*, BoostType, ResourcesFromType, int) {}
void DunlinTrackHelper::SendResourceUseEvent(const LevelConfig*, const std::vector<RewardData>&, ResourcesFromType) {}

void DunlinTrackHelper::SendVideoADEvent(AdFromType, AdBmState, const std::string&) {}
void DunlinTrackHelper::SendVideoADEvent(ERewardVideoType, AdBmState, const std::string&) {}
void DunlinTrackHelper::SendVideoInterstitialEvent(const std::string&) {}
void DunlinTrackHelper::SendShopClickEvent(const std::string&) {}
void DunlinTrackHelper::SendBuyButtonClickEvent(const std::string&) {}
void DunlinTrackHelper::SendPurchaseEvent(const PelgarVerifyResult&) {}
void DunlinTrackHelper::SendFoodRushEvent(int, int, int64_t) {}
void DunlinTrackHelper::SendMarathon(const LevelConfig*, const std::string&) {}
void DunlinTrackHelper::SendAIHelpShow(EAiHelpEntrance) {}

void DunlinTrackHelper::login() {}
void DunlinTrackHelper::SendFirstLoginData() {}
void DunlinTrackHelper::SendLastLoginData() {}
void DunlinTrackHelper::SendFristInstallChannel(const std::string&) {}
void DunlinTrackHelper::_SendDeviceUID() {}
void DunlinTrackHelper::SendLoginChannel(ZRAuthLoginPlatform) {}
void DunlinTrackHelper::SendUserLogin(const std::string&, ZRAuthLoginPlatform) {}

void DunlinTrackHelper::TrackEvents(const std::string&, const Dic&) {}
void DunlinTrackHelper::TrackUserSetOnce(const Dic&) {}
void DunlinTrackHelper::TrackUserSet(const Dic&) {}
void DunlinTrackHelper::TrackUserAdd(const Dic&) {}
void DunlinTrackHelper::TrackUserAdd(const std::string&) {}

}
