#pragma once
#include "game/kitchen/views/pausing_display.h"

namespace zr {

class BasicAreaComponent;
class CookAreaComponent;
class FoodMan;
class MapSupplyArea;
class TrayItem;

/// On the art of a cooker: shows what it holds. The art's parts are found by name, i being the phase (0 cooking,
/// 1 done, 2 burnt) and j a number within it:
///
///   phase{i}_{j}          active during that phase only
///   replacable_{i}_{j}    shows the picture "{input food}_{i}_{j}"; so do its parts …_F and …_B, with that ending
///   replacableCCB_{i}_{j} the same for a food that is put together at hang points
///   animCCB_{i}_{j}       holds the food's `cookingCCB` art
///   effect_{i}_{j}        holds the food's `cookingEffect`
///
/// In place of any but the first there may be two inner ones, …_0 and …_1.
class CookingPhasesController : public PausingDisplay {
public:
    static constexpr std::string_view REPLACEABLE_NAME = "replacable_", REPLACEABLE_CCB_NAME = "replacableCCB_",
                                      ANIM_CCB_NAME = "animCCB_", EFFECT_NAME = "effect_";
    static constexpr int MAX_PHASE_COUNT = 4, MAX_PHASE_IMAGE_COUNT = 2, MAX_PHASE_INNER_COUNT = 2;

    ObjectRef workNode, idleNode;         ///< shown while it cooks or holds food, and while it does not
    ObjectRef effectNode;                 ///< where instant cook flashes, and its food lies when no slot shows it
    ObjectRef AnimNodePosition;           ///< where a worker stands
    std::vector<ObjectRef> animCCBNodes;  ///< their skeletons play `idleAniName`
    std::string ccbifile;                 ///< a template that is put into each slot and painted in its place
    std::string specailPosName;           ///< ends the names of pictures and of animation art
    /// "B" is stretched over the cooking time. With "A#B", A plays first and B ends together with the cooking.
    std::string idleAniName;
    std::string skinName;                               ///< "plain#better#best", by the level of the input food
    std::vector<std::string> replacableFollowAnimName;  ///< "slot#target": the slot moves with the target
    bool AutoAdptorOrder = false;                       ///< such a slot lies between "ani_hou" and "ani_qian"

    void init(BasicAreaComponent& component);
    void onPhaseUpdate(CookAreaComponent& component, bool isThrow);
    ObjectRef progressBar() const;     ///< null without one
    engine::Vec3 placeOfFood() const;  ///< in the phase that is shown, else in the first
    FIELDS_OF(PausingDisplay, workNode, idleNode, effectNode, AnimNodePosition, animCCBNodes, ccbifile, specailPosName,
              idleAniName, skinName, replacableFollowAnimName, AutoAdptorOrder)

protected:
    Skeletons skeletons() const override;

private:
    struct Slot {
        ObjectRef node;
        int phase = 0, image = 0;
        std::string suffix;  // "_F" or "_B" of a front or back part
        bool isInner = false;
    };
    struct Follower {
        ObjectRef node, home;
    };
    using Slots = std::vector<Slot>;

    void findNodes();
    Slots findSlots(std::string_view prefix) const;
    FoodMan& foodMan() const;
    int firstInput(int phase) const;
    void refreshByInput();
    void paintSlots(const TrayItem& food);
    ObjectRef paintedPart(const Slot& slot) const;
    void paintSprite(const ObjectRef& node, const std::string& imgName, const Slot& slot) const;
    void initSkeleton(const ObjectRef& node, int phase) const;
    void _addAnimCCBNode(const Slot& slot, const TrayItem& food) const;
    void _addEffectNode(const Slot& slot, const TrayItem& food) const;
    void attachFollowers();
    void releaseFollowers();
    void playInstantCookEffect() const;
    void setIdle(bool isIdle);
    void playAnimCCBs(const std::string& animation) const;

    Ref<MapSupplyArea> area;
    Ref<CookAreaComponent> component;  // the cooker of the area that worked last
    std::string mapId;
    Slots replacableNodes, replacableCCBNodes, animSlots_, effectNodes, phaseNodes_;
    std::vector<Follower> followers_;
    int _phase0FoodId = 0;
};

}
