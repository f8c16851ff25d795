/*
 * Fills one row of the upgrade popup, either with a single text or with a before and an after
 * value joined by an arrow. Each Init hides the parts of the other layout and leaves title and
 * icon to InitType. Nothing here turns a hidden part back on, so a row should get one Init on a
 * fresh copy.
 */
#include "game/levelentry/market/market_item_upgrade_view_decription.h"

#include "game/foundation/util/game_util.h"
#include "game/state/progress/island_man.h"

namespace zr {

void MarketItemUpgradeViewDecription::Init(int, Kind kind, const std::string& text) {
    _levelBefore->object()->setActive(false);
    _levelAfter->object()->setActive(false);
    _arrow->setActive(false);
    _levelDes->setText(text);
    InitType(kind);
}

void MarketItemUpgradeViewDecription::Init(int, Kind kind, const std::string& before, const std::string& after) {
    _levelDes->object()->setActive(false);
    _levelBefore->setText(before);
    _levelAfter->setText(after);
    InitType(kind);
}

void MarketItemUpgradeViewDecription::InitType(Kind kind) {
    const auto show = [this](const char* titleKey, const std::string& icon) {
        _title->setText(GameUtil::GetLocalText(titleKey));
        _icon->spriteName(icon);
    };
    switch (kind) {
        // The coin icon differs by island: on island 3 the name becomes "update_icon2_m3".
        case Kind::coin:
            return show("UI_map_upgrade_coin_desc",
                        engine::concat(coinIcon, IslandMan::getInstance()->getCurrentIslandID()));
        case Kind::time: return show("UI_map_upgrade_time_desc", timeIcon);
        case Kind::count: return show("UI_map_upgrade_number_desc", countIcon);
    }
}

}
