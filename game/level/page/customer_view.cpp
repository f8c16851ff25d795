#include "game/level/page/customer_view.h"

#include "engine/draw/skeleton.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/food_display_node.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/page/order_frame_controller.h"
#include "game/level/states/game_fsm.h"
#include "game/sound/sound_manager.h"
#include "game/state/util.h"
#include "game/tutorials/fte_config.h"

namespace zr {

using engine::Vec3;

namespace {
constexpr const char* kGreeting = "aniGreeting01";
constexpr float kSecondsBetweenGreetings = 10;
}

void CustomerView::fields(engine::Fields& f) {
    engine::Component::fields(f);
    f("_orderController", _orderController);
    f("npcParent", npcParent, engine::Required)("effectNode", effectNode, engine::Required);
}

void CustomerView::init(Customer& customer) {
    _customer = &customer;
    const CustomerAvatar& avatar = customer.customerAvatar;
    object()->setName(avatar.id + "_" + avatar.name);
    customerId = Util::toId(avatar.id);
    createSkeleton(avatar);
}

void CustomerView::createSkeleton(const CustomerAvatar& avatar) {
    npc = GameUtil::InstantiateDump(avatar.prefab, npcParent);
    if (!npc) return;
    const auto& place = avatar.localPosition;
    npc->setLocalPosition({GameUtil::floatParse(place.at(0)), GameUtil::floatParse(place.at(1))});
    npc->setLocalScale(avatar.scale);
    npcSk = npc->get<engine::Skeleton>();
    if (npcSk)
        npcSk->complete.connect(this, [this](const Ref<engine::TrackEntry>& ended) { onSkeletonAniComplete(ended); });
}

void CustomerView::clearChildren() {
    engine::destroy(getViewRect());
    engine::destroy(npc);
}

void CustomerView::pause() {
    if (npcSk) npcSk->timeScale = 0;
}
void CustomerView::resume() {
    if (npcSk) npcSk->timeScale = 1;
}
void CustomerView::update(float dt) { _customer->update(dt); }
bool CustomerView::isWalkIn() const { return _customer->isWalkIn(); }

// The figure

void CustomerView::setDirection(CustomerDirection direction) {
    Vec3 scale = npcParent->localScale();
    scale.x = std::copysign(scale.x, direction == CustomerDirection::Right ? -1.f : 1.f);
    npcParent->setLocalScale(scale);
}
void CustomerView::setDirection(Vec3 targetPos, Vec3 curPos) {
    setDirection(targetPos.x > curPos.x ? CustomerDirection::Right : CustomerDirection::Left);
}

void CustomerView::play(std::string_view animation, bool loop) {
    if (!npcSk) return;
    npcSk->clear();
    npcSk->set(0, animation, loop);
}
void CustomerView::playOnce(std::string_view animation, std::string_view thenLooping) {
    play(animation, false);
    if (npcSk) npcSk->add(0, thenLooping, true);
}

float CustomerView::showHappy() {
    play("aniHappyCircle", false);
    return npcSk ? npcSk->duration("aniHappyCircle") : 1;
}

void CustomerView::startGreeting() {
    playAni(kGreeting);
    onSkeletonAniComplete.remove({this, &CustomerView::greetWhenBored});  // a revived customer starts to wait again
    onSkeletonAniComplete.add({this, &CustomerView::greetWhenBored});
}
void CustomerView::greetWhenBored(const Ref<engine::TrackEntry>& ended) {
    idleSeconds_ = ended->name == "aniIdle" ? idleSeconds_ + ended->length() : 0;
    if (idleSeconds_ >= kSecondsBetweenGreetings) playAni(kGreeting);
}

// The order bubble

void CustomerView::showOrder(const std::vector<int>& foodIdList) {
    if (!_orderController) return;
    const CustomerMan& man = _customer->getCustomerMan();
    const bool countsLikes = ELevelPassType(man.getFSM()->getLevelConfig()->levelPassType) == ELevelPassType::Happy;
    _orderController->initFSM(man.getFSM());
    _orderController->initWithFoods(man.getMapId(), foodIdList, man.getFoodMan(), countsLikes);
    _orderController->refreshPatience(1, 3, _customer->getAngryFactor());
    man.getMap()->inputFTEEvent(FTEEventType::CustomerShowOrder, -1);
}
void CustomerView::hideOrder(bool) {
    if (_orderController) _orderController->object()->setActive(false);
}
void CustomerView::setPatience(float factor, int stage, float angryFactor) {
    if (_orderController) _orderController->refreshPatience(factor, stage, angryFactor);
}
void CustomerView::showComboCoin(int comboStage, int comboCoin) {
    if (_orderController) _orderController->addComboEffect(comboStage, comboCoin);
}
void CustomerView::showNormalAni() {
    if (_orderController) _orderController->showNormalAni();
}
void CustomerView::showFreshBignessAni() {
    if (_orderController) _orderController->showFreshBignessAni();
}
void CustomerView::hideFreshBignessAni() {
    if (_orderController) _orderController->hideFreshBignessAni();
}
void CustomerView::setPatienceRainBow(bool isShow) {
    if (_orderController) _orderController->setPatienceRainBow(isShow);
}
void CustomerView::showCupcakeAppearAnim() {
    if (!_orderController) return;
    _orderController->showNoDec(true);
    _orderController->refreshWithAnim();
}
void CustomerView::hideLikeSprite() {
    if (_orderController) _orderController->hideLikeSprite();
}
void CustomerView::hideSpLike() {
    if (_orderController) _orderController->hideSpLike();
}

// Effects

void CustomerView::provideFood(int foodId, MapSupplyArea* area) {
    const CustomerMan& man = _customer->getCustomerMan();
    const auto food = FoodDisplayNode::create(man.getMap()->EffectLayer, foodId);
    food->init(man.getMapId(), foodId, man.getFoodMan(), /*isListenTouch=*/false, /*isOrder=*/true);
    const ObjectRef flying = food->object();
    GameUtil::SetSpriteRenderSortLayer(flying, "FlyFood", 1);
    const auto tool = area ? ZRAreaView::of(*area) : nullptr;
    const Vec3 sizeOnTray = flying->localScale() * (tool ? tool->placeOfFood().scale : 1);
    food->setInOrder();
    const Vec3 sizeInOrder = flying->localScale();
    flying->setLocalScale(sizeOnTray);
    engine::scaleTo(flying, sizeInOrder, Customer::kFoodFlightMs / 1000);

    const Vec3 end = _orderController ? _orderController->getFoodNodePosition(foodId) : getPosition();
    const Vec3 start = area ? area->view().getFoodPosition() : end;
    const engine::Vec2 bend = Util::getCenterPerpendicularPoint(end, start, 0.25f);
    auto land = [bubble = _orderController, flying, foodId] {
        SoundManager::ExecuteEvent("P000Cooking_GetFood");
        if (bubble) bubble->provideFood(foodId);
        engine::destroy(flying);
    };
    flying->setPosition(start);
    CCNode::create(flying)->runAction(CCSequence::create(
        {CCBezierTo::create(Customer::kFoodFlightMs / 1000, {end.xy(), start.xy(), bend}), CCCallFunc::create(land)}));
}

void CustomerView::playEffectFinished() {
    SoundManager::ExecuteEvent("P000Cooking_ManyCoins");
    ParticleUtil::playEffectInSequence("Particles/Partical_Prefab/P001_Chef/coins.prefab", effectNode, "FlyFood");
}

void CustomerView::playAtMark(const std::string& effect) {
    if (const ObjectRef mark = object()->findDeep(effect))
        ParticleUtil::playEffectInSequence("Particles/Partical_Prefab/newcooking/" + effect + ".prefab", mark, "");
}

// For others

Vec3 CustomerView::getProvidedEffectPosition(ELevelPassType type) const {
    if (!_orderController) return {};
    switch (type) {
        case ELevelPassType::Coin: return _orderController->getCoinNodePosition();
        case ELevelPassType::Dish:
        case ELevelPassType::ComboCount: return _orderController->getDishNodePosition();
        case ELevelPassType::Happy: return _orderController->getPraiseNodePosition();
        default: return {};
    }
}
ObjectRef CustomerView::getLikeSpriteRect() const {
    return _orderController ? _orderController->getLikeSprite() : nullptr;
}
ObjectRef CustomerView::getFoodPosition(int foodId) const {
    return _orderController ? _orderController->getFoodPosition(foodId) : nullptr;
}
ObjectRef CustomerView::getViewRect() const { return _orderController ? _orderController->object() : nullptr; }

}
