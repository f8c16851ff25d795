#pragma once
#include "engine/core/static.h"

namespace zr {

/// The marks that saved games carry of the version that made them.
enum class CreateVersion {
    DEFAULT = 0,
    PIC_FRAME = 1,
    PIGGY_BANK = 2,
    BUY_BOOST_GUIDE = 3,
    PLTV_TAG = 4,
    NEW_ABTEST = 5,
    VERSION_CURRENT = 5,
};

/// Limits and switches of the running game that several subsystems read. The flags are read as `*Config::name`.
struct Config {
    static constexpr int maxMapIndex = 8;  ///< maps from this id on end the chain of maps
    static constexpr bool enableEnterIsland2 = true;
    static constexpr int createVersion = int(CreateVersion::PIGGY_BANK);

    static inline engine::Static<bool> enableInterstitial{[] { return true; }};  ///< off while something is for sale
    static inline engine::Static<bool> _GDPRPoping;                              ///< the consent question is open
    static inline engine::Static<bool> s_isOpenCheatSystem;                      ///< developer tools
    static inline engine::Static<bool> s_isAgreeGDPR;     ///< the player agreed to the use of data
    static inline engine::Static<bool> s_isGDPRComplete;  ///< or refused
    static inline engine::Static<bool> s_isDataInited;    ///< the saved game and the configuration are there

    static bool isOpenCheatSystem() { return *s_isOpenCheatSystem; }
    static bool isDebug() { return *s_isOpenCheatSystem; }
    static bool isRelease() { return !*s_isOpenCheatSystem; }
    static bool IsAgreeGDPR() { return *s_isAgreeGDPR; }
};

}
