/*
 * Shows on a cooker's art what is cooking and in which phase. init collects the numbered slots of
 * the art once; after that onPhaseUpdate repaints them when phase 0 comes, and switches between
 * idle and work and between the phase nodes. refreshByInput rebuilds animation art and effects
 * only when the food of phase 0 changes, but paints the pictures each time. Much of the rest reads
 * component, which init leaves null for an area part that is no cooker, so the methods that use it
 * must wait for a cooker.
 */
#include "game/kitchen/views/cooking_phases_controller.h"

#include "engine/core/faults.h"
#include "engine/draw/skeleton.h"
#include "engine/motion/animator.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/map_supply_area.h"
#include "game/kitchen/foods/food_man.h"
#include "game/kitchen/views/kitchen_art.h"
#include "game/kitchen/views/skeleton_controller.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/states/game_fsm.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/util.h"

namespace zr {

using engine::concat;

namespace {

// _addAnimCCBNode gives this name to the art it places, and sandwich finds the art by it.
constexpr const char* kAnimationArt = "AnimCCB";

/// Takes the children out at once, so that a search by name in this frame finds only what comes next.
void showEmptied(const ObjectRef& slot) {
    slot->setActive(true);
    for (const ObjectRef& child : slot->children()) {
        child->setActive(false);
        child->setParent(nullptr);
        engine::destroy(child);
    }
}

/// The template made for this very slot, else the one for all slots.
std::string artPath(const std::string& stem, int phase, int image) {
    // For phase 1 and image 0 the stem "pan" gives "pan_1_0.prefab", or else "pan.prefab". The
    // second is not checked here, so callers test the result themselves.
    const std::string own = concat(stem, "_", phase, "_", image, ".prefab");
    return Util::isFileExist(own) ? own : stem + ".prefab";
}

std::string withoutMark(const std::string& name) { return name.starts_with('#') ? name.substr(1) : name; }

/// An animator goes on where it was switched off, but every food is poured or flipped anew.
void showPhaseArt(const ObjectRef& art, bool isShown) {
    // Has to be read before setActive, which would make the art look as if it had been on already.
    // A repeated update of the same phase thus does not restart its animators.
    const bool begins = isShown && !art->activeSelf();
    art->setActive(isShown);
    if (!begins) return;
    for (const auto& animator : art->getAllInChildren<engine::Animator>(true)) animator->play(animator->state());
}

/// Many pictures of a phase do not have their pivot there.
engine::Vec3 middleOf(const ObjectRef& picture) {
    const auto sprite = picture->get<engine::SpriteRenderer>();
    return sprite && sprite->sprite() ? engine::Vec3(sprite->bounds().center()) : picture->position();
}

// Puts the slot's picture between two layers of the art: with the picture at order 5, "ani_hou"
// gets 4 and "ani_qian" 5. It searches below the slot's parent, so it has to run before the slot
// is moved.
void sandwich(const ObjectRef& slot) {
    const ObjectRef art = slot->parent()->findDeep(kAnimationArt);
    const auto sprite = slot->get<engine::SpriteRenderer>();
    if (!art || !sprite) return;
    Extensions::setLocalZOrder(art->findDeep("ani_hou"), sprite->sortingOrder() - 1);
    Extensions::setLocalZOrder(art->findDeep("ani_qian"), sprite->sortingOrder());
}

}

void CookingPhasesController::init(BasicAreaComponent& bound) {
    component = dynamic_cast<CookAreaComponent*>(&bound);
    area = bound.area;
    mapId = area->mapSupplyConfig->mapId;
    findNodes();
    // The slots must be known by now, since this fills them.
    if (component) refreshByInput();
    setIdle(true);
}

void CookingPhasesController::findNodes() {
    replacableNodes = findSlots(REPLACEABLE_NAME);
    replacableCCBNodes = findSlots(REPLACEABLE_CCB_NAME);
    animSlots_ = findSlots(ANIM_CCB_NAME);
    effectNodes = findSlots(EFFECT_NAME);
    phaseNodes_ = findSlots("phase");
    // Keeps each node once, or skeletons would list its skeletons twice.
    for (const Slot& slot : animSlots_)
        if (std::ranges::find(animCCBNodes, slot.node) == animCCBNodes.end()) animCCBNodes.push_back(slot.node);
}

// For phase 0 and image 1 the prefix "phase" finds "phase0_1_F", "phase0_1_B" and "phase0_1". Only
// if the last is missing are the inner parts "phase0_1_0" and up looked for. The result is ordered
// by phase and then image, so the first match in a later search is the earliest phase.
CookingPhasesController::Slots CookingPhasesController::findSlots(std::string_view prefix) const {
    Slots slots;
    for (int phase = 0; phase < MAX_PHASE_COUNT; ++phase) {
        for (int image = 0; image < MAX_PHASE_IMAGE_COUNT; ++image) {
            const std::string name = concat(prefix, phase, "_", image);
            for (const char* suffix : {"_F", "_B"})
                if (const ObjectRef part = object()->findDeep(name + suffix))
                    slots.push_back({part, phase, image, suffix});
            if (const ObjectRef whole = object()->findDeep(name)) {
                slots.push_back({whole, phase, image, ""});
                continue;
            }
            for (int inner = 0; inner < MAX_PHASE_INNER_COUNT; ++inner)
                if (const ObjectRef part = object()->findDeep(concat(name, "_", inner)))
                    slots.push_back({part, phase, image, "", true});
        }
    }
    return slots;
}

FoodMan& CookingPhasesController::foodMan() const { return *component->area->fsm->foodMan; }

// Gives 0 for a phase without inputs, which the callers take as no food.
int CookingPhasesController::firstInput(int phase) const {
    const std::vector<std::string> inputs = component->cookContent->getPhaseInputs(phase);
    return inputs.empty() ? 0 : Util::toId(inputs.front());
}

void CookingPhasesController::onPhaseUpdate(CookAreaComponent& cooker, bool /*isThrow*/) {
    // Cookers of other areas are ignored; one of this area becomes the component that later calls
    // read.
    if (area != cooker.area) return;
    component = &cooker;
    const MapCookContent& content = *cooker.cookContent;
    // Later phases keep the pictures painted here, because the slots for all phases are filled
    // from the content at phase 0.
    if (content.currentPhaseId == 0) {
        refreshByInput();
        playInstantCookEffect();
    }
    setIdle(!content.cooking);
    for (const Slot& slot : phaseNodes_)
        showPhaseArt(slot.node, content.cooking && slot.phase == content.currentPhaseId);
}

ObjectRef CookingPhasesController::progressBar() const {
    const auto view = area ? ZRAreaView::of(*area) : nullptr;
    return view ? view->getViewRectWithProgress() : nullptr;
}

// Prefers a slot in view, pictures before skeletons. With none in view it takes the first picture
// slot although that is hidden, then the effect node, then the object itself.
engine::Vec3 CookingPhasesController::placeOfFood() const {
    const auto isShown = [](const Slot& slot) { return slot.node->isActive(); };
    for (const Slots* slots : {&replacableNodes, &replacableCCBNodes}) {
        const auto shown = std::ranges::find_if(*slots, isShown);
        if (shown != slots->end()) return middleOf(shown->node);
    }
    if (!replacableNodes.empty()) return middleOf(replacableNodes.front().node);
    return (effectNode ? effectNode : ObjectRef(object()))->position();
}

void CookingPhasesController::refreshByInput() {
    const TrayItem* food = foodMan().getTrayItemConfig(firstInput(0));
    if (!food) return;
    if (food->foodId != _phase0FoodId) {
        _phase0FoodId = food->foodId;
        // Followers hang inside the old animation art, so they go home before the slots are
        // emptied, and are attached again only when the new art with their targets is in place.
        releaseFollowers();
        for (const Slot& slot : animSlots_) _addAnimCCBNode(slot, *food);
        for (const Slot& slot : effectNodes) _addEffectNode(slot, *food);
        attachFollowers();
    }
    paintSlots(*food);
}

// Foods

void CookingPhasesController::paintSlots(const TrayItem& food) {
    // The ending in imageKey decides for the whole cooker: either the skeleton slots or the
    // picture slots are shown, never both.
    const bool isSkeleton = food.imageKey.find(".prefab") != std::string::npos;
    for (const Slot& slot : replacableCCBNodes) {
        slot.node->setActive(isSkeleton);
        if (isSkeleton) initSkeleton(paintedPart(slot), slot.phase);
    }
    for (const Slot& slot : replacableNodes) {
        slot.node->setActive(!isSkeleton);
        // Drops the first character of the key. The test for an empty key comes first because
        // substr(1) throws on an empty string.
        if (!isSkeleton && !food.imageKey.empty()) paintSprite(paintedPart(slot), food.imageKey.substr(1), slot);
    }
}

// Art named by ccbifile is placed in a slot once and found by name from then on. Inner parts, "_F"
// and "_B" slots, and slots whose art fails to load are painted directly.
ObjectRef CookingPhasesController::paintedPart(const Slot& slot) const {
    if (ccbifile.empty() || slot.isInner || !slot.suffix.empty()) return slot.node;
    if (const ObjectRef placed = slot.node->findDeep(ccbifile)) return placed;
    const ObjectRef art = GameUtil::InstantiateDump(KitchenArt::prefabPath(mapId, ccbifile), slot.node);
    if (!art) return slot.node;
    art->setName(ccbifile);
    return art;
}

void CookingPhasesController::paintSprite(const ObjectRef& node, const std::string& imgName, const Slot& slot) const {
    const std::string stem = concat(imgName, "_", slot.phase, "_", slot.image, specailPosName);
    // With "egg", phase 0, image 1 and suffix "_F" this tries "egg_0_1_F", then "egg_0_1_0". A
    // specailPosName goes into the stem and replaces the suffix.
    if (KitchenArt::showFood(node, mapId, specailPosName.empty() ? stem + slot.suffix : stem)) return;
    if (KitchenArt::showFood(node, mapId, stem + "_0")) return;
    engine::logFault("CookingPhasesController.prototype.refreshByInput ----> spriteFrameMissing:", stem, "_0");
}

void CookingPhasesController::initSkeleton(const ObjectRef& node, int phase) const {
    const int input = firstInput(phase);
    // A phase that takes nothing in shows what the phase before it made: phase 1 without inputs
    // uses the output of phase 0.
    const int food = input > 0 ? input : component->cookContent->getOutputByPhase(phase - 1);
    const auto skeleton = node->get<SkeletonController>();
    if (food <= 0 || !skeleton) return;
    skeleton->reset();
    const std::string atlas = KitchenArt::foodAtlas(mapId);
    // The callback reports whether useHungPoint gave a result for the part.
    hangIngredients(foodMan(), foodMan().getViewFormulaForOutput(food), [&](const TrayItem& part) {
        return bool(skeleton->useHungPoint(part.hungPoint, atlas, part.image));
    });
}

// Animation art and effects

void CookingPhasesController::_addAnimCCBNode(const Slot& slot, const TrayItem& food) const {
    constexpr const char* kWho = "CookingPhasesController->_addAnimCCBNode";
    // Comes before the checks, so that old art disappears even when this phase has nothing to
    // show.
    showEmptied(slot.node);
    const int input = firstInput(slot.phase);
    if (input <= 0) return;
    const TrayItem* held = foodMan().getTrayItemConfig(input);
    if (!held) return engine::logFault(kWho, " No foods config for foods ", input);
    // The food of this phase may bring its own art; otherwise that of the phase 0 food, passed in
    // as `food`, is used.
    const std::string& name = held->cookingCCB.empty() ? food.cookingCCB : held->cookingCCB;
    if (name.empty()) return engine::logFault(kWho, ": No cookingCCB config for phase ", slot.phase);
    const std::string path =
        artPath(KitchenArt::prefabPath(mapId, withoutMark(name) + specailPosName), slot.phase, slot.image);
    if (!Util::isFileExist(path)) return engine::logFault(kWho, " No properCCB ", path);
    if (const ObjectRef art = GameUtil::InstantiateDump(path, slot.node)) art->setName(kAnimationArt);
}

void CookingPhasesController::_addEffectNode(const Slot& slot, const TrayItem& food) const {
    constexpr const char* kWho = "CookingPhasesController->_addEffectNode";
    showEmptied(slot.node);
    // The list goes by phase. A phase past its end has no effect and passes silently, while an
    // empty entry within it is logged.
    if (slot.phase >= std::ssize(food.cookingEffect)) return;
    const std::string& name = food.cookingEffect[slot.phase];
    if (name.empty()) return engine::logFault(kWho, ": No cookingCCB config for phase ", slot.phase);
    const std::string path = artPath(KitchenArt::kEffectFolder + withoutMark(name), slot.phase, slot.image);
    if (!Util::isFileExist(path)) return engine::logFault(kWho, " No effect ", path);
    GameUtil::InstantiateDump(path, slot.node);
}

void CookingPhasesController::attachFollowers() {
    for (const std::string& entry : replacableFollowAnimName) {
        // An entry "a#b" moves slot a below node b, which is looked for under the parent of a.
        // Entries without exactly two parts, or with a name not found, are skipped.
        const std::vector<std::string> names = engine::split(entry, "#");
        const ObjectRef slot = names.size() == 2 ? object()->findDeep(names[0]) : nullptr;
        const ObjectRef target = slot ? slot->parent()->findDeep(names[1]) : nullptr;
        if (!target) continue;
        if (AutoAdptorOrder) sandwich(slot);
        // The home is noted before setParent, after which parent() would give the target instead.
        followers_.push_back({slot, slot->parent()});
        slot->setParent(target);
        // Centres the slot on its target but keeps its own depth.
        slot->setLocalPosition({0, 0, slot->localPosition().z});
    }
}

/// A follower hangs inside the animation art, and would end with it when another food brings its own.
void CookingPhasesController::releaseFollowers() {
    // The exchange empties the list first, so a second call moves nothing.
    for (const Follower& follower : std::exchange(followers_, {})) follower.node->setParent(follower.home);
}

void CookingPhasesController::playInstantCookEffect() const {
    const std::string& effect = component->row().effectInstantCook;
    // With neither node there is nowhere to play the effect, and it is left out.
    const ObjectRef parent = effectNode ? effectNode : workNode;
    if (effect.empty() || !parent || !BoostManZRImp::isBoostInEffect(BoostType::INSTANT_COOK, NAN)) return;
    ParticleUtil::playEffectInSequence(effect, parent, "EffectLayer");
}

// Idle and work

void CookingPhasesController::setIdle(bool isIdle) {
    (workNode ? workNode : ObjectRef(object()))->setActive(!isIdle);
    if (!idleNode) return;
    idleNode->setActive(isIdle);
    // Runs on both changes, to idle and to work, but only on art that has an idleNode, because of
    // the return above.
    if (!idleAniName.empty() && component) playAnimCCBs(idleAniName);
}

PausingDisplay::Skeletons CookingPhasesController::skeletons() const {
    Skeletons all;
    // Searched anew on each call, so art swapped by refreshByInput is included.
    for (const ObjectRef& slot : animCCBNodes)
        if (slot) std::ranges::copy(slot->getAllInChildren<engine::Skeleton>(true), std::back_inserter(all));
    return all;
}

void CookingPhasesController::playAnimCCBs(const std::string& animation) const {
    const std::vector<std::string> parts = engine::split(animation, "#");
    const Phase* cooking = component->cookContent->getPhase(0);
    // The time of phase 0 at the area's level. It is 0 without such a phase and −1 if the phase
    // has no time, and both fail the tests below.
    const float cookTime = cooking ? cooking->getPhaseTime(component->area->level) : 0;
    for (const auto& skeleton : skeletons()) {
        skeleton->initialize(false);
        const float length = skeleton->duration(parts.back());
        if (parts.size() == 1) {
            skeleton->clear();
            skeleton->set(0, parts[0], false);
            // One name is stretched over the cooking time: 2 seconds of animation for 4 of cooking
            // run at speed 0.5.
            if (cookTime > 0) setSpeed(skeleton, length / cookTime);
        } else if (const float lead = cookTime - length; parts.size() == 2 && lead > 0) {
            skeleton->clear();
            if (!skinName.empty())
                skeleton->setSkin(entryOfLevel(engine::split(skinName, "#"),
                                               foodMan().getFoodLevelById(engine::toText(_phase0FoodId))));
            setSpeed(skeleton, 1);
            // With "#b" the skeleton plays nothing during the lead, but the track still needs an
            // entry for b to follow.
            if (parts[0].empty())
                skeleton->setEmpty(0, lead);
            else
                skeleton->set(0, parts[0], false);
            skeleton->add(0, parts[1], false, lead);
        }
        skeleton->advance(0);
    }
}

}
