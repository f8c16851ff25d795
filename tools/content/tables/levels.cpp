#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/data/commented_json.h"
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
    float taps = 0;          ///< what one takes, on average
    float weight = 1;
    std::vector<int> locks;  ///< foods that cannot be made before that slot: formulas do not look at levels
    FIELDS(food, from, taps, weight, locks)
};

/// Columns written by hand over those that some levels would get; "timeline" replaces their customers.
struct Change {
    int from = 0, to = 0;  ///< level ids; without `to`, only the one
    Any set;
    FIELDS(from, to, set)
};

/// A map as its designer describes it. Ranges run from the first slot to the last.
struct MapPlan {
    int map = 0;
    std::vector<Dish> dishes;
    engine::Vec2 customers{8, 16};  ///< of a first star
    engine::Vec2 gap{1, 0.9f};      ///< seconds between them, for each tap that they cost
    engine::Vec2 dishesEach{1, 1.8f};
    engine::Vec2 patience{32, 25};
    engine::Vec2 target{0.6f, 0.8f};  ///< share of the most that the customers can bring
    int burnsFrom = 1;                ///< the first slot in which food can burn; 0: none
    bool generatedOrders = false;     ///< the game deals the orders anew at every try
    std::vector<Change> changes;
    FIELDS(map, dishes, customers, gap, dishesEach, patience, target, burnsFrom, generatedOrders, changes)
};

struct Round {
    int first = 0, last = 0;  ///< level ids
};

/// What a slot asks for changes from slot to slot; each star adds something to the one before.
constexpr ELevelPassType kGoals[] = {ELevelPassType::Coin, ELevelPassType::Dish, ELevelPassType::Coin,
                                     ELevelPassType::Happy, ELevelPassType::ComboCount};
constexpr ELevelFailedType kRules[] = {ELevelFailedType::Burnt, ELevelFailedType::Leave, ELevelFailedType::Drop};
constexpr float kSlowestComboPace = 2.6f;  // seconds a dish: combos need food in quick succession
constexpr int kSmallestCombo = 3, kCoinsOfSmallestCombo = 4;
constexpr int kDeepestRecipe = 12;                  // a circle of formulas is for the kitchen check to report
constexpr float kBreather = 1.1f;                   // the gaps of a slot that brings a new dish
constexpr float kTips = 1.4f;                       // coins come on top of the bare prices, by tips and upgrades
constexpr float kLikes = 0.5f;                      // only who is served early gives a like
constexpr float kCalm = 20;                         // seconds of patience for each tap where likes count
constexpr float kMoreOfStar[] = {0, -0.2f, 0.05f};  // of the target's share: the second star runs against the clock
constexpr float kLessForKey = 0.12f;                // less where the second star leads on: slow hands must pass it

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
    int price(int food, int depth = 0) const {
        for (const SourceRow& row : tables_.at("Food"))
            if (number(row.columns["key"]) == food)
                if (const std::vector<int> prices = numbers(row.columns["price"]); !prices.empty()) return prices[0];
        for (const SourceRow& row : tables_.at("Formula")) {
            if (number(row.columns["output"]) != food) continue;
            const std::vector<int> parts = numbers(row.columns["ingredients"]);
            const std::vector<int> weights = numbers(row.columns["priceWeights"]);
            int sum = 0;
            for (size_t i = 0; i < parts.size(); ++i)
                if (depth < kDeepestRecipe) sum += price(parts[i], depth + 1) * (i < weights.size() ? weights[i] : 1);
            return sum;
        }
        return 0;
    }

    /// The dishes of a level in their order: each as often as its weight says, so that no level is hard by bad luck.
    /// A dish that begins in this slot comes first.
    std::vector<int> deal(int slot, int count, engine::Random& random) const {
        std::vector<Dish> menu = plan_.dishes;
        std::erase_if(menu, [&](const Dish& dish) { return dish.from > slot; });
        if (menu.empty()) throw engine::DataError(concat("nothing can be ordered in slot ", slot));
        std::vector<float> due;  // when each is next
        for (const Dish& dish : menu) due.push_back(dish.from == slot ? 0 : random.range(0.1f, 1.f) / dish.weight);
        std::vector<int> foods;
        while (std::ssize(foods) < count) {
            const size_t next = size_t(std::ranges::min_element(due) - due.begin());
            foods.push_back(menu[next].food);
            due[next] += random.range(0.4f, 1.6f) / menu[next].weight;
        }
        return foods;
    }

    float tapsOf(std::span<const int> foods) const {
        float sum = 0;
        for (const int food : foods) {
            const float taps = std::ranges::find(plan_.dishes, food, &Dish::food)->taps;
            if (taps <= 0) throw engine::DataError(concat("food ", food, " needs its taps"));
            sum += taps;
        }
        return sum;
    }

    int priceOf(std::span<const int> foods) const {
        int sum = 0;
        for (const int food : foods) {
            const int worth = price(food);
            if (worth <= 0) throw engine::DataError(concat("food ", food, " has no price"));
            sum += worth;
        }
        return sum;
    }

    /// Hands out the dishes to so many guests. Who orders much is followed later, so that the kitchen is never idle for
    /// long; but only half as much later, so that the next guest is no clockwork.
    Any::List arrivals(std::span<const int> foods, int count, float secondsPerTap) const {
        const int dishes = int(foods.size());
        const float usual = tapsOf(foods) / float(count);
        Any::List guests;
        float before = 0;  // the taps of the last order
        for (int i = 0; i < count; ++i) {
            const float wave = i % 4 == 3 ? 1.4f : 0.87f;  // a breath after every fourth guest
            const float gap = i == 0 ? 0 : secondsPerTap * wave * std::midpoint(before, usual);
            const int first = i * dishes / count, end = (i + 1) * dishes / count;
            const auto order = foods.subspan(size_t(first), size_t(end - first));
            Any::List guest{std::round(double(gap) * 2) / 2};
            guest.insert(guest.end(), order.begin(), order.end());
            guests.push_back(std::move(guest));
            before = tapsOf(order);
        }
        return guests;
    }

    static ELevelPassType goalOf(int slot, int star, float secondsPerDish) {
        const ELevelPassType goal = kGoals[(slot + star - 2) % std::size(kGoals)];
        if (goal != ELevelPassType::ComboCount) return goal;
        if (secondsPerDish > kSlowestComboPace) return ELevelPassType::Coin;
        return star == 3 ? ELevelPassType::Combo : goal;
    }

    ELevelFailedType ruleOf(int slot) const {
        const ELevelFailedType rule = kRules[slot % std::ssize(kRules)];
        const bool canBurn = plan_.burnsFrom > 0 && slot >= plan_.burnsFrom;
        return rule == ELevelFailedType::Burnt && !canBurn ? ELevelFailedType::Leave : rule;
    }

    Any::List lockedIn(int slot) const {
        Any::List locked;
        for (const Dish& dish : plan_.dishes)
            if (dish.from > slot) locked.insert(locked.end(), dish.locks.begin(), dish.locks.end());
        return locked;
    }

    void level(int slot, int star, int keyStar, bool isLast) {
        const int id = plan_.map * 1000 + slot * 10 + star;
        engine::Random random{uint64_t(id)};
        const float more = 1 + 0.15f * float(star - 1);  // each star is busier than the one before
        const bool hasNewDish = std::ranges::count(plan_.dishes, slot, &Dish::from) > 0;
        const int count = int(std::lround(at(plan_.customers, slot) * more));
        const float secondsPerTap = at(plan_.gap, slot) / std::sqrt(more) * (hasNewDish ? kBreather : 1);
        const float dishesEach = std::max(at(plan_.dishesEach, slot), 1.f);
        const std::vector<int> foods = deal(slot, int(std::lround(float(count) * dishesEach)), random);
        const int dishes = int(foods.size());
        const float tapsEach = tapsOf(foods) / float(count), gap = secondsPerTap * tapsEach;
        Any::List timeline = arrivals(foods, count, secondsPerTap);

        const ELevelPassType goal = goalOf(slot, star, gap / dishesEach);
        float share = at(plan_.target, slot) + kMoreOfStar[star - 1];
        if (star == 2 && star == keyStar) share -= kLessForKey;
        const int most = goal == ELevelPassType::Coin    ? int(float(priceOf(foods)) * kTips)
                         : goal == ELevelPassType::Happy ? int(std::lround(float(count) * kLikes))
                         : goal == ELevelPassType::Dish  ? dishes
                         : goal == ELevelPassType::Combo ? dishes / kSmallestCombo * kCoinsOfSmallestCombo
                                                         : dishes / kSmallestCombo;
        const int target = int(float(most) * share);

        Any::Map row{{"key", id}, {"mapId", plan_.map}};
        if (star == keyStar) row.set("unlockFragment", 1);
        row.set("shuffleTimeline", 1);
        const float patience = goal == ELevelPassType::Happy ? kCalm * tapsEach : at(plan_.patience, slot);
        row.set("overlappedDefaultPatience", int(std::lround(patience)));
        row.set("levelPassType", int(goal));
        row.set("levelPassValue", goal == ELevelPassType::Coin ? target / 5 * 5 : std::max(target, 1));
        if (star == 2) row.set("timeout", int(std::lround((gap * float(count) + 20) / 5)) * 5);
        if (star > keyStar) row.set("bonusDiamond", star - 1);
        if (star == 3) row.set("levelFailType", int(ruleOf(slot)));
        if (isLast && star == 3) row.set("isHard", 1);
        row.set("customerCount", count);
        row.set("handSpeed", 1);
        row.set("subId", star);
        if (Any::List locked = lockedIn(slot); !locked.empty()) row.set("lockedFoods", std::move(locked));
        if (plan_.generatedOrders) {
            row.set("minDensity", std::round(dishesEach * 100) / 100.0);
            row.set("minSpawn", std::round(gap * 10) / 10.0 - 1);
            row.set("maxSpawn", std::round(gap * 10) / 10.0 + 1);
        }
        for (const Change& change : plan_.changes) {
            if (id < change.from || id > std::max(change.from, change.to)) continue;
            for (const auto& [column, value] : change.set.map())
                if (column == "timeline")
                    timeline = value.list();
                else
                    row.set(column, value);
        }
        tables_["Level"].push_back({row, place_});
        if (!plan_.generatedOrders)
            tables_["TimeLines"].push_back(
                {Any::Map{{"key", id}, {"mapId", plan_.map}, {"timeline", timeline}}, place_});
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
            const engine::CommentedJson source(engine::files::read(file).value_or(""));
            Generator(tables, engine::fromJson<MapPlan>(source.plain), place).run();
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
