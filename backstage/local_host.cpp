#include "backstage/local_host.h"

#include "engine/core/log.h"

namespace backstage {

std::string LocalHost::callStatic(std::string_view className, std::string_view method,
                                  const std::vector<engine::HostArgument>&) {
    engine::logError("the host has no ", className, ".", method);
    return "";
}
std::string LocalHost::callObject(std::string_view, std::string_view, const std::vector<engine::HostArgument>&) {
    return "";
}

}
