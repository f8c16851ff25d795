#pragma once
#include "game/prelude.h"

namespace zr {

/// The bridge to the behaviour tracker, which the host runs. Nothing comes back and nothing is sent again.
class TrackHelper {
public:
    using Dic = engine::OrderedMap<std::string, engine::Any>;

    static void TrackEvents(const std::string& eventName, const Dic& map);
    static void TrackUserSetOnce(const Dic& map);
    static void TrackUserSet(const Dic& map);
    static void TrackUserAdd(const Dic& map);
    static void Login(const std::string& userId, const std::string& channel);

    /// One flat object in which every value is a string, numbers too; "" for an empty map.
    static std::string ToJson(const Dic& map);
};

}
