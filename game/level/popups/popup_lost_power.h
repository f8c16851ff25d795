#pragma once
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace zr {

/// Asks whether the running level is to be given up, and leaves for the main page when it is. It answers once.
class QuitConfirmation : public PopupWindow::PopupWidnowWithBgParticle {
public:
    // Set before `Show`
    std::shared_ptr<LevelConfig> levelConfig;
    Callback Action;      ///< the player stays
    Callback ExitAction;  ///< the player leaves: the first step of that

    void EscapeEvent() override { decline(); }

    ObjectRef CloseBut, YesButton;  ///< stay; leave
    Ref<engine::Text> TitleLevel;
    FIELDS_OF(PopupWidnowWithBgParticle, CloseBut, YesButton, TitleLevel)

protected:
    void onFirstFrame() override;
    virtual void onQuitConfirmed() {}

private:
    bool decide();  // false: it is not open, or the answer was given
    void decline();
    void confirm();
    bool decided_ = false;
};

class PopupLostPower : public QuitConfirmation {
public:
    Ref<engine::Text> Text1, Text2;
    FIELDS_OF(QuitConfirmation, Text1, Text2)

protected:
    void onFirstFrame() override;
    void onQuitConfirmed() override;
};

/// In a level of an item-collection activity: also shows the items that would be lost.
class PopupLostPowerActivity : public QuitConfirmation {
public:
    Ref<engine::Text> tips, tipscheck, lbCollectCount;
    ObjectRef valentineIcon;
    FIELDS_OF(QuitConfirmation, tips, tipscheck, lbCollectCount, valentineIcon)

protected:
    void onFirstFrame() override;

private:
    void showCollectedItems();
};

}
