#pragma once
#include "game/foundation/object_pool.h"
#include "game/prelude.h"

namespace engine {
class Animator;
}
namespace TSLibraryVestaDynamicTexture {
class DynamicTextureHolder;
}

namespace zr {

enum class LevelStateType { normal, special, active, disable, finish, activity };

/// The face of a slot: a level's number, colour, stars and key, or a round's box with its count of keys; never both.
/// Faces are pooled, so a face knows nothing of its slot.
class LevelView : public engine::Component,
                  public RQObjectPool::IAllocationHanlder,
                  public RQObjectPool::IBeforeRecycleHandler {
public:
    enum class LevelParType { none, click, unlock, showhighlight, box };

    // Each of these three shows the level part
    void SetColor(LevelStateType type);
    void SetStar(int index);  ///< -1: no stars at all
    void SetNumber(int index);
    void SetFragCount(int curFragCount, int needFragCount);  ///< shows the box
    void SetNdCard(bool value);
    void SetGuidFiner(bool val);    ///< not in the first two rounds, whose boxes have tutorials of their own
    void SetAnimation(bool value);  ///< the pulse of the level to play
    LevelStateType stateType() const { return _stateType; }

    void PlayParticle(LevelParType type);  ///< in place of the one that plays
    void PlayBoxAniOnce();
    void PlayLight();
    float PlayQT();  ///< the box jumps into the middle of the screen and opens; returns the seconds

    void OnAllocation(RQObjectPool::PoolBase&) override;
    void OnBeforeRecycle(RQObjectPool::PoolBase&) override;

    Ref<engine::Text> m_num;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> m_color;
    ObjectRef m_star, m_level, m_ndCard, m_fragment;
    Ref<engine::Text> m_fragCount;
    ObjectRef m_fragIcon;
    Ref<engine::Animator> m_box;
    ObjectRef m_par_click, m_par_unlock, m_par_showHihLigh, m_par_box, three_tip, key_lightPar, m_guidFiner;
    void fields(engine::Fields& f) override;

private:
    void showLevelPart();
    void endBoxOpening();
    LevelStateType _stateType = LevelStateType::normal;
    engine::Tween opening_;
};

}
