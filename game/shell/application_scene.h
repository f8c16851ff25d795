#pragma once
#include "game/prelude.h"

namespace zr {

/// The host's answer on how this install came about.
struct AdjustTrackInfo {
    std::string network;
    FIELDS(network)
};

/// The one object that lives for the whole run. The launch creates it; it starts what the run needs besides pages:
/// attribution, the question of consent, analytics, billing, support, the native bridge and cross-promotion.
class ApplicationScene : public engine::Component {
public:
    /// For what is created while the player is away, and so has missed `onFocus`.
    static inline engine::Static<bool> hasFocus{[] { return true; }};

    void ApplicationDidEnterBackground() { engine::logInfo("ApplicationDidEnterBackground"); }
    void fields(engine::Fields& f) override;
    engine::Date mEnterBackgroundTime;                             ///< the local time when the run began
    static engine::Routine InitBm(std::function<bool()> isReady);  ///< analytics; it sends nothing until `isReady`

protected:
    void onAwake() override;
    void onFocus(bool gained) override;

private:
    engine::Routine WaitGDPR();
    void onAttribution(int tag, const std::string& answer);
    void onRedelivery(const std::string& sku);
    static int levelNumber(const std::string& event);  ///< where the player is, for analytics
};

}
