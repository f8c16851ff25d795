#pragma once
#include "game/config/item_types.h"
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace zr {

class BoostConfig;
class CookingTaskController;
class LevelConfig;
class Map;
enum class ELevelFailedType;
enum class GuiderStep;
enum class ResourcesFromType;

/// Offers more time, more customers or a second chance before a level is lost, for an owned boost or for gems. The
/// first offer of each kind is a lesson, and free. It only takes the price: its caller grants the extension.
///
/// It answers exactly once. From the tap that accepts or refuses, the other buttons and the back key do nothing.
class PopupLevelTaskLost : public PopupWindow::PopupWidnowWithBgParticle {
public:
    /// Before `Show`. `levelFailType`: the rule that fired, for a second chance.
    void InitData(BoostType PassType, ELevelFailedType levelFailType, const std::shared_ptr<LevelConfig>& levelConfig,
                  const Ref<Map>& mapView);
    Callback CloseAction, DiamondAction;  ///< refused; accepted
    void onUIOpened();                    ///< begins the lesson when it is due

    void EscapeEvent() override;
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;
    void OnBeginShow() override;
    void OnShowComplete() override;
    void CleanOnDestroy() override;
    void OnReuse(const engine::TypeInfo& upperWindowType) override;

    Ref<engine::Text> TittleText, ExplainText, ExplainText1, DiamondNumText, num, NoDiamondNum;
    ObjectRef CloseBut, DiamondButton, Icon, Diamond, Prop, Free, NoDiamond, frame, Tittle, NPC;
    // The layout of a second chance
    ObjectRef PlayAgain, PlayAgainParent, ClosePos, IconPos, TittlePos, DiamondButtonPos;
    engine::Vec2 PlayAgainParentSize, frameSize;
    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;
    virtual void InitIcon();
    bool isUndecided() const;
    void answer(const Callback& action);  ///< and hide
    int ownedBoosts() const;
    void reportBoostUse() const;

    BoostType _PassType = BoostType::None;
    std::shared_ptr<LevelConfig> _levelConfig;

private:
    void Init();
    void showExtension(const std::string& titleKey, const std::string& textKey, int amount);
    void showSecondChance();
    void showPrice();

    void giveUp();
    void accept();
    void payWithBoost();
    void payWithGems();
    void onGemsPaid();
    int analyticsLevelId() const;

    Ref<CookingTaskController> findHud() const;
    void beginGuide();
    void guideToIcon();
    void guideToButton();
    void onGuideTouch(void (PopupLevelTaskLost::*next)(), bool anywhere);
    static void resetGuideTouches();
    void acceptForFree();
    void endGuide();

    ELevelFailedType _levelFailType{};
    Ref<Map> _mapView;
    std::shared_ptr<BoostConfig> boostConfig;
    int BoostDiamondNum = 0;
    ResourcesFromType _fromType{}, _fromTypeWithDiamond{};  // for tracking: of the gems, and of the boost
    GuiderStep boostGuideStep{};
    bool IsGuide = false;
    bool decided_ = false;
};

}
