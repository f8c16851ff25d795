#include <algorithm>
#include <cmath>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game/config/level_config.h"
#include "tools/content/tables/tables.h"

namespace content {

namespace {

using engine::Any;
using engine::concat;
using zr::ELevelFailedType;
using zr::ELevelPassType;

struct Dish {
    int food = 0, from = 1;  ///< ordered from this slot on
    float weight = 1;
    FIELDS(food, from, weight)
};

/// A map as its designer describes it. Ranges run from the first slot to the last.
struct MapPlan {
    int map = 0;
    std::vector<Dish> dishes;
    engine::Vec2 customers{8, 16};  ///< of a first star
    engine::Vec2 gap{6, 4};         ///< seconds between them
    engine::Vec2 dishesEach{1, 1.8f};
    engine::Vec2 patience{32, 25};
    engine::Vec2 target{0.6f, 0.8f};  ///< share of the most that the customers can bring
    FIELDS(map, dishes, customers, gap, dishesEach, patience, target)
};

struct Round {
    int first = 0, last = 0;  ///< level ids
};

/// What a slot asks for changes from slot to slot; each star adds something to the one before.
constexpr ELevelPassType kGoals[] = {ELevelPassType::Coin, ELevelPassType::Dish, ELevelPassType::Coin,
                                     ELevelPassType::Happy, ELevelPassType::ComboCount};
constexpr ELevelFailedType kRules[] = {ELevelFailedType::Burnt, ELevelFailedType::Leave, ELevelFailedType::Drop};

int number(const Any& column) {
    return column.isText() ? engine::parseInt(column.get<std::string>()) : column.get<int>();
}

std::vector<int> numbers(const Any& column) {
    std::vector<int> all;
    for (const Any& entry : column.list()) all.push_back(number(entry));
    return all;
}

class Generator {
public:
    Generator(Sources& tables, MapPlan plan, std::string place)
        : tables_(tables), plan_(std::move(plan)), place_(std::move(place)) {}

    void run() {
        std::vector<Round> rounds;
        int last = 0;
        for (const SourceRow& row : tables_["Round"]) {
            const std::vector<int> region = numbers(row.columns["levelRegion"]);
            if (region.size() != 2 || region[0] / 1000 != plan_.map) continue;
            rounds.push_back({region[0], region[1]});
            last = std::max(last, region[1]);
        }
        if (rounds.empty()) throw engine::DataError(concat("no round plays on map ", plan_.map));
        slots_ = last % 1000 / 10;
        for (const Round& round : rounds)
            for (int slot = round.first % 1000 / 10; slot <= round.last % 1000 / 10; ++slot) {
                const int inRound = slot - round.first % 1000 / 10 + 1;
                const bool isLast = slot == round.last % 1000 / 10;
                const int key = inRound % 3 == 0 && !isLast ? 2 : 1;  // now and then the key asks for a second star
                for (int star = 1; star <= 3; ++star) level(slot, star, key, isLast);
            }
    }

private:
    float at(engine::Vec2 range, int slot) const {
        return slots_ < 2 ? range.x : engine::lerp(range.x, range.y, float(slot - 1) / float(slots_ - 1));
    }

    /// What a guest pays for a food, at first: its own price, or that of what it is made of.
    int price(int food) const {
        for (const SourceRow& row : tables_.at("Food"))
            if (number(row.columns["key"]) == food)
                if (const std::vector<int> prices = numbers(row.columns["price"]); !prices.empty()) return prices[0];
        for (const SourceRow& row : tables_.at("Formula")) {
            if (number(row.columns["output"]) != food || !row.columns.has("autoApply")) continue;
            int sum = 0;
            for (const int ingredient : numbers(row.columns["ingredients"])) sum += price(ingredient);
            return sum;
        }
        throw engine::DataError(concat("food ", food, " has no price"));
    }

    int order(int slot, engine::Random& random) const {
        float sum = 0;
        for (const Dish& dish : plan_.dishes) sum += dish.from <= slot ? dish.weight : 0;
        float left = random.range(0.f, sum);
        for (const Dish& dish : plan_.dishes)
            if (dish.from <= slot && (left -= dish.weight) <= 0) return dish.food;
        throw engine::DataError(concat("nothing can be ordered in slot ", slot));
    }

    void level(int slot, int star, int keyStar, bool isLast) {
        const int id = plan_.map * 1000 + slot * 10 + star;
        engine::Random random{uint64_t(id)};
        const float more = 1 + 0.15f * float(star - 1);  // each star is busier than the one before
        const int count = int(std::lround(at(plan_.customers, slot) * more));
        const float gap = at(plan_.gap, slot) / std::sqrt(more);
        const int dishes = int(std::lround(float(count) * at(plan_.dishesEach, slot)));

        Any::List timeline;
        int coins = 0, served = 0;
        for (int i = 0; i < count; ++i) {
            const float wave = i % 4 == 3 ? 1.4f : 0.87f;  // a breath after every fourth guest
            Any::List guest{i == 0 ? 1.0 : std::round(gap * wave * 2) / 2};
            const int upTo = (i + 1) * dishes / count;
            for (int food = 0; served < upTo || food == 0; ++served) {
                food = i == 0 ? newest(slot) : order(slot, random);
                coins += price(food);
                guest.push_back(food);
            }
            timeline.push_back(std::move(guest));
        }

        ELevelPassType goal = kGoals[(slot + star - 2) % std::size(kGoals)];
        if (goal == ELevelPassType::ComboCount && gap * float(count) / float(served) > 3.5f)
            goal = ELevelPassType::Coin;  // combos need food in quick succession
        const float share = at(plan_.target, slot) + 0.05f * float(star - 1);
        const int most = goal == ELevelPassType::Coin    ? coins
                         : goal == ELevelPassType::Happy ? count
                         : goal == ELevelPassType::Dish  ? served
                                                         : served / 3;
        const int target = int(float(most) * share);
        const bool timed = star == 2;
        const ELevelFailedType rule = star == 3 ? kRules[slot % std::ssize(kRules)] : ELevelFailedType::None;

        Any::Map row{{"key", id}, {"mapId", plan_.map}};
        if (star == keyStar) row.set("unlockFragment", 1);
        row.set("shuffleTimeline", 1);
        row.set("overlappedDefaultPatience", int(std::lround(at(plan_.patience, slot))));
        row.set("levelPassType", int(goal));
        row.set("levelPassValue", goal == ELevelPassType::Coin ? target / 5 * 5 : std::max(target, 1));
        if (timed) row.set("timeout", int(std::lround((gap * float(count) + 20) / 5)) * 5);
        if (star > keyStar) row.set("bonusDiamond", star - 1);
        if (rule != ELevelFailedType::None) row.set("levelFailType", int(rule));
        if (isLast && star == 3) row.set("isHard", 1);
        row.set("customerCount", count);
        row.set("handSpeed", 1);
        row.set("subId", star);
        tables_["Level"].push_back({row, place_});
        tables_["TimeLines"].push_back({Any::Map{{"key", id}, {"mapId", plan_.map}, {"timeline", timeline}}, place_});
    }

    /// A dish that begins in this slot is the first that is ordered there.
    int newest(int slot) const {
        int food = plan_.dishes.front().food;
        for (const Dish& dish : plan_.dishes)
            if (dish.from == slot) food = dish.food;
        return food;
    }

    Sources& tables_;
    const MapPlan plan_;
    const std::string place_;
    int slots_ = 0;
};

}

void generateLevels(Build& build, Sources& tables) {
    for (const std::string& file : build.sources("tables/maps")) {
        if (!file.ends_with("/levels.json")) continue;
        const std::string place = file.substr(build.source.size() + 1);
        try {
            Generator(tables, engine::fromJson<MapPlan>(engine::files::read(file).value_or("")), place).run();
        } catch (const std::runtime_error& fault) { build.report.error(place, fault.what()); }
    }
    const auto id = [](const SourceRow& row) {
        const Any& key = row.columns["key"];
        return key.isInteger() ? key.get<int>() : engine::tryParseInt(key.get<std::string>()).value_or(0);
    };
    for (const char* table : {"Level", "TimeLines"})  // the next level of a map is its next row
        std::ranges::stable_sort(tables[table], {}, id);
}

}
