#pragma once
#include "engine/motion/animator.h"
#include "game/ui/hud/entrance_icon.h"

namespace zr {

/// The piggy bank's icon in the HUD, with its gems and its time. It ends itself with the bank and with a purchase.
class PiggyBankEntranceController : public EntranceIcon {
public:
    void updateTime();
    void updateGems();               ///< as they were before the last win
    void updateGemsByIconRefresh();  ///< as they are
    void updateGemsAnimated();       ///< the gems of the last win fly in
    void updateStateAnim();
    void refresh() override;
    bool isOpen() const;

    Ref<engine::Text> _label_stored_gems, _label_full;
    ObjectRef ndNotFull, ndFull, root;
    Ref<engine::Animator> ani;  ///< runs while the bank can be bought
    FIELDS_OF(EntranceIcon, _label_stored_gems, _label_full, ndNotFull, ndFull, root, ani)

protected:
    void onFirstFrame() override;
    void onClick() override;
    void onDestroy() override;

private:
    void showGems(int gems);
    void onClaimed();
};

}
