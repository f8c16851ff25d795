/*
 * Declares the badge on a boost button together with the states it can show. The badge needs its
 * type and its button from initWith before the countdown runs, because the end of an unlimited
 * period is reported back through the button.
 */
#pragma once
#include "game/config/item_types.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace engine {
class Animator;
}

namespace zr {

class BoostController;

// currentState never returns None; passing it to SetBoostIconType would switch every node of the
// badge off.
enum class EBoostIconType { None, ShowCount, ShowBuy, ShowUnlimited, ShowLock, ShowSelected };

/// The badge of a boost button: locked, chosen, unlimited with its countdown, the owned count, or "buy".
class BoostNumController : public engine::Component {
public:
    void initWith(BoostType type, const Ref<BoostController>& controller);
    void refresh();
    void SetBoostIconType(EBoostIconType type);
    ObjectRef playInFront(const std::string& effect, const ObjectRef& parent, engine::Vec3 place);  ///< of the popup

    BoostType boostType = BoostType::None;
    Ref<BoostController> controller;

    ObjectRef ndSelect, ndBuy, ndUnlimited, ndlock;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> ndNum;
    Ref<engine::Text> timeRemain, lbBoostCount;
    Ref<engine::Animator> icon;
    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;
    void onFixedStep() override;

private:
    EBoostIconType currentState() const;
    void showFire(bool burning);
    void endUnlimited();

    // Kept so that showFire can destroy the previous flame before it lights another.
    ObjectRef fire_;
};

}
