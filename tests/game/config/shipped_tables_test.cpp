#include <set>

#include "engine/data/files.h"
#include "game/config/config_man.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/general.h"
#include "tests/game/config/test_tables.h"

using namespace zr;

/// What players get. The rules for single rows are those of the content check.
class ShippedTables : public testing::Test {
protected:
    TestEngine game{{.classes = zr::registerGame, .content = {CONTENT_FOLDER}}};
};

TEST_F(ShippedTables, BuildEveryLevelOfTheWorld) {
    const auto man = ConfigMan::getInstance();
    man->loadIslandLevelConfigsByIslands(man->isLandList);
    int levels = 0;
    for (const std::string& map : man->mapIdOrders)
        for (const auto& level : man->getMapDataConfig(map)->levelConfigs) {
            const auto config = man->getLevelGameConfig(level->levelId);
            EXPECT_EQ(config->levelConfig, level);
            EXPECT_FALSE(config->menu->foods.empty() || config->mapConfig->supplyAreas.empty()) << level->levelId;
            const bool hasTimeline = config->customerLevel && !config->customerLevel->customerList.empty();
            EXPECT_NE(hasTimeline, man->getMapDataConfig(map)->commonConfig->dynamicTimeLine) << level->levelId;
            ++levels;
        }
    EXPECT_EQ(levels, 390);
}

/// A text key that is misspelt in code shows as a blank label, or as the bare key.
TEST_F(ShippedTables, HaveEveryTextThatTheCodeNames) {
    std::set<std::string> missing;
    for (const std::string& file : engine::files::list(SOURCE_FOLDER "/game", true)) {
        const std::string code = engine::files::read(file).value_or("");
        for (size_t quote = code.find('"'); quote != std::string::npos; quote = code.find('"', quote + 1)) {
            const std::string text = code.substr(quote + 1, code.find_first_of("\"{", quote + 1) - quote - 1);
            const bool isKey = text.starts_with("UI_") || text.starts_with("&key.UI_") ||
                               text.starts_with("New_Tutorial_") || text.starts_with("Lbl_") ||
                               text.starts_with("Game_more_");
            const auto begins = [&](const auto* row) {
                return row->key.starts_with(text);
            };  // a number follows in code
            if (isKey && std::ranges::none_of(LocaleTemplateByte::Lis(), begins)) missing.insert(text);
        }
    }
    EXPECT_EQ(missing, std::set<std::string>());
}
