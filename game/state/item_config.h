#pragma once

/// What one extension of a running level gives.
namespace zr::ItemConfig {

struct more_customer {
    static constexpr int num = 3, ads_num = 1;  ///< bought, or for a video
};
struct more_time {
    static constexpr int num = 30, adsnum = 10;  ///< seconds: bought, or for a video
};
struct combo_more_time {
    static constexpr int num = 2;  ///< the combo lasts that many times as long under its boost
};

}
