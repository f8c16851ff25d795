#pragma once
#include <map>
#include <vector>

namespace zr {

/// Two ingredients that a recipe tree treats as one.
struct merge1 {
    std::vector<int> input{1423, 1404};
    int output = 1429;
};

/// The few foods that the first robot handles otherwise than their rows say, by food id.
struct ExceptionDic {
    static constexpr int kCookOnDemand = 1;    ///< never prepared: cooked when ordered, and served when done
    static constexpr int kAlwaysPrepared = 2;  ///< prepared although its input has to be made first

    std::map<int, int> noRobotPrepare{{1911, kAlwaysPrepared}, {1912, kAlwaysPrepared}, {1711, kAlwaysPrepared}};
    std::map<int, merge1> mergeFood{{1429, {}}, {1405, {}}, {1406, {}}, {1407, {}},
                                    {1424, {}}, {1425, {}}, {1426, {}}, {1427, {}}};
    std::map<int, int> changeInput{{1711, 1710}};
};

}
