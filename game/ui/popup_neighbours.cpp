#include "game/ui/popup_neighbours.h"

#include "game/foundation/game_util.h"
#include "game/state/coin_man.h"
#include "game/state/game_data_manager.h"
#include "game/state/island_man.h"

namespace zr::neighbours {

void applyCurrencyState(const PopupWindow::CurrencyState& state) { CoinMan::Instance()->coinIslandId = state.islandId; }
void resetCurrencyBar() { CoinMan::Instance()->coinIslandId = IslandMan::Instance()->getCurrentIslandID(); }
void moveHudOut(float, bool) {}
void moveHudIn(float) {}

bool isMainPage() { return GameDataManager::GetRunPageName() == GameUtil::GetPageName(PageNumber::P000); }
bool isLaunching() { return GameDataManager::GetRunPageName().empty(); }

}
