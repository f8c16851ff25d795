#pragma once
#include "game/prelude.h"

namespace zr {

/// The ring that closes around what a guide points at. Hidden until a guide switches it on; the pulses below it then
/// play again.
class NewGuideCircle : public engine::Component {
public:
    ObjectRef circle;  ///< shows the frames
    std::vector<std::string> playIndexList{"quan01", "quan01", "quan02", "quan02", "quan02", "quan03",
                                           "quan04", "quan04", "quan05", "quan05", "quan06"};
    FIELDS_OF(engine::Component, circle, playIndexList)

    void Show();  ///< from the first frame; the last one stays
    void Hide() { object()->setActive(false); }

protected:
    void onAwake() override { Hide(); }
    void onEnable() override;
    void onFrame() override;

private:
    size_t _playIndex = 0;
    bool _isPlay = false;
    float _time = 0;
};

/// Its image grows and fades once each time the object is switched on, and then switches the object off.
class GuideTippngScale : public engine::Component {
protected:
    void onEnable() override;
};

}
