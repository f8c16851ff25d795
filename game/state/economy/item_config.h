#pragma once

/// What one extension of a running level gives.
namespace zr::ItemConfig {

/// What the store asks and gives for one.
struct StoreOffer {
    static constexpr int costDiamond = 1, num = 1;
};
struct more_customer {
    static constexpr int num = 3, ads_num = 1;  ///< bought, or for a video
    static constexpr int comeInterval = 10, comeIntervalRandom[] = {0, 0};
};
struct one_more_customer {
    static constexpr int num = 1, comeInterval = 10, comeIntervalRandom[] = {0, 0};
    using store = StoreOffer;
};
struct more_time {
    static constexpr int num = 30, adsnum = 10;  ///< seconds: bought, or for a video
    static constexpr int comeInterval = 10;
    using store = StoreOffer;
};
struct ten_more_time {
    static constexpr int num = 10;
    using store = StoreOffer;
};
struct combo_more_time {
    static constexpr int num = 2;  ///< the combo lasts that many times as long under its boost
};

}
