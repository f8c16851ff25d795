#pragma once
#include <string>

namespace content {

class Report;

/// Makes a second form of the packaged resources: what the first pages do not need lies in asset bundles. Answers the
/// program's exit code.
int bundle(const std::string& packaged, const std::string& target, Report& report);

}
