#include "game/level/page/order_frame_controller.h"

#include "engine/draw/screen.h"
#include "engine/ui/collider.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/views/food_display_node.h"
#include "game/level/hud/checkout_controller.h"
#include "game/sound/sound_manager.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

using engine::Vec3;

namespace {

constexpr const char *kLayer = "CustomerFood", *kFill = "_FillAmount", *kBillInGuide = "show_in_guide";
constexpr float kFullBar = 0.97f;                      // what still looks full: about a second of patience
constexpr int kFoodOrder = 10;                         // above the frame and its bars, below the check marks
constexpr float kFrameHeights[] = {1.8f, 2.8f, 3.6f};  // for one, two and three foods
constexpr const char* kComboSounds[] = {"P000Cooking_Hit_01", "P000Cooking_Hit_02",
                                        "P000Cooking_Hit_03"};  // from stage 3

void show(const ObjectRef& optional, bool isShown) {
    if (optional) optional->setActive(isShown);
}

}

void OrderFrameController::fields(engine::Fields& f) {
    using engine::Required;
    engine::Component::fields(f);
    f("_progressList", _progressList)("progressTrack", progressTrack, Required)("_rightNodes", _rightNodes);
    f("foodFrameSR", foodFrameSR, Required)("bg_warning", bg_warning, Required);
    f("ui_foodFrame", ui_foodFrame, Required)("topEdge", topEdge, Required);
    f("likeSprite", likeSprite)("spLike", spLike)("ndNoDec", ndNoDec)("rainBow", rainBow);
}

void OrderFrameController::onAwake() {
    subscribe({on<COMBO_PAUSED>(this, &OrderFrameController::onComboPaused),
               on<COMBO_PAUSED_NO_SLOW>(this, &OrderFrameController::onComboPaused),
               on<COMBO_RESUMED>(this, &OrderFrameController::onComboResumed)});
    show(spLike, false);
    show(rainBow, false);
    for (const ObjectRef& mark : _rightNodes) mark->setActive(false);

    Interaction::PlayTipEx(spLike, /*timeScale=*/1, /*loopCount=*/2, /*intervalTime=*/1, /*isRepeat=*/true,
                           /*rotateScale=*/2);
    engine::Sequence pulse;
    pulse.append(engine::alphaTo(bg_warning, 0.3f, 0.4)).append(engine::alphaTo(bg_warning, 1, 0.4));
    pulse.loops(-1, engine::Loop::BackAndForth).id(bg_warning->id()).owner(this);
}

void OrderFrameController::onDestroy() { Interaction::StopTipEx(spLike); }

// The order

void OrderFrameController::initWithFoods(const std::string& mapId, const std::vector<int>& foodIdList, FoodMan& foodMan,
                                         bool createLike) {
    _createLike = createLike;
    show(likeSprite, createLike);
    for (const ObjectRef& old : ui_foodFrame->children()) engine::destroy(old);
    _foodNodeList.clear();
    for (const int foodId : foodIdList) {
        const auto food = FoodDisplayNode::create(ui_foodFrame, foodId);
        food->init(mapId, foodId, foodMan, /*isListenTouch=*/false, /*isOrder=*/true);
        food->setInOrder();
        GameUtil::SetSpriteRenderSortLayer(food->object(), kLayer, kFoodOrder);
        _foodNodeList.push_back(food);
    }
    fitFrame(int(foodIdList.size()));
    _refreshFoods();

    object()->setLocalScale(0.3f);
    engine::scaleTo(object(), 1, 0.2).ease(engine::Ease::OutBack);
}

void OrderFrameController::fitFrame(int foodCount) {
    const float height = kFrameHeights[std::clamp(foodCount, 1, 3) - 1];
    const float growth = height - foodFrameSR->size.y;
    for (const auto& part : {foodFrameSR, bg_warning, progressTrack}) part->size.y += growth;
    for (const auto& bar : _progressList) bar->size.y += growth;
    topEdge->setLocalPosition({0, height / 2});
    if (const auto touchable = get<engine::BoxCollider2D>()) touchable->size.y = height;
}

void OrderFrameController::_refreshFoods(engine::Seconds slide) {
    const auto count = std::ranges::count_if(_foodNodeList, [](const auto& food) { return bool(food); });
    const float step = count == 3 ? 1.05f : 1.3f;
    float y = (count == 3 ? -0.07f : 0) + step * float(1 - count) / 2;
    for (const auto& food : _foodNodeList) {
        if (!food) continue;
        const Vec3 place(0.25f, y);
        if (slide > 0)
            engine::moveLocalTo(food->object(), place, slide);
        else
            food->object()->setLocalPosition(place);
        y += step;
    }
}

void OrderFrameController::provideFood(int foodId) {
    const auto open = std::ranges::find_if(
        _foodNodeList, [&](const auto& food) { return food && food->getFoodId() == foodId && !food->__playing; });
    if (open == _foodNodeList.end()) return;
    const size_t slot = open - _foodNodeList.begin();
    (*open)->__playing = true;
    drawCheckMark(slot);

    const ObjectRef food = (*open)->object();
    engine::Sequence vanish;
    vanish.append(engine::scaleTo(food, food->localScale() * 1.1f, 0.05)).append(engine::scaleTo(food, 0, 0.1));
    vanish.owner(this).onComplete([this, slot, food] {
        _foodNodeList.at(slot) = nullptr;
        _refreshFoods(/*slide=*/0.12);
        engine::destroy(food);
    });
}

void OrderFrameController::drawCheckMark(size_t slot) {
    if (slot >= _rightNodes.size()) return;
    const ObjectRef mark = _rightNodes[slot];
    const auto material = mark->get<engine::SpriteRenderer>()->material();
    mark->setLocalPosition(_foodNodeList[slot]->object()->localPosition());
    material->setFloat(kFill, 0);
    mark->setActive(true);
    engine::value(0, 1, 0.3, [material](float drawn) { material->setFloat(kFill, drawn); })
        .owner(this)
        .onComplete([mark] { mark->setActive(false); });
}

ObjectRef OrderFrameController::getFoodPosition(int foodId) const {
    for (const auto& food : _foodNodeList)
        if (food && food->getFoodId() == foodId) return food->object();
    return nullptr;
}

Vec3 OrderFrameController::getFoodNodePosition(int foodId) const {
    if (const ObjectRef food = getFoodPosition(foodId)) return food->position();
    return {float(engine::screen().width) / 200, float(engine::screen().height) / 200};
}

// Patience

void OrderFrameController::refreshPatience(float factor, int stage, float angryFactor) {
    object()->setActive(true);
    if (stage != _curStage) showStage(stage);
    if (_createLike) showLike(factor, stage, angryFactor);
    if (factor < kFullBar) show(ndNoDec, false);  // patience runs again
    _progressList.at(stage)->material()->setFloat(kFill, factor);
}

void OrderFrameController::showStage(int stage) {
    _curStage = stage;
    bg_warning->object()->setActive(stage == 0);
    for (int i = 0; i < int(_progressList.size()); ++i) _progressList[i]->object()->setActive(i == stage);
}

void OrderFrameController::showLike(float factor, int stage, float angryFactor) {
    const bool wouldLike = stage > 2;
    show(likeSprite, wouldLike && factor >= angryFactor);
    show(spLike, wouldLike && factor < angryFactor);
}

void OrderFrameController::hideLikeSprite() { show(likeSprite, false); }
void OrderFrameController::hideSpLike() { Interaction::StopTipEx(likeSprite); }
void OrderFrameController::setPatienceRainBow(bool isShow) { show(rainBow, isShow); }
void OrderFrameController::showNoDec(bool isShown) {
    engine::logInfo("OrderFrameController:showNoDec");
    show(ndNoDec, isShown);
}

// The combo bill

void OrderFrameController::addComboEffect(int comboStage, int comboCoin) {
    engine::logInfo("addComboEffect:", comboStage, ",", comboCoin, ",", combo_anim_name);
    endGuideBill();
    if (comboStage >= 3 && comboStage <= 5) SoundManager::ExecuteEvent(kComboSounds[comboStage - 3]);

    const ObjectRef bill = GameUtil::InstantiateDump("Prefabs/combo_show.prefab", engine::find("PopupUI"));
    if (!bill) return;
    bill->setPosition(object()->position() - Vec3(0.8f, 0));
    _comboNode = bill->get<CheckoutController>();
    _comboNode->showBill(comboStage, comboCoin, combo_anim_name);
    ParticleUtil::playEffectInSequence(
        engine::concat("Particles/Partical_Prefab/P001_Chef/continuous0", comboStage, ".prefab"), bill, "FlyFood");
}

void OrderFrameController::endGuideBill() {
    if (_comboNode && _comboNode->showAnimName == kBillInGuide) std::exchange(_comboNode, nullptr)->onAnimEnd();
}
void OrderFrameController::onComboPaused() { combo_anim_name = kBillInGuide; }
void OrderFrameController::onComboResumed() {
    endGuideBill();
    combo_anim_name = "show";
}

}
