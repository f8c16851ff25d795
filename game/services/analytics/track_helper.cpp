/*
 * Passes tracker calls on to static methods of a host class. Maps are first flattened into JSON
 * with text values, then logged and handed over as a single string, while a login goes over as two
 * plain arguments.
 */
#include "game/services/analytics/track_helper.h"

#include "engine/data/json.h"
#include "engine/host/host.h"

namespace zr {

namespace {

constexpr const char* kClass = "com.tamsor.calmtrail.TrackHelper";

void call(std::string_view method, const std::vector<engine::HostArgument>& arguments) {
    // Without an activity the call is dropped after an error line; it is not queued.
    if (!engine::host().hasActivity()) return engine::logError("Not found:", kClass);
    engine::host().callStatic(kClass, method, arguments);
}

void send(std::string_view method, const std::string& text) {
    engine::logInfo(method, " ", text);
    call(method, {text});
}

// The order of the tests matters: a float is converted before the general number case, so that
// 0.1f is not widened to 0.10000000149. Anything that is neither bool, number nor text becomes "".
std::string textOf(const engine::Any& value) {
    if (value.isBool()) return engine::toText(value.get<bool>());
    if (value.isInteger()) return engine::toText(value.get<int64_t>());
    if (value.isSingle()) return engine::toText(value.get<float>());
    if (value.isNumber()) return engine::toText(value.get<double>());
    return value.isText() ? value.get<std::string>() : "";
}

}

void TrackHelper::TrackEvents(const std::string& eventName, const Dic& map) {
    // Name and values share one string, parted by "|||", so an event name must not contain that.
    // An empty map leaves "name|||".
    send("trackEvents", eventName + "|||" + ToJson(map));
}
void TrackHelper::TrackUserSetOnce(const Dic& map) { send("trackUserSetOnce", ToJson(map)); }
void TrackHelper::TrackUserSet(const Dic& map) { send("trackUserSet", ToJson(map)); }
void TrackHelper::TrackUserAdd(const Dic& map) { send("trackUserAdd", ToJson(map)); }
// Uses call directly, so the user id is not written to the log as the other texts are.
void TrackHelper::Login(const std::string& userId, const std::string& channel) { call("login", {userId, channel}); }

std::string TrackHelper::ToJson(const Dic& map) {
    if (map.empty()) return "";
    Dic texts;
    for (const auto& [key, value] : map) texts.set(key, textOf(value));
    return engine::writeJson(std::move(texts));
}

}
