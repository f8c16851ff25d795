#include "game/worldmap/island/level_view.h"

#include "engine/motion/animator.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/state/progress/rounds_man.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

constexpr std::array kColorSprites{"level_01", "level_pink", "level_02", "level_grey", "level_grey", "level_blue"};
constexpr float kOpeningSeconds = 2.15f;

void play(const ObjectRef& group) { GameUtil::PlayAllParticles(group, "Game", MainScene::particleSortingUpLayer); }

}

void LevelView::fields(engine::Fields& f) {
    Component::fields(f);
    f("m_num", m_num)("m_color", m_color)("m_star", m_star)("m_level", m_level)("m_ndCard", m_ndCard);
    f("m_fragment", m_fragment)("m_fragCount", m_fragCount)("m_fragIcon", m_fragIcon)("m_box", m_box);
    f("m_par_click", m_par_click)("m_par_unlock", m_par_unlock)("m_par_showHihLigh", m_par_showHihLigh);
    f("m_par_box", m_par_box)("three_tip", three_tip)("key_lightPar", key_lightPar)("m_guidFiner", m_guidFiner);
}

void LevelView::showLevelPart() {
    if (!opening_.done()) opening_.kill(true);  // the next round has come before the box was through
    m_level->setActive(true);
    m_fragment->setActive(false);
}

void LevelView::SetColor(LevelStateType type) {
    showLevelPart();
    _stateType = type;
    if (size_t(type) < kColorSprites.size()) m_color->spriteName(kColorSprites[size_t(type)]);
}

void LevelView::SetStar(int index) {
    showLevelPart();
    const std::string name = engine::toText(index);
    for (const ObjectRef& stars : m_star->children()) stars->setActive(stars->name() == name);
    three_tip->setActive(index == 3);
}

void LevelView::SetNumber(int index) {
    showLevelPart();
    m_num->setText(engine::toText(index));
}

void LevelView::SetFragCount(int curFragCount, int needFragCount) {
    m_level->setActive(false);
    m_fragment->setActive(true);
    m_fragCount->setText(engine::concat(curFragCount, "/", needFragCount));
    if (curFragCount == needFragCount) m_box->setBool("aniBool", true);
}

void LevelView::SetNdCard(bool value) { m_ndCard->setActive(value); }

void LevelView::SetGuidFiner(bool val) {
    if (RoundsMan::getInstance()->getCurrentRoundId() <= 1) return;
    m_guidFiner->setActive(val);
    if (val) m_guidFiner->find("circle")->get<engine::Animator>()->setTrigger("playOnce");
}

void LevelView::SetAnimation(bool value) {
    m_num->get<engine::Animator>()->setBool("aniBool", value);
    m_color->get<engine::Animator>()->setBool("aniBool", value);
}

void LevelView::PlayParticle(LevelParType type) {
    const std::array groups{m_par_click, m_par_unlock, m_par_showHihLigh, m_par_box};
    for (const ObjectRef& group : groups) GameUtil::StopAllParticles(group, false);
    if (type != LevelParType::none) play(groups[size_t(type) - 1]);
}

void LevelView::PlayBoxAniOnce() { GameUtil::PlayQ(object(), 0.3f, 0.2f); }

void LevelView::PlayLight() { play(key_lightPar); }

float LevelView::PlayQT() {
    m_box->setBool("aniBool", false);
    engine::Sequence jump;
    jump.append(engine::scaleTo(m_fragment, 0, 0.15))
        .call([this] {
            m_fragment->find("other")->setActive(false);
            object()->setPosition({0, 10, 0});
            m_fragment->setLocalScale(1.8f);
            m_box->setBool("aniJump", true);
            Extensions::SetUISortingName(object(), "PopupUI3");
        })
        .interval(0.3)
        .append(engine::moveTo(object(), {}, 0.3))
        .interval(1.2)
        .owner(this)
        .onComplete([this] { endBoxOpening(); });
    opening_ = jump;
    return kOpeningSeconds;
}

/// Also leaves the face as the next slot expects it.
void LevelView::endBoxOpening() {
    m_fragment->setActive(false);
    m_fragment->setLocalScale(1);
    m_fragment->find("other")->setActive(true);
    m_box->setBool("aniJump", false);
    object()->setLocalPosition({});
    engine::destroyNow(Ref<engine::Component>(get<engine::Raycaster>()));
    engine::destroyNow(Ref<engine::Component>(get<engine::Canvas>()));
}

void LevelView::OnAllocation(RQObjectPool::PoolBase&) {
    m_guidFiner->setActive(false);
    SetStar(-1);
    SetNdCard(false);
    SetColor(LevelStateType::normal);
    object()->setLocalScale(1);
    object()->setActive(true);
}

void LevelView::OnBeforeRecycle(RQObjectPool::PoolBase&) {
    if (!opening_.done()) opening_.kill(true);
    m_guidFiner->setActive(false);
    key_lightPar->setActive(false);
    GameUtil::ClearClick(object());
    SetAnimation(false);
    m_box->setBool("aniBool", false);
    PlayParticle(LevelParType::none);
    object()->setActive(false);
}

}
