#pragma once
#include "game/prelude.h"

namespace zr {

class LevelConfig;
class MapDataConfig;
class MilestoneActivity;
class RollbackProgressController;

/// One level of the strip.
class RollbackProgressItemController : public engine::Component {
public:
    std::string state;  ///< "passed", "current" or "disabled"
    ObjectRef _state_passed, _state_disabled;
    Ref<engine::Text> _label_index;
    FIELDS_OF(engine::Component, _state_passed, _state_disabled, _label_index)

    void init(std::shared_ptr<MilestoneActivity> activity) { _activity = std::move(activity); }
    void setData(int index, std::shared_ptr<MilestoneActivity> activity, const Ref<RollbackProgressController>& parent);
    void setState(const std::string& newState);
    void setIndexLabel(const std::string& text) { _label_index->setText(text); }
    void blink() { _state_disabled->setActive(true); }

private:
    std::shared_ptr<MilestoneActivity> _activity;
    Ref<RollbackProgressController> _parentController;
    int _index = 0;
};

/// A group of five levels with a marker on the current one and the milestone's box at the end. Slots count from 1.
class RollbackProgressController : public engine::Component {
public:
    static constexpr int LOADING_CNT = 4, ICON_CNT = 5;
    static constexpr float TIME_JUMP = 0.67f;

    struct Progress {
        bool animated = false, is_win = false, is_finish = false;
        int from = 0, to = 0;
        int num_start = 0;  ///< the level number before the first slot's
        int boxAvatar = 0;
        bool hideBox = false;
        float delay = 0;  ///< seconds before the animation
        bool showDouble = false;
        std::shared_ptr<MapDataConfig> mapDataConfig;
        bool noProgress = false;
    };
    /// The group of this level, at rest with the level as `to` and the one before as `from`. Empty when no milestone
    /// activity holds the level.
    static std::optional<Progress> findProgress(const LevelConfig& level);

    std::shared_ptr<MapDataConfig> mapDataConfig;  ///< names the levels; without it the slots show their numbers
    ObjectRef _icon_current, _icon_back;           ///< the marker of a finished level, and of one that is left
    ObjectRef spFinalBox1, spFinalBox2, spActIcon, ndGamble;
    Ref<engine::Image> loadingObj;
    std::vector<Ref<RollbackProgressItemController>> level_progress_items;
    FIELDS_OF(engine::Component, _icon_current, _icon_back, spFinalBox1, spFinalBox2, spActIcon, ndGamble, loadingObj,
              level_progress_items)

    void setProgress(Progress progress);
    void blinkItem(int index);
    void showWonSlots(int from, int num_start) { showSlots(from, 0, num_start); }  ///< with no current one
    std::string displayName(int number) const;

private:
    void showSlots(int passed, int current, int num_start);
    void showMarker(int index, bool is_finish);
    void showBox(const Progress& progress);
    void animate(const Progress& progress);
    engine::Vec3 markerPosition(int index) const;
};

}
