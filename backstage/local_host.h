#pragma once
#include "engine/host/host.h"

namespace backstage {

/// Stands in for the program that surrounds the game on a phone.
class LocalHost : public engine::Host {
public:
    std::string callStatic(std::string_view className, std::string_view method,
                           const std::vector<engine::HostArgument>& arguments) override;
    std::string callObject(std::string_view getter, std::string_view method,
                           const std::vector<engine::HostArgument>& arguments) override;
};

}
