/*
 * Turns game events into keys of the Adjust table and sends the token found there through
 * TSNative. The event methods decide whether a key is due and build it, SendAdjustByKey looks up
 * its row, and SendAdjust sends. For rows marked bOnly it first consults a list of sent tokens in
 * the preferences. The gem total and the next login milestone are kept there as well.
 */
#include "game/services/analytics/ad_just_helper.h"

#include "game/config/tables/general.h"
#include "game/services/native/ts_native.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

namespace {

constexpr int kSendToken = 4001;

/// Sends the key that the name at `index` forms with its prefix and suffix; nothing for an index outside the list.
void sendNamed(std::string_view prefix, std::span<const char* const> names, int index, std::string_view suffix) {
    if (index >= 0 && size_t(index) < names.size())
        AdJustHelper::SendAdjustByKey(engine::concat(prefix, names[size_t(index)], suffix));
}

bool isOneOf(int number, std::initializer_list<int> numbers) { return std::ranges::count(numbers, number) > 0; }

}

void AdJustHelper::SendAdjust(const std::string& para, bool onlyonce) {
    if (onlyonce) {
        const std::string sent = PlayerPrefsEx::GetString(SaveKey);
        // The list grows as "#a", then "#a#b". Comparing whole pieces keeps a token "a" from
        // matching inside "ab".
        if (!sent.empty() && std::ranges::count(engine::split(sent, "#"), para) > 0) return;
        PlayerPrefsEx::SetString(SaveKey, sent + "#" + para);
    }
    TSNative::Instance()->CallAction_Void(kSendToken, para);
    engine::logInfo("Adjust: ", para);
}

void AdJustHelper::SendAdjustByKey(const std::string& key) {
    if (key.empty()) return;
    const auto* row = AdjustConfigTemplateByte::Tem({key});
    if (!row) return engine::logError("Adjust: not found key [", key, "]");
    // The list of sent tokens holds the token and not the key, so two bOnly rows with one token
    // count as one.
    SendAdjust(row->token, row->bOnly);
}

// Adverts

void AdJustHelper::VideoAdImp(EVideoAdImp kind) {
    // The order must follow the enumerators of EVideoAdImp, whose number is the index: 3 gives
    // "2_gem2_video_ad_imp". The list for clicks is ordered differently.
    static constexpr const char* names[] = {"life",      "double", "coin",     "gem2", "gift",
                                            "dailytask", "login",  "customer", "time", "wheel"};
    sendNamed("2_", names, int(kind), "_video_ad_imp");
}

void AdJustHelper::VideoAdClick(EVideoAdClick kind) {
    static constexpr const char* names[] = {"life",  "double",   "coin", "gem2",  "gem1",  "gift", "dailytask",
                                            "login", "customer", "time", "coin2", "coin3", "wheel"};
    sendNamed("2_", names, int(kind), "_video_ad_click");
}

void AdJustHelper::SendAdltv() { SendAdjustByKey("adltv"); }

void AdJustHelper::RewardVideoAdClick(int count) {
    if (isOneOf(count, {1, 3, 7})) SendAdjustByKey(engine::concat("1_reward_video_ad_click_", count));
}

// Paying and spending

void AdJustHelper::Stay30sStoreActImp() { SendAdjustByKey("1_stay30s_store_act_imp"); }

void AdJustHelper::PayPayActPay(int count) {
    if (count == 1) SendAdjustByKey("1_pay_pay_act_pay");
    if (isOneOf(count, {2, 3, 5, 7, 10, 20})) SendAdjustByKey(engine::concat("1_pay", count, "_pay_act_pay"));
}

void AdJustHelper::PaySuccessCount() { SendAdjustByKey("2_paysuccess_pay_act_pay"); }

void AdJustHelper::UseAct(EUseAct kind) {
    static constexpr const char* names[] = {"boost_use",     "gem_use",          "gem50_use",
                                            "gem100_use",    "gem200_use",       "gem500_use",
                                            "usegems_lives", "usegems_resource", "usegems_upgrade"};
    sendNamed("1_", names, int(kind), "_act");
}

void AdJustHelper::JudgeSendUseGems(int gemCount) {
    // The limits are exclusive: a total of 50 sends only Gem, 51 sends Gem and Gem50. Each call
    // goes through all limits passed so far, so it is bOnly in the table that holds back repeats.
    static constexpr std::pair<int, EUseAct> milestones[] = {{0, EUseAct::Gem},
                                                             {50, EUseAct::Gem50},
                                                             {100, EUseAct::Gem100},
                                                             {200, EUseAct::Gem200},
                                                             {500, EUseAct::Gem500}};
    // Added in 64 bits and capped at INT32_MAX, because an int sum could overflow.
    const int total = int(std::min<int64_t>(int64_t(PlayerPrefsEx::GetInt("TotalUseGems")) + gemCount, INT32_MAX));
    PlayerPrefsEx::SetInt("TotalUseGems", total);
    for (const auto& [above, kind] : milestones)
        if (total > above) UseAct(kind);
}

// Progress

void AdJustHelper::JudgeSendLoginDays(int totalDays) {
    static constexpr int milestones[] = {2, 3, 7, 14, 30, 9999};  // the last one only ends the row
    // Holds the next milestone still to be reported, and each call reports at most one. With 3 due
    // and 5 days reached, it stores 7 and sends "1_3d_login_ret". Once 9999 is due, the search
    // ends at `last` and nothing more is sent.
    const int due = PlayerPrefsEx::GetInt("BMLoginDays", milestones[0]);
    const int* last = std::end(milestones) - 1;
    const int* found = std::find(std::begin(milestones), last, due);
    if (totalDays < due || found == last) return;
    PlayerPrefsEx::SetInt("BMLoginDays", found[1]);
    SendAdjustByKey(engine::concat("1_", due, "d_login_ret"));
}

void AdJustHelper::ShopPassLv(int kitchen_id) {
    if (isOneOf(kitchen_id, {1, 2, 3, 4})) SendAdjustByKey(engine::concat("1_Shop", kitchen_id, "_pass_lv"));
}

void AdJustHelper::StarPassLv(int levelId, int star) {
    // Levels 8, 13 and 15 report each star count, as in "1_1_8_star2_pass_lv"; 9 and 14 report
    // three stars only. Levels 11 and 7 have keys of another form, so they are written out below.
    const bool countsEveryStar = isOneOf(levelId, {8, 13, 15}) && isOneOf(star, {1, 2, 3});
    if (countsEveryStar || (isOneOf(levelId, {9, 14}) && star == 3))
        SendAdjustByKey(engine::concat("1_1_", levelId, "_star", star, "_pass_lv"));
    else if (levelId == 11 && star == 3)
        SendAdjustByKey("1_11_star3_pass_lv");
    else if (levelId == 7 && star == 1 && PlayerPrefsEx::GetInt("GameTotalFailCount") == 0)
        SendAdjustByKey("1_1_7_star1_straightpass_lv");
}

}
