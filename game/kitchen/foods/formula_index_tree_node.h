#pragma once
#include "game/kitchen/foods/food_config.h"

namespace zr {

/// A node of the trie of all allowed ingredient orders: the path from the root is what has come together so far.
class FormulaIndexTreeNode {
public:
    using Nodes = engine::OrderedMap<int, std::unique_ptr<FormulaIndexTreeNode>>;

    Nodes nodes;  ///< by the food that comes next
    /// The formulas that end here: at most one that applies by itself and one that does not.
    const FormulaConfig *formula = nullptr, *formula2 = nullptr;
    bool hasAutoCombine = false;  ///< a formula that applies by itself ends here or further down
    /// Of the root's children: where the patterns end that make this food, so that it can stand for its ingredients.
    std::vector<const FormulaIndexTreeNode*> insteadNodes;

    /// `foodNodes` are the root's children. False: the pattern is empty, or ends here and the place is taken.
    bool addPattern(Nodes& foodNodes, const std::vector<std::string>& pattern, const FormulaConfig& added,
                    size_t index);
    const FormulaIndexTreeNode* searchNodeByFoodId(int foodId) const;
    const FormulaIndexTreeNode* searchNodeByIngredientsPattern(const std::vector<std::string>& pattern,
                                                               size_t index) const;

private:
    const FormulaIndexTreeNode* child(int foodId) const;
    bool endPattern(Nodes& foodNodes, const FormulaConfig& added);
};

}
