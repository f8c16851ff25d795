#pragma once
#include "game/shell/p_base.h"

namespace zr {

/// Pages that only show their title until they are built.
class MainScene : public PBase {
public:
    PageNumber GetPageNum() const override { return PageNumber::P000; }
    void SuperAwake() override;
    void OnFinishLoading() override;
};

}
