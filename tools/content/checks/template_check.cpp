#include <regex>

#include "engine/data/resources.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "game/config/tables/general.h"
#include "tools/content/build.h"

namespace content {

namespace {
/// A label whose word holds an underscore shows the text of that key.
void checkLabels(const engine::Template& file, const engine::Any& part, Report& report) {
    static const std::regex key("\\w+_\\w+");
    if (part.isList())
        for (const engine::Any& entry : part.list()) checkLabels(file, entry, report);
    if (!part.isMap()) return;
    for (const auto& [name, value] : part.map()) {
        if ((name == "text" || name == "Text.text") && value.isText())
            if (const auto text = value.get<std::string>();
                std::regex_match(text, key) && !zr::LocaleTemplateByte::Tem({text}))
                report.error(engine::concat(file.path(), ":", file.lineOf(part)),
                             engine::concat("there is no text \"", text, "\""));
        checkLabels(file, value, report);
    }
}
}

void checkTemplates(Report& report) {
    for (const std::string& path : engine::resources().paths()) {
        if (!path.ends_with(".prefab") && !path.ends_with(".scene")) continue;
        const auto file = engine::load<engine::Template>(path);
        if (!file) {
            report.error(path, "it cannot be read");
            continue;
        }
        for (const engine::ContentFault& fault : engine::check(*file)) report.error(fault.place, fault.text);
        checkLabels(*file, file->tree, report);
    }
}

}
