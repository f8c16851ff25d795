#pragma once
#include "game/config/level_config.h"
#include "game/prelude.h"

namespace zr {

/// Atlas and name of a picture; both are empty for none.
using TargetPicture = std::pair<std::string, std::string>;

TargetPicture passPicture(ELevelPassType type);  ///< of a level's goal; coins are those of the current island
TargetPicture failPicture(ELevelFailedType type);
void showPicture(const ObjectRef& image, const TargetPicture& picture);  ///< none leaves the image as it is

}
