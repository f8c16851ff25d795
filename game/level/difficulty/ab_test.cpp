#include "game/level/difficulty/ab_test.h"

#include "game/level/difficulty/player_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

namespace {
constexpr int kDifficultyTest = 68;
}

std::string ABTest::getGroupValue(int groupVer) {
    return storage().getABTestData().get(engine::toText(groupVer), "default");
}

void ABTest::onGetABTestFromProfile() {
    for (const auto& [groupVer, group] : storage().getABTestData()) onSetABTest(groupVer, group);
}

void ABTest::onSetABTest(const std::string& groupVer, const std::string& group) {
    if (Util::toId(groupVer) == kDifficultyTest) PlayerMan::getInstance()->setGroup(group);
}

}
