#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// Marks that last until the app is started again.
class SessionMan : public ZRMonoSingleton<SessionMan, endsWithSave(9)> {
public:
    static constexpr const char* kNextLevelIsFree = "nextLevelIsFree";  ///< a tester enters it for no energy

    void mark(const std::string& name) { marks[name] = true; }
    void clearMark(const std::string& name) { marks[name] = false; }
    bool hasMark(const std::string& name) const { return marks.get(name); }
    /// Popups of activities open by themselves once in a session.
    void setActivityPopForInstanceId(const std::string& instanceId) { _activityPoped[instanceId] = true; }
    bool isActivityPopForInstanceId(const std::string& instanceId) const { return _activityPoped.get(instanceId); }
    void reload() {
        marks.clear();
        _activityPoped.clear();
    }

protected:
    void Initialize() override {}

private:
    engine::OrderedMap<std::string, bool> marks, _activityPoped;
};

/// The hourly bonus: there is never one to collect.
class BonusMan : public ZRMonoSingleton<BonusMan, kOutlivesSave> {
public:
    bool isHourlyBonusReadyCollect() const { return false; }

protected:
    void Initialize() override {}
};

class TeamMan : public ZRMonoSingleton<TeamMan, kOutlivesSave> {
public:
    bool isUnlocked() const;  ///< the team feature is open

protected:
    void Initialize() override {}
};

}
