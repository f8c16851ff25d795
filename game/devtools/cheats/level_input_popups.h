#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class ToggleImage;

constexpr int kMapsOfFirstIsland[] = {5, 1, 4, 2};

/// A popup in which a tester picks from the levels of the first island.
class LevelInputPopup : public PopupWindow::PopupWindowBase {
public:
    ObjectRef startBtn, closeBtn;
    Ref<engine::Dropdown> _startDropdownLevel;
    FIELDS_OF(PopupWindowBase, startBtn, closeBtn, _startDropdownLevel)

    engine::OrderedMap<std::string, std::string> levelInfo;  ///< the label "12-3" to its level id
    std::string _StartLevel;

protected:
    void onAwake() override;
    virtual void onStart() = 0;
    void fill(engine::Dropdown& dropdown) const;
};

/// Enters any level at once, for no energy.
class PopupGotoLevelInput : public LevelInputPopup {
protected:
    void onStart() override;
};

/// Hands a range of levels to the robots. No screen leads here: `--cheats --popup PopupAutoLevelInput` opens it.
class PopupAutoLevelInput : public LevelInputPopup {
public:
    Ref<ToggleImage> oneByOne;  ///< off: the first star of each slot only
    Ref<engine::Dropdown> _endDropdownLevel;
    FIELDS_OF(LevelInputPopup, oneByOne, _endDropdownLevel)

    std::string _EndLevel;

protected:
    void onAwake() override;
    void onStart() override;
};

}
