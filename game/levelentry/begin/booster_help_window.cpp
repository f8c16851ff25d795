/*
 * Fills a popup with one row for each boost that has a config, copied from a template, then binds
 * the close button and shows itself. Init only appends rows, so a second call on the same window
 * would list the boosts twice.
 */
#include "game/levelentry/begin/booster_help_window.h"

#include "engine/ui/scroll_view.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/state/economy/boosts_man.h"

namespace zr {

void BoosterHelpWindow::fields(engine::Fields& f) {
    PopupWindowBase::fields(f);
    f("m_closeBtn", m_closeBtn)("m_scrollRect", m_scrollRect)("m_content", m_content)("m_temp", m_temp);
}

void BoosterHelpWindow::Init(std::span<const BoostType> boosts) {
    for (const BoostType type : boosts) {
        const auto config = BoostsMan::getInstance()->getBoostConfig(type);
        if (!config) continue;
        const ObjectRef row = engine::instantiate(m_temp, m_content);
        row->setName(GameUtil::GetLocalText(config->name));
        row->find("name")->get<engine::Text>()->setText(row->name());
        row->find("description")->get<engine::Text>()->setText(GameUtil::GetLocalText(config->desc));
        GameUtil::SetDynImage(row->find("icon"), config->imagepath, config->image);
        // The copy starts inactive like its template, so it becomes visible only after all its
        // texts and the icon are set.
        row->setActive(true);
    }
    GameUtil::AddClickButtonEvent(m_closeBtn, [this](auto&...) { Hide(); });
    Show();
}

}
