#pragma once
#include "game/config/level_config.h"
#include "game/prelude.h"

namespace zr {

/// Atlas and name of a picture; both are empty for none.
using TargetPicture = std::pair<std::string, std::string>;

TargetPicture passPicture(ELevelPassType type);  ///< of a level's goal; coins are those of the current island
TargetPicture failPicture(ELevelFailedType type);
/// Key of the text that says that this rule was broken; with "01" behind it, of the rule itself. Empty for no rule.
std::string brokenRuleKey(ELevelFailedType type);
void showPicture(const ObjectRef& image, const TargetPicture& picture);  ///< none leaves the image as it is

}
