#pragma once
#include "engine/data/commented_json.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game/config/tables/levels.h"
#include "game/config/tables/world_rows.h"
#include "tests/support/table_overlay.h"
#include "tests/support/test_island.h"
#include "tools/content/island/island_template.h"

/// The world at its finished size, laid over the packaged one: 120 slots on four maps of the first island, ten on the
/// second. It has no kitchens, and all its stretches look like the diner's.
class FullWorld {
public:
    FullWorld() {
        const struct {
            int map, island;
            std::vector<int> rounds;
        } maps[] = {{5, 1, {2, 5, 8}},        {1, 1, {10, 10, 5}}, {4, 1, {10, 10, 10, 10}},
                    {2, 1, {10, 10, 10, 10}}, {3, 2, {10}},        {8, 3, {1}}};
        for (const auto& [map, island, rounds] : maps) addMap(map, island, rounds);
        tables_.write<zr::IslandConfigTemplateByte>({{.key = "1"}, {.key = "2"}, {.key = "3", .activity = 1}});
        tables_.write<zr::RoundConfigTemplateByte>(rounds_);
        tables_.write<zr::LevelConfigTemplateByte>(levels_);
        tables_.write<zr::MapConfigTemplateByte>(maps_);
        tables_.write<zr::MapCommonConfigTemplateByte>(commons_);
        tables_.write<zr::MapRewardConfigTemplateByte>({{.key = "1", .reward = "101,7", .coinMax = 50000}});
        facts_[1].hasNext = facts_[2].hasPrevious = true;
        writeIsland(1);
        writeIsland(2);
    }

    TestGame::Options wonUpTo(int slots) const {
        return {.page = "Main", .prepare = [this, slots] {
                    tables_.use();
                    TestIsland::wonUpTo(slots)();
                }};
    }

private:
    void addMap(int map, int island, const std::vector<int>& rounds) {
        using engine::concat;
        const int begin = slots_ + 1;
        for (const int count : rounds) {
            const int first = map * 1000 + (slots_ - begin + 2) * 10 + 1, last = first + count * 10 - 8;
            facts_[island].rounds.push_back({int(rounds_.size()), concat(map), slots_ + 1, slots_ + count});
            slots_ += count;
            rounds_.push_back({concat(int(rounds_.size())), concat("[", first, ",", last, "]"), count, concat(map),
                               concat(island), slots_, "[101,5]"});
            for (int id = first; id <= last; id += id % 10 == 3 ? 8 : 1)
                levels_.push_back({.key = concat(id), .mapId = concat(map), .unlockFragment = id % 10 == 1});
        }
        maps_.push_back({concat(map), concat(island), 0, concat(begin), concat(slots_ + 1)});
        commons_.push_back({.key = concat("island", island, ":", map), .priority = int(commons_.size()) + 1});
    }

    void writeIsland(int id) {
        using namespace engine;
        content::IslandFacts facts = facts_[id];
        facts.id = id;
        const Any diner = parseJson(CommentedJson(*files::read(SOURCE_FOLDER "/content/art/island1.json")).plain);
        Any::List stretches;
        for (const auto& map : maps_) {
            stretches.push_back(diner["stretches"].list().front());
            stretches.back().editMap()["map"] = map.key;
        }
        const content::IslandPlan plan(Any::Map{{"stretches", stretches}}, facts);
        std::string text = content::islandTemplate(plan);
        for (const auto& map : maps_) text = replaceAll(text, "Map#market_" + map.key, "Map#market_5");
        files::write(tables_.folder() + "/" + content::islandTemplatePath(id), text);

        constexpr int kDrawnStrips = 33;  // more than are alive at a time
        for (int strip = 0; strip < plan.stripCount(); ++strip)
            files::write(concat(tables_.folder(), "/", plan.stripAtlas(strip), ".atlas"),
                         *files::read(concat(CONTENT_FOLDER "/HotUpdateRes/MainScene/island1/strip",
                                             strip % kDrawnStrips, ".atlas")));
    }

    TableOverlay tables_;
    int slots_ = 0;
    std::map<int, content::IslandFacts> facts_;
    std::vector<zr::RoundConfigTemplate> rounds_;
    std::vector<zr::LevelConfigTemplate> levels_;
    std::vector<zr::MapConfigTemplate> maps_;
    std::vector<zr::MapCommonConfigTemplate> commons_;
};
