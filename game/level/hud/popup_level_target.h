#pragma once
#include "game/levelentry/begin/target_pictures.h"

namespace engine {
class Animator;
}

namespace zr {

class AnimatorSoundEvent;

/// States the limit, the target and the fail rule when a level starts, flies their icons to the top bar and removes
/// itself. It is no popup of the stack: the back key passes it by.
class PopupLevelTarget : public engine::Component {
public:
    /// Where the icons land, in the world.
    struct Places {
        engine::Vec3 limit, target, failRule;
    };
    void initWith(const std::shared_ptr<LevelConfig>& levelCfg, const Places& movepos);
    Callback MoveAction;  ///< the icons have landed

    TargetPicture getPassSpriteFrame(ELevelPassType type) const;  ///< coins are those of the level's own island
    static TargetPicture getFailSpriteName(ELevelFailedType type) { return failPicture(type); }

    // Template. Each icon lies in a block with its text.
    ObjectRef spTime, spCustomer, spPass, spFailType;
    Ref<engine::Text> lbCount, lbTargetScore, spFailTypeText;
    ObjectRef Pos1, Pos2;  ///< of the target's and the limit's block in a level without a fail rule
    ObjectRef Move;        ///< carries the flying icons, outside of what fades
    Ref<engine::Animator> bgAnim;
    Ref<zr::AnimatorSoundEvent> AnimatorSoundEvent;
    void fields(engine::Fields& f) override;

private:
    ObjectRef limitIcon() const { return levelConfig->timeout > 0 ? spTime : spCustomer; }
    bool hasFailRule() const { return ELevelFailedType(levelConfig->levelFailType) != ELevelFailedType::None; }
    void showLimit();
    void showFailRule();
    void showTarget();
    void fly(const Places& places);
    void end();

    std::shared_ptr<LevelConfig> levelConfig;
};

}
