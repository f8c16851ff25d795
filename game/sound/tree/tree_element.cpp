/*
 * Rebuilds the links of trees out of flat depth-first lists and copies single elements. A list
 * goes through check first and only then through link, so a refused list keeps its old links. A
 * parent shares ownership of its children, while a child knows its parent by a raw pointer that
 * has to be cleared whenever the two part.
 */
#include "game/sound/tree/tree_element.h"

#include "game/sound/sound_log.h"
#include "game/sound/tree/tree_assets.h"

namespace TSLibraryVestaSound {

TreeElement::~TreeElement() { unlink(); }

void TreeElement::unlink() {
    // A child may outlive this element through another owner. One that has since been added
    // elsewhere already names its newer parent and keeps it.
    for (const auto& child : m_Children)
        if (child->m_Parent == this) child->m_Parent = nullptr;
    m_Children.clear();
    m_Parent = nullptr;
}

void TreeElement::add(std::shared_ptr<TreeElement> child) {
    child->m_Parent = this;
    m_Children.push_back(std::move(child));
}

void TreeElement::remove(const TreeElement& child) {
    // Matches by address, so another child with the same id stays.
    std::erase_if(m_Children, [&](const auto& known) {
        if (known.get() != &child) return false;
        known->m_Parent = nullptr;
        return true;
    });
}

void TreeElement::copyTo(TreeElement& clone) const {
    clone.m_ID = m_ID;
    clone.m_Name = m_Name;
    clone.m_Depth = m_Depth;
    clone.mIconIndex = mIconIndex;
    clone.searchData = searchData;
}

std::shared_ptr<TreeElement> AudioTreeElement::Clone() const {
    auto clone = std::make_shared<AudioTreeElement>();
    copyTo(*clone);
    clone->audioTreeType = audioTreeType;
    return clone;
}

void TreeElementUtility::check(const Elements& list, bool withHiddenRoot) {
    if (list.empty())
        throw std::invalid_argument("list should have items, count is 0, check before calling ValidateDepthValues");
    if (withHiddenRoot && list[0]->depth() != -1)
        throw std::invalid_argument(
            engine::concat("list item at index 0 should have a depth of -1 (since this should be the hidden root of "
                           "the tree). Depth is: ",
                           list[0]->depth()));
    // Depth may fall by any amount but rise by one only: 0 to 2 is refused, 3 to 0 is fine.
    for (size_t i = 0; i + 1 < list.size(); ++i)
        if (list[i + 1]->depth() - list[i]->depth() > 1)
            throw std::invalid_argument(
                engine::format("Invalid depth info in input list. Depth cannot increase more than 1 per row. Index {0} "
                               "has depth {1} while index {2} has depth {3}",
                               uint64_t(i), list[i]->depth(), uint64_t(i + 1), list[i + 1]->depth()));
    for (size_t i = 1; i < list.size(); ++i)
        if (list[i]->depth() < 0)
            throw std::invalid_argument(
                engine::concat("Invalid depth value for item at index ", uint64_t(i),
                               ". Only the first item (the root) should have depth below 0.",
                               withHiddenRoot ? engine::concat(list[i]->name(), "  ", list[i]->id()) : std::string()));
}

void TreeElementUtility::link(const Elements& list) {
    // All old links go before the first new one is made, or a later unlink would cut fresh links.
    for (const auto& element : list) element->unlink();
    std::vector<TreeElement*> above;
    // The stack holds the chain of possible parents. With depths −1, 0, 1, 1, 0 the second 1 pops
    // the first and joins the same 0; the last 0 pops back to the root.
    for (const auto& element : list) {
        while (!above.empty() && above.back()->depth() >= element->depth()) above.pop_back();
        if (!above.empty()) above.back()->add(element);
        above.push_back(element.get());
    }
}

void TreeElementUtility::noteSubTree() { SoundLog::Log("ListToSubTree"); }

std::shared_ptr<TreeElement> TreeElementExtension::clone(const TreeElement* element) {
    if (!element) return nullptr;
    // Other kinds are logged and give null, which GetCloneList keeps in its place.
    if (!dynamic_cast<const AudioTreeElement*>(element) && !dynamic_cast<const EventElement*>(element)) {
        SoundLog::LogError("clone 节点无效!");
        return nullptr;
    }
    return element->Clone();
}

}
