/*
 * Maps the goal and the fail rule of a level to icons and text keys, and puts an icon on an image.
 * A type without an entry gives an empty pair or key, and `showPicture` skips such pairs, so
 * callers can hand a result straight on without a check.
 */
#include "game/levelentry/begin/target_pictures.h"

#include "game/foundation/util/game_util.h"
#include "game/state/progress/island_man.h"

namespace zr {

namespace {
const std::string kIcons = "UI/uioutput/common2/ui/common/icon.dyn";
}

TargetPicture passPicture(ELevelPassType type) {
    switch (type) {
        case ELevelPassType::Coin:
            // On island 3 this is "target_money_m3". The island is read at each call, so a stored
            // result would go stale when the player moves on.
            return {kIcons, "target_money_m" + engine::toText(IslandMan::getInstance()->getCurrentIslandID())};
        case ELevelPassType::Dish: return {kIcons, "target_dishes"};
        case ELevelPassType::Happy: return {kIcons, "target_good"};
        case ELevelPassType::Combo: return {kIcons, "target_money"};
        case ELevelPassType::ComboCount: return {kIcons, "zr5_combo_count1.png"};
    }
    // Reached by a value that has no case, as a number cast from the level's configuration can be.
    return {};
}

TargetPicture failPicture(ELevelFailedType type) {
    switch (type) {
        case ELevelFailedType::Drop: return {kIcons, "dont_discard"};
        case ELevelFailedType::Burnt: return {kIcons, "dont_scorched"};
        case ELevelFailedType::Leave: return {kIcons, "dont_client"};
        default: return {};
    }
}

std::string brokenRuleKey(ELevelFailedType type) {
    switch (type) {
        case ELevelFailedType::Drop: return "UI_second_chance_trash";
        case ELevelFailedType::Burnt: return "UI_second_chance_burn";
        case ELevelFailedType::Leave: return "UI_second_chance_lost";
        default: return "";
    }
}

void showPicture(const ObjectRef& image, const TargetPicture& picture) {
    if (!picture.first.empty() && !picture.second.empty()) GameUtil::SetDynImage(image, picture.first, picture.second);
}

}
