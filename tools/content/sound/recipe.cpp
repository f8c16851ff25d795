#include "tools/content/sound/recipe.h"

#include <stdexcept>

#include "engine/core/text.h"

namespace content {

using engine::Any;
using engine::concat;

Recipe::Recipe(const Any& tree) : tree_(tree) {
    for (const auto& [name, value] : tree.map()) unread_.insert(name);
}

double Recipe::number(const std::string& name, double otherwise) {
    unread_.erase(name);
    if (has(name) && !tree_[name].isNumber()) throw std::runtime_error(concat(name, ": expected a number"));
    return has(name) ? tree_[name].get<double>() : otherwise;
}
std::string Recipe::text(const std::string& name) {
    unread_.erase(name);
    return has(name) ? tree_[name].get<std::string>() : "";
}
std::vector<double> Recipe::numbers(const std::string& name, std::vector<double> otherwise) {
    unread_.erase(name);
    if (!has(name)) return otherwise;
    std::vector<double> all;
    for (const Any& item : tree_[name].list()) all.push_back(item.get<double>());
    if (all.empty()) throw std::runtime_error(concat(name, ": expected a list of numbers"));
    return all;
}
const Any& Recipe::tree(const std::string& name) {
    unread_.erase(name);
    return tree_[name];
}
void Recipe::finish() const {
    if (!unread_.empty()) throw std::runtime_error(concat("nobody knows \"", *unread_.begin(), "\""));
}

}
