#include "game/state/game_world.h"

#include "engine/draw/screen.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"

namespace zr {

namespace {
std::string lastLevelKey() { return engine::concat("lastEnterLevel", IslandMan::getInstance()->getCurrentIslandID()); }

/// A component of a class that another part of the game registers; none while it does not.
Ref<engine::Component> addGate(const engine::Object& parent, std::string_view type) {
    const auto* known = engine::registry().find(type);
    if (!known) return nullptr;
    const auto object = engine::create(engine::concat("[", type, "]"), const_cast<engine::Object*>(&parent));
    return object->add(std::unique_ptr<engine::Component>(dynamic_cast<engine::Component*>(known->info->create())));
}
}

void GameWorld::Initialize() {
    *turnTableControl = addGate(*object(), "TurnTableControl");
    *notificationControl = addGate(*object(), "NotificationControl");
}

std::shared_ptr<LevelConfig> GameWorld::LastEnterLevel() {
    const auto world = IslandMan::getInstance();
    const bool isFirst = world->getCurrentIslandID() == GlobalConfig::firstIslandId;
    const int firstLevel = isFirst ? GlobalConfig::firstUnlockLevelId : GlobalConfig::secondIslandFirstLevelId;
    const std::string id = PlayerPrefsEx::GetString(lastLevelKey(), engine::toText(firstLevel));
    return lastEnterLevel = world->getLevelConfig(Util::toId(id));
}
void GameWorld::LastEnterLevel(const std::shared_ptr<LevelConfig>& level) {
    lastEnterLevel = level;
    if (level) PlayerPrefsEx::SetString(lastLevelKey(), level->levelId);
}
void GameWorld::moveTo(const std::shared_ptr<LevelConfig>& level) {
    const auto islands = IslandMan::getInstance();
    islands->setCurrentIslandID(islands->getIslandId(Util::toId(level->levelId)));
    LastEnterLevel(level);
}
int GameWorld::ScreenWidth() { return engine::screen().width; }
int GameWorld::ScreenHeight() { return engine::screen().height; }

}
