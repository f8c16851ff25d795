#pragma once
#include "game/prelude.h"

namespace zr {

/// The market's button that pays coins for a video. It is there only while a video may be offered.
class MarketUIViewCoinAdItem : public engine::Component {
public:
    static constexpr const char* prePath = "UI/uioutput/common2/ui/common/Coins/MainCoinsIcon/";
    static constexpr const char* imgName = "RV01";

    ObjectRef icon;
    FIELDS_OF(Component, icon)

protected:
    void onAwake() override;

private:
    void offer();
    void showVideo();
};

}
