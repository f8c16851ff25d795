#pragma once
#include "game/config/item_types.h"
#include "game/prelude.h"

namespace zr {

class GameFSM;

/// The icon of one working boost in the top bar, with a countdown when the boost is only lent for a while.
class BoostFlyingEffectController : public engine::Component {
public:
    enum class State { None, InUse, Limited };

    /// Null for a kind that has no icon.
    static Ref<BoostFlyingEffectController> create(BoostType boostType, bool isUnlimited, const Ref<GameFSM>& fsm,
                                                   const ObjectRef& parent);
    static std::vector<BoostType> kindsWithIcon();  ///< in the order of the bar

    void init(BoostType boostType, bool isUnlimited, const Ref<GameFSM>& fsm);
    void setState(State state);
    bool updateCheck();  ///< false when the boost has run out

    BoostType boostType = BoostType::None;
    bool isUnlimited = false;
    State boostState = State::None;

    ObjectRef spUnlimited, ndLimited;
    Ref<engine::SpriteRenderer> spProgress;
    FIELDS_OF(engine::Component, spUnlimited, ndLimited, spProgress)

protected:
    void onAwake() override;

private:
    void showCountdown();

    Ref<GameFSM> fsm;
};

}
