#include "engine/data/resources.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "tools/content/build.h"

namespace content {

void checkTemplates(Report& report) {
    for (const std::string& path : engine::resources().paths()) {
        if (!path.ends_with(".prefab") && !path.ends_with(".scene")) continue;
        const auto file = engine::load<engine::Template>(path);
        if (!file)
            report.error(path, "it cannot be read");
        else
            for (const engine::ContentFault& fault : engine::check(*file)) report.error(fault.place, fault.text);
    }
}

}
