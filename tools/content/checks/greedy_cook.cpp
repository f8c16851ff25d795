#include "tools/content/checks/greedy_cook.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "engine/core/text.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "game/config/table.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/area_config.h"
#include "game/level/states/game_fsm_config.h"

namespace content {

namespace {

using engine::toText;

constexpr int kSpots = 4;
constexpr double kStep = 0.05, kWalkIn = 2.5, kWalkOut = 1.2;  // seconds

struct Guest {
    std::vector<int> wanted, served;
    double patience = 0, arrives = 0, leaves = 0;  ///< `leaves` is set once the bill is settled
};
struct Cooker {
    const zr::CookComponentConfig* config;
    int input = 0, output = 0;
    double started = -1;  ///< −1: empty
};
struct Shelf {
    int area = 0, food = 0, count = 0;
};
struct Machine {
    const zr::CookComponentConfig* config;
    Shelf* shelf;
    double started = 0;
};
using Tray = std::vector<std::string>;  ///< ingredients in the order in which they came

class Kitchen {
public:
    Kitchen(const zr::GameFSMConfig& config, double tapSeconds)
        : config_(config), level_(*config.levelConfig), map_(*config.mapDataConfig), tap_(tapSeconds) {
        open();
    }

    Outcome play() {
        double nextTap = 1;
        while (result_.seconds < 900 && !isOver()) {
            now_ = result_.seconds += kStep;
            arrivals();
            wait();
            cook();
            if (now_ < nextTap) continue;
            const int taps = act();
            nextTap = now_ + tap_ * std::max(taps, 1);
        }
        for (const Guest& guest : guests_)  // those who have something already pay for it
            if (!guest.leaves) result_.coins += priceOf(guest.served);
        return result_;
    }

private:
    void open() {
        for (const auto& area : map_.areaConfigs) {
            if (!isOpen(map_, area->areaId, zr::intOf(level_.levelId))) continue;
            if (const auto* tray = dynamic_cast<const zr::TrayComponentConfig*>(area.get()))
                trays_.push_back({{}, tray});
            if (const auto* dish = dynamic_cast<const zr::DishComponentConfig*>(area.get());
                dish && exists(dish->supplyMaterial)) {
                if (dish->limit < 0)
                    bins_.push_back(toText(dish->supplyMaterial));
                else
                    shelves_.push_back({area->areaId, dish->supplyMaterial, dish->originalCount});
            }
            const auto* cooker = dynamic_cast<const zr::CookComponentConfig*>(area.get());  // behind all shelves
            if (!cooker || cooker->phases.empty() || !exists(cooker->supplyMaterial)) continue;
            const auto formula = map_.getFormulaById(toText(cooker->phases[0].formulaId));
            if (formula && cooker->bindDishAreas.empty())
                cookers_.push_back({cooker, cooker->supplyMaterial, formula->output});
            for (Shelf& shelf : shelves_)
                if (!cooker->bindDishAreas.empty() && toText(shelf.area) == cooker->bindDishAreas[0])
                    machines_.push_back({cooker, &shelf, 0});
        }
    }

    bool exists(int food) const {
        const auto config = map_.getFoodById(toText(food));
        if (!config) return false;
        const int level = zr::intOf(level_.levelId);
        return (config->level.empty() || zr::intOf(config->level[0]) <= level) &&
               (config->level.size() < 2 || level <= zr::intOf(config->level[1]));
    }

    bool isOver() const {
        if (level_.timeout > 0) return now_ >= level_.timeout;
        return next_ == config_.customerLevel->customerList.size() && guests_.empty();
    }

    void arrivals() {
        const auto& timeline = config_.customerLevel->customerList;
        if (next_ == timeline.size()) {
            if (level_.timeout <= 0) return;
            next_ = 0;  // timed levels begin their customers anew
        }
        const zr::TimeLineConfig& arrival = timeline[next_]->_timeLineConfig;
        if (now_ - lastDue_ < arrival.time || guests_.size() >= kSpots) return;
        lastDue_ += arrival.time;
        ++next_;
        guests_.push_back({arrival.foods, {}, double(level_.minPatience), now_ + kWalkIn, 0});
    }

    void wait() {
        for (Guest& guest : guests_) {
            if (guest.leaves || now_ < guest.arrives) continue;
            guest.patience -= config_.customerCommon->reducePatienceSpeed * kStep;
            if (guest.patience > 0) continue;
            ++result_.left;
            result_.coins += priceOf(guest.served);
            guest.leaves = now_ + 2;
        }
        std::erase_if(guests_, [this](const Guest& guest) { return guest.leaves && now_ >= guest.leaves; });
    }

    void cook() {
        for (Machine& machine : machines_) {
            if (machine.shelf->count > 0) {
                machine.started = now_;
                continue;
            }
            if (now_ - machine.started >= machine.config->phases[0].getPhaseTime(0))
                machine.shelf->count = std::max(machine.config->getAutoGatherCount(0), 1);
        }
    }
    bool isDone(const Cooker& cooker) const {
        return cooker.started >= 0 && now_ - cooker.started >= cooker.config->phases[0].getPhaseTime(0);
    }
    bool isBurnt(const Cooker& cooker) const {
        return isDone(cooker) && cooker.config->phases.size() > 1 &&
               now_ - cooker.started >=
                   cooker.config->phases[0].getPhaseTime(0) + cooker.config->phases[1].getPhaseTime(0);
    }

    double burnsIn(const Cooker& cooker) const {
        const std::vector<zr::Phase>& phases = cooker.config->phases;
        return phases.size() < 2 ? 1000 : cooker.started + phases[0].getPhaseTime(0) + phases[1].getPhaseTime(0) - now_;
    }
    /// Puts food that would burn soon where some dish can use it, or prepares the place for it.
    bool rescue(const std::string& food) {
        for (const bool prepared : {true, false})
            for (Place& tray : trays_)
                for (const auto& formula : map_.formulaConfigs)
                    for (const std::vector<std::string>& order : formula->patterns) {
                        const size_t held = tray.food.size();
                        if (!formula->autoApply || held >= order.size() ||
                            !std::equal(tray.food.begin(), tray.food.end(), order.begin()))
                            continue;
                        if (prepared ? order[held] == food : held == 0 && order.size() > 1 && order[1] == food)
                            if (fetch(order[held], tray)) return true;
                    }
        return false;
    }

    /// One tap on the most urgent thing; answers how many taps it took.
    int act() {
        std::vector<Guest*> waiting;
        for (Guest& guest : guests_)
            if (!guest.leaves && now_ >= guest.arrives) waiting.push_back(&guest);
        std::ranges::stable_sort(waiting, {}, &Guest::patience);

        for (Guest* guest : waiting)
            for (const int food : guest->wanted)
                if (take(food)) {
                    serve(*guest, food);
                    return 1;
                }
        for (Cooker& cooker : cookers_)
            if (isBurnt(cooker)) {
                ++result_.burnt;
                cooker.started = -1;
                return 2;
            }

        for (Cooker& cooker : cookers_)
            if (isDone(cooker) && burnsIn(cooker) < 3 && rescue(toText(cooker.output))) return 1;

        std::vector<int> missing;  // ordered, and not on a tray yet
        for (Guest* guest : waiting) missing.insert(missing.end(), guest->wanted.begin(), guest->wanted.end());
        std::vector<bool> busy(trays_.size());
        std::vector<std::pair<size_t, int>> plans;  // which tray becomes which dish
        for (const int dish : missing) {
            if (std::ranges::any_of(shelves_, [&](const Shelf& shelf) { return shelf.food == dish; })) continue;
            size_t best = trays_.size();
            for (size_t i = 0; i < trays_.size(); ++i)
                if (!busy[i] && canBecome(trays_[i].food, dish) &&
                    (best == trays_.size() || trays_[i].food.size() > trays_[best].food.size()))
                    best = i;
            if (best == trays_.size()) continue;
            busy[best] = true;
            plans.push_back({best, dish});
        }

        for (Cooker& cooker : cookers_) {  // what takes longest first
            if (cooker.started >= 0) continue;
            const std::string output = toText(cooker.output);
            const auto needed = std::ranges::count_if(plans, [&](auto& plan) {
                return std::ranges::find(trays_[plan.first].food, output) == trays_[plan.first].food.end() &&
                       needs(plan.second, output);
            });
            const auto under = std::ranges::count_if(
                cookers_, [&](const Cooker& c) { return c.output == cooker.output && c.started >= 0; });
            if (needed > under || (waiting.empty() && under == 0)) {
                cooker.started = now_;
                return 1;
            }
        }
        for (const auto& [tray, dish] : plans)
            for (const std::string& ingredient : next(trays_[tray].food, dish))
                if (fetch(ingredient, trays_[tray])) return 1;
        return 0;
    }

    struct Place {
        Tray food;
        const zr::TrayComponentConfig* config;
    };

    /// The orders in which a dish may come together on a tray.
    const std::vector<std::vector<std::string>>& patterns(int dish) const {
        static const std::vector<std::vector<std::string>> none;
        for (const auto& formula : map_.formulaConfigs)
            if (formula->output == dish && formula->autoApply) return formula->patterns;
        return none;
    }
    bool needs(int dish, const std::string& ingredient) const {
        const auto& orders = patterns(dish);
        return !orders.empty() && std::ranges::find(orders[0], ingredient) != orders[0].end();
    }
    bool canBecome(const Tray& food, int dish) const {
        return std::ranges::any_of(patterns(dish), [&](auto& order) {
            return food.size() < order.size() && std::equal(food.begin(), food.end(), order.begin());
        });
    }
    std::vector<std::string> next(const Tray& food, int dish) const {
        std::vector<std::string> all;
        for (const auto& order : patterns(dish))
            if (food.size() < order.size() && std::equal(food.begin(), food.end(), order.begin()))
                all.push_back(order[food.size()]);
        return all;
    }
    bool fetch(const std::string& ingredient, Place& tray) {
        if (tray.food.empty() &&
            std::ranges::find(tray.config->supplyMaterials, ingredient) == tray.config->supplyMaterials.end())
            return false;  // nothing to put it on
        if (std::ranges::find(bins_, ingredient) == bins_.end()) {
            const auto cooker = std::ranges::find_if(
                cookers_, [&](const Cooker& c) { return toText(c.output) == ingredient && isDone(c) && !isBurnt(c); });
            if (cooker == cookers_.end()) return false;
            cooker->started = -1;
        }
        tray.food.push_back(ingredient);
        return true;
    }
    bool take(int dish) {
        for (Shelf& shelf : shelves_)
            if (shelf.food == dish && shelf.count > 0) {
                --shelf.count;
                return true;
            }
        for (Place& tray : trays_)
            if (!tray.food.empty() && std::ranges::find(patterns(dish), tray.food) != patterns(dish).end()) {
                tray.food.clear();
                return true;
            }
        return false;
    }

    void serve(Guest& guest, int food) {
        guest.wanted.erase(std::ranges::find(guest.wanted, food));
        guest.served.push_back(food);
        ++result_.dishes;
        const zr::CustomerCommonConfig& rules = *config_.customerCommon;
        combo_ = now_ - lastServed_ <= rules.comboTime ? combo_ % int(rules.comboCoinList.size()) + 1 : 1;
        lastServed_ = now_;
        if (const int coins = rules.comboCoinList[size_t(combo_) - 1]; coins > 0) {
            result_.coins += coins;
            result_.comboCoins += coins;
            ++result_.combos;
        }
        if (!guest.wanted.empty()) {
            guest.patience = std::min(guest.patience + rules.recoverPatience, double(level_.minPatience));
            return;
        }
        const double left = guest.patience / level_.minPatience;
        const int price = priceOf(guest.served);
        result_.coins += price;
        if (level_.levelPassType == int(zr::ELevelPassType::Coin))
            result_.coins += int(std::lround(left * price * rules.tipFactor));
        if (left > zr::GameUtil::floatParse(rules.patienceStage.back())) ++result_.likes;
        guest.leaves = now_ + kWalkOut;
    }

    int priceOf(const std::vector<int>& foods) const {
        int sum = 0;
        for (const int food : foods) sum += priceOf(food);
        return sum;
    }
    int priceOf(int food) const {
        const auto config = map_.getFoodById(toText(food));
        if (const int price = config ? config->getPrice(0) : 0; price > 0) return price;
        int sum = 0;
        const auto& orders = patterns(food);
        if (!orders.empty())
            for (const std::string& ingredient : orders[0]) sum += priceOf(zr::intOf(ingredient));
        return sum;
    }

    const zr::GameFSMConfig& config_;
    const zr::LevelConfig& level_;
    const zr::MapDataConfig& map_;
    const double tap_;
    double now_ = 0, lastDue_ = 0, lastServed_ = -100;
    size_t next_ = 0;
    int combo_ = 0;
    std::vector<Guest> guests_;
    std::vector<Place> trays_;
    std::vector<std::string> bins_;
    std::deque<Shelf> shelves_;  // machines point at them
    std::vector<Cooker> cookers_;
    std::vector<Machine> machines_;
    Outcome result_;
};

}

int Outcome::passCount(int levelPassType) const {
    switch (zr::ELevelPassType(levelPassType)) {
        case zr::ELevelPassType::Coin: return coins;
        case zr::ELevelPassType::Dish: return dishes;
        case zr::ELevelPassType::Happy: return likes;
        case zr::ELevelPassType::Combo: return comboCoins;
        case zr::ELevelPassType::ComboCount: return combos;
    }
    return 0;
}

bool Outcome::wins(const zr::LevelConfig& level) const {
    const bool failed = (level.hasLevelFailType(zr::ELevelFailedType::Burnt) && burnt) ||
                        (level.hasLevelFailType(zr::ELevelFailedType::Drop) && burnt) ||
                        (level.hasLevelFailType(zr::ELevelFailedType::Leave) && left);
    return !failed && passCount(level.levelPassType) >= level.levelPassValue;
}

bool isOpen(const zr::MapDataConfig& map, int area, int levelId) {
    const auto rule = map.getAreaUnlockConfig(area);
    if (!rule) return true;
    const std::vector<std::string>& range = rule->levelRange;
    return (rule->level.empty() || zr::intOf(rule->level[0]) == 0) &&
           (range.empty() || zr::intOf(range[0]) <= levelId) && (range.size() < 2 || levelId <= zr::intOf(range[1]));
}

Outcome playLevel(const zr::GameFSMConfig& config, double tapSeconds) { return Kitchen(config, tapSeconds).play(); }

}
