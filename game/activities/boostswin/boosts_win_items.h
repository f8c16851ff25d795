#pragma once
#include "game/prelude.h"

namespace zr {

/// The picture of one boost.
class BoostsWinBoostItemController : public engine::Component {
public:
    void setBoost(const std::string& boostType);  ///< a reward id; any other text hides it

    /// Fills the pictures below `parent` that are named `prefix` and a number from `first` on, and hides the spare ones.
    static void fill(const ObjectRef& parent, const std::string& prefix, int first,
                     const std::vector<std::string>& boosts);
};

/// Three rows, one for each stage, with its boosts and seconds. All but the row of the stage in force are faint.
class BoostsWinStageRows : public engine::Component {
public:
    void showStage(int stage);

protected:
    void fillRows(int firstIconNumber);
};

class BoostsWinTagItemController : public BoostsWinStageRows {
public:
    int showingStage = 0;

    void initUI() { fillRows(1); }
    void showStage(int stage, bool needAnim, bool bDisappear);
};

class BoostsWinExitConfirmItemController : public BoostsWinStageRows {
public:
    void initUI() { fillRows(0); }
};

std::string boostSecondsText(int seconds);  ///< "30s"

}
