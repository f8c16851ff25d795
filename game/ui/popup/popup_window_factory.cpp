/*
 * Holds the table from popup class name to template path and builds popups from it. Registration
 * fills the table through addRow; Create later turns a class into its short name, finds the path
 * under that name unless the caller gave one, instantiates the template and returns the component
 * of the asked class, or null when a step finds nothing. The same short name becomes the popup's
 * _name, so table, registry and popup agree on one spelling.
 */
#include "game/ui/popup/popup_window_factory.h"

#include "game/foundation/singletons.h"
#include "game/foundation/util/game_util.h"

namespace PopupWindow {

namespace {

std::vector<PopupWindowFactory::Row>& rows() {
    // Built on the first call, so a class can register without the table having been set up
    // before.
    static std::vector<PopupWindowFactory::Row> all;
    return all;
}

/// As templates and other code write it, without a namespace.
std::string shortName(const engine::TypeInfo& type) {
    const auto* known = engine::registry().find(*type.type);
    // A class unknown to the registry falls back to its C++ name without the namespace.
    return known ? known->name : std::string(engine::simpleName(type.cppName));
}

std::string pathOf(std::string_view popup) {
    const auto row = std::ranges::find(rows(), popup, &PopupWindowFactory::Row::popup);
    return row == rows().end() ? "" : std::string(row->path);
}

}

std::span<const PopupWindowFactory::Row> PopupWindowFactory::Register() { return rows(); }

void PopupWindowFactory::addRow(Row row) {
    // The first path for a name wins; later ones are dropped.
    if (pathOf(row.popup).empty()) rows().push_back(row);  // every game of a process registers its classes anew
}

bool PopupWindowFactory::isAnyShown(const TypeList& classes) {
    bool found = false;
    engine::world().eachComponent(false, [&](engine::Component& component) {
        found = std::ranges::any_of(classes, [&](const auto* type) { return type->cast(&component); });
        return !found;
    });
    return found;
}

Ref<engine::Component> PopupWindowFactory::Create(const engine::TypeInfo& type, const std::string& path,
                                                  const ObjectRef& parent) {
    zr::InputTool::isOnUI(true);
    const std::string name = shortName(type);
    const std::string from = path.empty() ? pathOf(name) : path;
    if (from.empty()) return nullptr;
    const ObjectRef popup = zr::GameUtil::InstantiateDump(from, parent ? parent : engine::find("PopupUI"));
    if (!popup) return nullptr;
    popup->setLocalPosition({});
    popup->setLocalScale(0);
    if (popup->rect()) popup->rect()->setSizeDelta({});
    popup->setActive(false);
    if (const auto base = popup->get<PopupWindowBase>()) base->_name = name;
    for (engine::Component* component : popup->components())
        if (type.cast(component)) return component;
    return nullptr;
}

}
