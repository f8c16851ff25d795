#pragma once
#include "game/prelude.h"

namespace zr {

/// The activities that a level counts for, on its begin popup.
class ActivityTagStartController : public engine::Component {
public:
    void init(const std::string& levelId);
};

/// What a level brought for them, on its result popup.
class ActivityTagFinishController : public engine::Component {
public:
    void init(const std::string& levelId, bool isSuccess, bool delayShow);
};

}
