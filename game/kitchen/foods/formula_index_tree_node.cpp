/*
 * Keeps allowed ingredient orders in a trie and tells how far a set of foods has come towards a
 * formula. addPattern goes down one node per food, and endPattern stores the formula at the last
 * one and links the node of the food it makes back to it. searchNodeByFoodId follows those links;
 * searchNodeByIngredientsPattern uses direct children alone.
 */
#include "game/kitchen/foods/formula_index_tree_node.h"

#include "game/config/table.h"

namespace zr {

namespace {
FormulaIndexTreeNode& nodeFor(FormulaIndexTreeNode::Nodes& nodes, int foodId) {
    std::unique_ptr<FormulaIndexTreeNode>& node = nodes[foodId];
    if (!node) node = std::make_unique<FormulaIndexTreeNode>();
    return *node;
}
}

bool FormulaIndexTreeNode::addPattern(Nodes& foodNodes, const std::vector<std::string>& pattern,
                                      const FormulaConfig& added, size_t index) {
    if (pattern.empty()) return false;
    if (index >= pattern.size()) return endPattern(foodNodes, added);
    FormulaIndexTreeNode& next = nodeFor(nodes, intOf(pattern[index]));
    next.addPattern(foodNodes, pattern, added, index + 1);
    // Read after the recursion, so that the flag climbs from the end of the pattern to each node
    // above it.
    hasAutoCombine |= next.hasAutoCombine;
    return true;
}

// If a formula that applies by itself is stored, one that does not still fits in formula2, but
// another of the first kind is refused.
bool FormulaIndexTreeNode::endPattern(Nodes& foodNodes, const FormulaConfig& added) {
    if (!formula || formula == &added)
        formula = &added;
    else if (!formula2 && formula->autoApply != added.autoApply)
        formula2 = &added;
    else
        return false;
    hasAutoCombine |= added.autoApply;
    nodeFor(foodNodes, added.output).insteadNodes.push_back(this);
    return true;
}

const FormulaIndexTreeNode* FormulaIndexTreeNode::child(int foodId) const {
    const auto* node = nodes.find(foodId);
    return node ? node->get() : nullptr;
}

const FormulaIndexTreeNode* FormulaIndexTreeNode::searchNodeByFoodId(int foodId) const {
    if (const auto* own = child(foodId)) return own;
    // If food 7 is made of 1 and 2, the node of 7 may have no child 3 and still find the one below
    // 1, 2.
    for (const FormulaIndexTreeNode* instead : insteadNodes)
        if (const auto* found = instead->child(foodId)) return found;
    return nullptr;
}

const FormulaIndexTreeNode* FormulaIndexTreeNode::searchNodeByIngredientsPattern(
    const std::vector<std::string>& pattern, size_t index) const {
    if (pattern.empty()) return nullptr;
    const FormulaIndexTreeNode* node = this;
    for (size_t i = index; node && i < pattern.size(); ++i) node = node->child(intOf(pattern[i]));
    return node;
}

}
