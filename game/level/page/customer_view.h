#pragma once
#include "game/level/customers/customer_display.h"

namespace engine {
class Skeleton;
class TrackEntry;
}

namespace zr {

class CustomerAvatar;
class OrderFrameController;
enum class ELevelPassType;

/// What the player sees of a customer: the figure, its order bubble, and the food that flies into it. The figure may
/// lack a skeleton and the template a bubble; what needs them is then skipped.
class CustomerView : public engine::Component, public CustomerDisplay {
public:
    Ref<OrderFrameController> _orderController;
    ObjectRef npcParent;   ///< its x scale turns the figure, which is drawn facing left
    ObjectRef effectNode;  ///< where the payment sparkles
    void fields(engine::Fields& f) override;

    ObjectRef npc;
    Ref<engine::Skeleton> npcSk;
    Ref<Customer> _customer;
    int customerId = 0;  ///< of its look
    engine::Handlers<const Ref<engine::TrackEntry>&> onSkeletonAniComplete;

    void init(Customer& customer) override;
    Ref<CustomerView> asView() override { return this; }
    void createSkeleton(const CustomerAvatar& avatar);
    void clearChildren();
    void pause() override;
    void resume() override;
    void update(float dt);
    bool isWalkIn() const;

    // The figure
    void setPosition(engine::Vec3 pos) override { object()->setPosition(pos); }
    engine::Vec3 getPosition() const { return object()->position(); }
    void setDirection(CustomerDirection direction) override;
    void setDirection(engine::Vec3 targetPos, engine::Vec3 curPos);
    void showWalk() override { play("aniWalk"); }
    void showWalk(bool isHappyWalk) override { play(isHappyWalk ? "aniHappyWalk" : "aniAngerWalk"); }
    void showIdle() override { play("aniIdle"); }
    void startStand() { showIdle(); }
    void startGreeting() override;
    void playAni(std::string_view specialAniName) { playOnce(specialAniName, "aniIdle"); }
    void showHappyIdle() override { playAni("aniHappyCircle"); }
    float showHappy() override;
    void showAngryEffect() override { playOnce("aniAnger", "aniAngerIdle"); }
    void removeAngryEffect() override { showIdle(); }
    void hideAngryEffect() {}
    void showDiamondEffect() {}
    void hideDiamondEffect() {}

    // The order bubble
    void showOrder(const std::vector<int>& foodIdList) override;
    void hideOrder(bool isFinished) override;
    void setPatience(float factor, int stage, float angryFactor) override;
    void showComboCoin(int comboStage, int comboCoin) override;
    void showNormalAni() override;
    void showFreshBignessAni();
    void hideFreshBignessAni() override;
    void setPatienceRainBow(bool isShow) override;
    void showCupcakeAppearAnim() override;
    void hideLikeSprite();
    void hideSpLike();

    // Effects
    void provideFood(int foodId, MapSupplyArea* area) override;
    void playEffectFinished() override;
    void PlayCutomerHeartParticle() override { playAtMark("customer_heart"); }
    void PlayCustomerBlingParticle() override { playAtMark("customer_bling"); }

    // Where the top bar's flights start, and what tutorials frame
    engine::Vec3 getProvidedEffectPosition(ELevelPassType type) const;
    ObjectRef getLikeSpriteRect() const;
    ObjectRef getFoodPosition(int foodId) const;
    ObjectRef getOrderFrameWorldBoundingBox() const { return getViewRect(); }
    ObjectRef getViewRect() const;

protected:
    void onAwake() override { hideOrder(false); }

private:
    void play(std::string_view animation, bool loop = true);
    void playOnce(std::string_view animation, std::string_view thenLooping);
    void greetWhenBored(const Ref<engine::TrackEntry>& ended);
    void playAtMark(const std::string& effect);

    float idleSeconds_ = 0;  // since the figure last did anything else
};

}
