#pragma once
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

struct DailybonusConfigTemplate;

/// One day on the calendar of the login bonus.
class DailyBonusItemController : public engine::Component {
public:
    enum class State { Claimed, Claimable, Ahead };

    void show(int day, State state, const DailybonusConfigTemplate& row);
    Callback onClaim;  ///< a tap while it is claimable

    Ref<engine::Text> lblDay, lblRewardValue;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> spImage;
    ObjectRef spClaiming, spClaimed;
    FIELDS_OF(engine::Component, lblDay, lblRewardValue, spImage, spClaiming, spClaimed)

protected:
    void onAwake() override;

private:
    void showReward(const DailybonusConfigTemplate& row);
    void beckon();
    void rest();
    ObjectRef playEffect(const std::string& path, int order);
    int popupOrder() const;

    ObjectRef particleObj, particleObj2;  // of the claimable day, of the last day
    engine::Tween pulse_;
};

}
