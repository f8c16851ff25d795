#pragma once
#include "engine/data/fields.h"

namespace zr {

/// The currencies. Their names are parts of preference keys, their numbers of events.
enum class CoinType {
    Diamond = 0,    ///< gems
    CoinType1 = 1,  ///< the coins of an island; every island has its own
    Power = 4,      ///< energy
    Candy = 5
};
ENGINE_ENUM(CoinType, Diamond, CoinType1, Power, Candy)

/// The boosts. Their numbers are their reward ids, their names are keys in the saves.
enum class BoostType {
    None,
    SUPER_COOK,
    DOUBLE_PROFIT,
    INSTANT_COOK,
    ADD_CUSTOMER,
    ADD_TIME,
    CUPCAKE,
    PUDDING,
    SECOND_CHANCE,
    KEEP_PROGRESS,
    REFRESH_CHEF_CHALLENGE,
    ADD_ONE_CUSTOMER,
    ADD_10S_TIME,
    AUTO_SERVE,
    COMBO_DELAY,
    MAX_NUM
};
ENGINE_ENUM(BoostType, None, SUPER_COOK, DOUBLE_PROFIT, INSTANT_COOK, ADD_CUSTOMER, ADD_TIME, CUPCAKE, PUDDING,
            SECOND_CHANCE, KEEP_PROGRESS, REFRESH_CHEF_CHALLENGE, ADD_ONE_CUSTOMER, ADD_10S_TIME, AUTO_SERVE,
            COMBO_DELAY, MAX_NUM)

/// What a reward id stands for.
enum class RewardType {
    None,
    DIAMOND,
    COIN,
    UNLIMITED_ENERGY,
    WHEEL,
    BOOST,
    ENERGY,
    TROPHY,
    HEAD_ICON,
    PIC_FRAME,
    CUSTOMER,
    UNLIMITED_BOOST,
    CUSTOMER_VOUCHER,
    BATTLE_PASS,
    BATTLE_PASS_SCORE,
    ENDLESS_GAMBLE_JETTON
};
ENGINE_ENUM(RewardType, None, DIAMOND, COIN, UNLIMITED_ENERGY, WHEEL, BOOST, ENERGY, TROPHY, HEAD_ICON, PIC_FRAME,
            CUSTOMER, UNLIMITED_BOOST, CUSTOMER_VOUCHER, BATTLE_PASS, BATTLE_PASS_SCORE, ENDLESS_GAMBLE_JETTON)

/// The rewards that the game itself gives or looks for. Lists hold their ids as numbers, tables as texts.
namespace reward_id {
struct Id {
    int number;
    constexpr operator int() const { return number; }
    operator std::string() const { return std::to_string(number); }
    friend bool operator==(const std::string& text, Id id) { return text == std::string(id); }
};
constexpr Id kGems{101}, kCoins{201}, kUnlimitedEnergy{301}, kEnergy{302}, kNoAds{815};
constexpr bool isGems(int id) { return id >= kGems && id <= 103; }  ///< also a heap or a hoard of them
constexpr bool isCoins(int id) { return id >= kCoins && id <= 203; }
}

/// The text of a value, as it stands in preference keys and product ids: "SUPER_COOK".
template <class E>
std::string nameOf(E value) {
    return std::string(engine::enumNames<E>().nameOf(int(value)));
}

}
