#pragma once
#include "game/prelude.h"

/// The authored trees are stored as flat lists in depth-first order, each element with its own depth; parents and
/// children are found anew after each load.
namespace TSLibraryVestaSound {

/// What a tree view shows; only carried.
struct SearchData {
    bool isSearched = false, isShowAllChildren = false, isShowSelfNotSearch = false;
};

class TreeElement {
public:
    TreeElement() = default;
    TreeElement(std::string name, int depth, int id) : m_ID(id), m_Name(std::move(name)), m_Depth(depth) {}
    TreeElement(const TreeElement&) = delete;
    virtual ~TreeElement();
    virtual std::shared_ptr<TreeElement> Clone() const { return nullptr; }  ///< without parent and children

    int id() const { return m_ID; }
    void id(int id) { m_ID = id; }
    const std::string& name() const { return m_Name; }
    int depth() const { return m_Depth; }
    void depth(int depth) { m_Depth = depth; }
    int IconIndex() const { return mIconIndex; }
    void IconIndex(int index) { mIconIndex = index; }

    TreeElement* parent() const { return m_Parent; }
    const std::vector<std::shared_ptr<TreeElement>>& children() const { return m_Children; }
    bool hasChildren() const { return !m_Children.empty(); }
    void add(std::shared_ptr<TreeElement> child);  ///< as the last child
    void remove(const TreeElement& child);
    void unlink();  ///< no parent and no children any more

    SearchData searchData;
    virtual void fields(engine::Fields& f) {
        f("m_ID", m_ID)("m_Name", m_Name)("m_Depth", m_Depth)("mIconIndex", mIconIndex);
    }

protected:
    void copyTo(TreeElement& clone) const;

private:
    int m_ID = 0;
    std::string m_Name;
    int m_Depth = 0;
    int mIconIndex = 0;
    TreeElement* m_Parent = nullptr;
    std::vector<std::shared_ptr<TreeElement>> m_Children;
};

template <class T>
using ElementList = std::vector<std::shared_ptr<T>>;

enum class AudioTreeType { Root, Mixers, Containers };
ENGINE_ENUM(AudioTreeType, Root, Mixers, Containers)

class AudioTreeElement : public TreeElement {
public:
    using TreeElement::TreeElement;
    std::shared_ptr<TreeElement> Clone() const override;

    AudioTreeType audioTreeType = AudioTreeType::Root;
    FIELDS_OF(TreeElement, audioTreeType)
};

/// Lists to trees and back. A list that breaks the rules of depths throws std::invalid_argument and changes nothing.
class TreeElementUtility {
public:
    using Elements = ElementList<TreeElement>;

    /// Sets all parents and children; answers the first element, which must be a hidden root of depth −1.
    template <class T>
    static std::shared_ptr<T> ListToTree(const ElementList<T>& list) {
        const Elements elements(list.begin(), list.end());
        ValidateDepthValues(elements);
        link(elements);
        return list[0];
    }
    /// The same for a list that begins at any depth.
    template <class T>
    static std::shared_ptr<T> ListToSubTree(const ElementList<T>& list) {
        const Elements elements(list.begin(), list.end());
        noteSubTree();
        ValidateSubTreeDepthValues(elements);
        link(elements);
        return list[0];
    }
    template <class T>
    static void TreeToList(const std::shared_ptr<T>& root, ElementList<T>& result) {
        ElementList<T> all;
        const std::function<void(const std::shared_ptr<TreeElement>&)> walk = [&](const auto& element) {
            if (auto typed = std::dynamic_pointer_cast<T>(element)) all.push_back(std::move(typed));
            for (const auto& child : element->children()) walk(child);
        };
        if (root) walk(root);
        result = std::move(all);
    }
    static void ValidateDepthValues(const Elements& list) { check(list, true); }
    static void ValidateSubTreeDepthValues(const Elements& list) { check(list, false); }

private:
    static void check(const Elements& list, bool withHiddenRoot);
    static void link(const Elements& list);
    static void noteSubTree();
};

class TreeElementExtension {
public:
    template <class T>
    static std::shared_ptr<T> GetCloneTreeElement(const std::shared_ptr<T>& element) {
        return std::dynamic_pointer_cast<T>(clone(element.get()));
    }
    template <class T>
    static ElementList<T> GetCloneList(const ElementList<T>& elements) {
        ElementList<T> clones;
        for (const auto& element : elements) clones.push_back(GetCloneTreeElement(element));
        return clones;
    }

private:
    static std::shared_ptr<TreeElement> clone(const TreeElement* element);
};

}
