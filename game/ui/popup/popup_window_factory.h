#pragma once
#include "game/ui/input/input_tool.h"
#include "game/ui/popup/popup_window_base.h"

namespace PopupWindow {

/// The only way popups come into being. A new one is invisible until its maker shows it. From the moment of asking the
/// pointer belongs to the interface.
class PopupWindowFactory {
public:
    using TypeList = std::vector<const engine::TypeInfo*>;

    /// Without a path: the class's own template. Without a parent: under the page's "PopupUI". None when one of them is
    /// missing.
    template <class T>
    static Ref<T> Create(const std::string& path = "", const ObjectRef& parent = nullptr) {
        return engine::as<T>(Create(engine::typeInfo<T>(), path, parent));
    }
    static Ref<engine::Component> Create(const engine::TypeInfo& type, const std::string& path = "",
                                         const ObjectRef& parent = nullptr);
    /// None while there is another popup of this class, also one that is still to be shown, whatever `isSingle` says.
    template <class T>
    static Ref<T> Create(std::same_as<bool> auto /*isSingle*/, const std::string& path = "",
                         const ObjectRef& parent = nullptr) {
        zr::InputTool::isOnUI(true);
        if (engine::findFirst<T>(true)) return nullptr;
        return Create<T>(path, parent);
    }
    /// False while one of the classes that `T` excludes is on the screen: those of its `mutuallyExclusiveList`.
    template <class T>
    static bool TryCreate(const std::string& fieldname, Ref<T>& obj, const std::string& path = "",
                          const ObjectRef& parent = nullptr) {
        obj = nullptr;
        if constexpr (requires { T::mutuallyExclusiveList(); })
            if (fieldname == "mutuallyExclusiveList" && isAnyShown(T::mutuallyExclusiveList())) return false;
        obj = Create<T>(path, parent);
        return true;
    }

    struct Row {
        std::string_view popup, path;
    };
    static std::span<const Row> Register();  ///< every popup class with its template
    static void addRow(Row row);

private:
    static bool isAnyShown(const TypeList& classes);
};

}

namespace zr {

/// Declares a popup with its template: one line in the "classes.cpp" of its subsystem.
template <class T, class Base = PopupWindow::PopupWindowBase>
void addPopup(engine::Registry& registry, std::string_view path) {
    registry.add<T, Base>();
    PopupWindow::PopupWindowFactory::addRow({engine::simpleName(engine::typeName<T>()), path});
}

}
