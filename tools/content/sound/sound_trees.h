#pragma once
#include <map>
#include <set>
#include <string>

#include "engine/core/any.h"
#include "tools/content/build.h"

namespace content {

/// Writes the trees of containers, events and mixer groups as the game reads them: one asset for each container and
/// each event, and the lists that hold them together. Containers are added in depth-first order.
class SoundTrees {
public:
    static constexpr const char* kRoot = "Audio/";  ///< as the packaged "SoundGlobalSetting" says

    explicit SoundTrees(Build& build) : build_(build) {}

    /// `level` in decibels; it holds for everything below a folder, too.
    void folder(const std::string& name, int depth, const std::string& group, double level = 0);
    void add(const std::string& name, const std::string& type, const std::string& assetClass, int depth,
             const std::string& group, engine::Any::Map settings, double level = 0);
    void event(const std::string& name, const engine::Any::List& actions, bool isDefault = false);
    const std::set<std::string>& events() const { return events_; }
    void finish();  ///< the lists, when all is added

    // Both throw std::runtime_error when a container does not exist.
    engine::Any reference(const std::string& container) const;
    /// {"Stop": "SFX", "fade": 0.2} as the game reads it.
    engine::Any::Map action(const engine::Any& authored) const;

private:
    void write(const std::string& path, engine::Any::Map asset);
    Build& build_;
    engine::Any::List containers_, eventList_, defaults_;
    std::set<std::string> events_;
    std::map<std::string, int> ids_;  // of the containers by name
    int lastId_ = 0;
};

}
