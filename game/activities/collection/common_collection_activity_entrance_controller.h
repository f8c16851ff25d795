#pragma once
#include "game/ui/hud/entrance_icon.h"

namespace engine {
class Animator;
}

namespace zr {

/// The collection's icon on the main page: items, next goal and time. The items of a won level fly into it.
class CommonCollectionActivityEntranceController : public EntranceIcon {
public:
    Ref<engine::Text> labelTime, lbProgress;
    ObjectRef ndProgress, icon;
    Ref<engine::Image> ptProgress;
    Ref<engine::Animator> _animator;
    void fields(engine::Fields& f) override;

    void onDidLoadFromCCB();
    void updateTime();
    void updateVisible();
    void updateBySecond();
    void onClick() override;
    void showProgressAppearAnim();
    void showProgressIncAnim(Callback callback);
    void onProgressHided();
    const ObjectRef& getProgressNode() const { return ndProgress; }

protected:
    void onFirstFrame() override;
    void onDestroy() override;

private:
    void showProgress(int items);

    Callback hidedCallback;
    bool _isOpen = false;
};

}
