#pragma once
#include "game/prelude.h"

namespace zr {

class CheckoutController;
class FoodDisplayNode;
class FoodMan;
class GameFSM;

/// The order bubble of one customer: the foods still wanted, the patience, the like and the combo bill. It decides
/// nothing; the customer's view drives it.
class OrderFrameController : public engine::Component {
public:
    // The order
    void initFSM(const Ref<GameFSM>& level) { fsm = level; }
    void initWithFoods(const std::string& mapId, const std::vector<int>& foodIdList, FoodMan& foodMan, bool createLike);
    void provideFood(int foodId);  ///< it has landed: its first open slot is ticked off
    void addComboEffect(int comboStage, int comboCoin);

    // Patience
    /// Shows the bubble. `factor` is the share that is left; below `angryFactor` the like wiggles as a warning.
    void refreshPatience(float factor, int stage, float angryFactor);
    void hideLikeSprite();
    void hideSpLike();
    void showNoDec(bool show);
    void setPatienceRainBow(bool isShow);
    void showNormalAni() { engine::logInfo("showNormalAni"); }
    void refreshWithAnim() { engine::logInfo("OrderFrameController:refreshWithAnim"); }
    void showFreshBignessAni() {}
    void hideFreshBignessAni() {}

    // Places in the world
    engine::Vec3 getFoodNodePosition(int foodId) const;  ///< the screen's top right corner for a food that is not there
    ObjectRef getFoodPosition(int foodId) const;
    engine::Vec3 getCoinNodePosition() const { return object()->position(); }
    engine::Vec3 getDishNodePosition() const { return object()->position(); }
    engine::Vec3 getPraiseNodePosition() const { return object()->position(); }
    ObjectRef getLikeSprite() const { return likeSprite; }

    // Template
    std::vector<Ref<engine::SpriteRenderer>> _progressList;  ///< a bar for each patience stage, the angry one first
    Ref<engine::SpriteRenderer> foodFrameSR, bg_warning, progressTrack;
    ObjectRef ui_foodFrame;
    ObjectRef topEdge;  ///< carries the four marks below, however high the bubble is
    ObjectRef likeSprite, spLike, ndNoDec, rainBow;
    std::vector<ObjectRef> _rightNodes;  ///< a check mark for each slot
    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;
    void onDestroy() override;

private:
    void fitFrame(int foodCount);
    void _refreshFoods(engine::Seconds slide = 0);
    void showStage(int stage);
    void showLike(float factor, int stage, float angryFactor);
    void drawCheckMark(size_t slot);
    void endGuideBill();
    void onComboPaused();
    void onComboResumed();

    Ref<GameFSM> fsm;
    std::vector<Ref<FoodDisplayNode>> _foodNodeList;  // by slot; null once served
    Ref<CheckoutController> _comboNode;               // the bill shown last
    std::string combo_anim_name = "show";
    int _curStage = -1;
    bool _createLike = false;
};

}
