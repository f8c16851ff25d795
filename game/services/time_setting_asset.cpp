#include "game/services/time_setting_asset.h"

#include <ctime>

#include "engine/app/machine_clock.h"
#include "engine/data/preferences.h"
#include "engine/net/request.h"
#include "game/foundation/util/runtime_debug.h"

namespace zr {

namespace {
constexpr const char* _ENABLE_SERVER_TIME = "TSEnableServerTime";
constexpr double kLastPlausible = 253'402'300'800;  // the year 10000

double readMachineSleep() {
    if (!engine::followsMachine()) return 0;
    const auto read = [](clockid_t clock) {
        timespec time{};
        clock_gettime(clock, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    };
    return read(CLOCK_BOOTTIME) - read(CLOCK_MONOTONIC);
}
}

TimeSettingAsset::TimeSettingAsset() : machineSleep(readMachineSleep) {}

double TimeSettingAsset::steadySeconds() const { return engine::clock().realSeconds + machineSleep(); }

engine::Date TimeSettingAsset::ParseToUtcTime(double unixSeconds) {
    const int64_t milliseconds = std::llround(unixSeconds * 1000);
    engine::Date date = engine::dateOf(milliseconds / 1000);
    date.millisecond = int(milliseconds % 1000);
    return date;
}
engine::Date TimeSettingAsset::ParseToLocalTime(double unixSeconds) {
    return ParseToUtcTime(unixSeconds + double(engine::clock().offset(int64_t(unixSeconds))));
}
engine::Date TimeSettingAsset::Now() const { return ParseToLocalTime(utcMilliseconds() / 1000); }
engine::Date TimeSettingAsset::UtcNow() const { return ParseToUtcTime(utcMilliseconds() / 1000); }

double TimeSettingAsset::utcMilliseconds() const {
    if (!enableServerTime || !_isFetchedServerTime) return double(engine::clock().utcMilliseconds);
    return std::round(gameStartUtcTime + steadySeconds() * 1000);  // the machine's clocks differ in their last digits
}

bool TimeSettingAsset::mayStillJump() const {
    constexpr double kPatience = 10;  // seconds; a server that is silent must not hold the game up
    return enableServerTime && asking_ > 0 && steadySeconds() - askedAt_ < kPatience;
}

bool TimeSettingAsset::EnableServerTime() { return engine::preferences().getInt(_ENABLE_SERVER_TIME) == 1; }
void TimeSettingAsset::EnableServerTime(bool enable) { engine::preferences().setInt(_ENABLE_SERVER_TIME, enable); }

void TimeSettingAsset::InitLoader() {
    const auto clock = Instance();
    if (engine::preferences().has(_ENABLE_SERVER_TIME))
        clock->enableServerTime = EnableServerTime();
    else
        EnableServerTime(clock->enableServerTime);
    clock->FetchNow();
    const auto command = RuntimeDebug::CreateRuntimeCommand("TimeValidator", clock->commands, [](bool) {
        const auto running = Instance();
        running->enableServerTime = !running->enableServerTime;
    });
    engine::keep(Ref(command->object()));  // the first scene is still to come
}

void TimeSettingAsset::FetchNow() {
    _isFetchedServerTime = false;
    ++asking_;
    askedAt_ = steadySeconds();
    engine::send({.url = url, .limit = 100}, this, [this](const engine::WebAnswer& answer) {
        --asking_;
        const std::optional<double> seconds = answer.ok() ? engine::tryParseDouble(answer.body) : std::nullopt;
        if (!seconds || !(*seconds > 0 && *seconds < kLastPlausible)) {
            engine::logError("TIME_SYNC_FAILED:", answer.ok() ? "no time: " + answer.body : answer.error);
            return;
        }
        // The whole way there and back counts; what matters is the time at which the game started.
        const double answered = steadySeconds();
        gameStartUtcTime = (*seconds + (answered - askedAt_) - answered) * 1000;
        _isFetchedServerTime = true;
    });
}

}
