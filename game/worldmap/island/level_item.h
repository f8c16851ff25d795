#pragma once
#include "game/prelude.h"
#include "game/state/events/event_dispatcher.h"
#include "game/worldmap/island/dynamic_asset.h"

namespace zr {

class LevelConfig;
class LevelView;
class RoundItem;

/// The slot of one level on the island. Near the view it borrows a face from the pool and makes it show the level's
/// state; the slot of the next round's first level shows the current round's box instead.
class LevelItem : public engine::Component, public IDynamicAsset {
public:
    // Given by its round
    Ref<RoundItem> round;
    Ref<engine::Template> prefab;    ///< null until the round is reached: the slot then stays empty
    bool playloadunlockPar = false;  ///< the next refresh plays the unlock particles
    const std::shared_ptr<LevelConfig>& Level() const { return _level; }
    void Level(std::shared_ptr<LevelConfig> level);  ///< refreshes the face

    ObjectRef go;              ///< the face; null while the slot is far from the view
    Ref<LevelView> levelView;  ///< its component
    bool playedUnlockAni = false, openBox = false;

    void ItemClick();
    void TryUnlock(float delay);  ///< lights the slot up when the level before it was just won for the first time
    void LoadDynamicAsset() override;
    void UnLoadDynamicAsset() override;

protected:
    void onEnable() override;
    void onDisable() override;
    void onFrame() override;

private:
    Subscriptions listeners();
    void OnLevelChange();
    bool showLevel();
    void showLevelToPlay();
    void showFragmentCount();
    bool isBoxSlot() const;
    bool followsFirstWin() const;
    void EntranceClicked();
    void FragTipClicked();
    void OnFragmentRefreshed();
    void OnNewWindowPop();
    void OnActivityRefresh() { OnLevelChange(); }

    std::shared_ptr<LevelConfig> _level;
    bool isTapBound_ = false;
};

}
