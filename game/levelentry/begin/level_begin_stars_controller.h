#pragma once
#include "game/prelude.h"

namespace zr {

class LevelConfig;

/// The stars of a level slot, one for each sub-level, with the key or the gems that each still holds.
class LevelBeginStarsController : public engine::Component {
public:
    static constexpr const char *starPassed = "star_01", *starNotpassed = "star_02";

    void initWith(const LevelConfig& levelConfig);

    ObjectRef ndStarParent;
    ObjectRef spExtraJob;                             ///< in place of the stars of a reopened level
    std::vector<ObjectRef> spStarYellow, spStarGray;  ///< by sub-level
    std::vector<ObjectRef> spLeft, spRight;           ///< the key marker and the gem marker of each
    FIELDS_OF(engine::Component, ndStarParent, spExtraJob, spStarYellow, spStarGray, spLeft, spRight)
};

}
