#pragma once
#include <string>

namespace zr {

/// The player's groups in the A/B tests, as the save record holds them.
class ABTest {
public:
    static std::string getGroupValue(int groupVer);  ///< "default" for an unknown test
    static void onGetABTestFromProfile();            ///< hands each group to whom it concerns
    static void onSetABTest(const std::string& groupVer, const std::string& group);
};

}
