#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/core/any.h"

namespace content {

/// Members of a written description with their defaults. One that nobody asked for is a typing error.
class Recipe {
public:
    explicit Recipe(const engine::Any& tree);
    bool has(const std::string& name) const { return tree_.has(name); }
    double number(const std::string& name, double otherwise);
    std::string text(const std::string& name);
    std::vector<double> numbers(const std::string& name, std::vector<double> otherwise = {});
    const engine::Any& tree(const std::string& name);
    void finish() const;  ///< throws std::runtime_error when something is left

private:
    const engine::Any& tree_;
    std::set<std::string> unread_;
};

}
