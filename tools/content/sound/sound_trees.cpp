#include "tools/content/sound/sound_trees.h"

#include <cmath>
#include <stdexcept>

#include "engine/core/text.h"
#include "engine/data/json.h"
#include "game/sound/tree/sound_event.h"
#include "tools/content/sound/recipe.h"

namespace content {

using engine::Any;
using engine::concat;

void SoundTrees::folder(const std::string& name, int depth, const std::string& group, double level) {
    add(name, "ActorMixer", "MixerContainer", depth, group, {}, level);
}
void SoundTrees::add(const std::string& name, const std::string& type, const std::string& assetClass, int depth,
                     const std::string& group, Any::Map settings, double level) {
    const int id = ++lastId_;
    if (!ids_.try_emplace(name, id).second) build_.report.error(name, "two sounds have this name");
    Any::Map source{{"mAudioMixerGroupBox", Any::Map{{"mAudioGroup", group}}}};
    if (level != 0) source["mVolume"] = float(std::pow(10, level / 20));
    Any::Map asset{{"type", assetClass}, {"mContainerType", type}, {"mSoundSourceConfig", std::move(source)}};
    for (auto& [key, value] : settings) asset.set(key, value);
    const std::string path = concat(kRoot, "TSSound/Containers/", name, ".asset");
    write(path, std::move(asset));
    containers_.emplace_back(Any::Map{{"m_ID", id},
                                      {"m_Name", name},
                                      {"m_Depth", depth},
                                      {"audioTreeType", "Containers"},
                                      {"referenceContainer", path},
                                      {"containerType", type}});
}

void SoundTrees::event(const std::string& name, const Any::List& actions, bool isDefault) {
    const std::string path = concat(kRoot, "TSSound/Events/", name, ".asset");
    if (!events_.insert(name).second) build_.report.error(name, "two events have this name");
    write(path, Any::Map{{"type", "SoundEvent"}, {"elementList", actions}});
    if (isDefault)
        defaults_.emplace_back(path);
    else
        eventList_.emplace_back(Any::Map{{"m_ID", int(events_.size())},
                                         {"m_Name", name},
                                         {"m_Depth", 0},
                                         {"referenceEvent", path},
                                         {"soundEventType", "SoundEvent"}});
}

Any SoundTrees::reference(const std::string& container) const {
    const auto id = ids_.find(container);
    if (id == ids_.end()) throw std::runtime_error(concat("there is no container ", container));
    return Any::Map{{"referenceID", id->second}, {"referenceName", container}};
}

Any::Map SoundTrees::action(const Any& authored) const {
    Recipe r(authored);
    Any::Map made;
    const engine::EnumNames& names = engine::enumNames<TSLibraryVestaSound::ExecuteSoundType>();
    for (const auto& item : names.items) {
        const std::string name(item.name);
        if (!authored.has(name)) continue;
        made["executeSoundType"] = name;
        if (const std::string container = r.text(name); !container.empty())
            made["referenceContainerBox"] = reference(container);
    }
    if (made.size() == 0) throw std::runtime_error("expected an action like {\"Stop\": \"SFX\"}");
    for (const auto& [ours, theirs] : {std::pair("fade", "mFade"), {"delay", "mSubEventDelay"}, {"to", "mSetData"}})
        if (const double value = r.number(ours, 0); value != 0) made[theirs] = value;
    r.finish();
    return made;
}

void SoundTrees::finish() {
    const std::string folder = concat(kRoot, "TSSound/Containers/"), mixer = concat(kRoot, "TSSound/AudioMixers/");
    Any::List groups, mixers;
    auto node = [&](const char* name, int depth, const char* type) {
        mixers.emplace_back(Any::Map{{"m_ID", ++lastId_},
                                     {"m_Name", name},
                                     {"m_Depth", depth},
                                     {"audioTreeType", "Mixers"},
                                     {"audioMixerType", type},
                                     {"audioMixer", mixer + "SoundMixer.mixer"}});
    };
    node("SoundMixer", 0, "Mixer");
    node("Master", 1, "GroupMaster");
    groups.emplace_back(Any::Map{{"name", "Master"}});
    for (const char* group : {"BGM", "SFX", "VO"}) {
        node(group, 2, "Group");
        groups.emplace_back(Any::Map{{"name", group}, {"parent", "Master"}});
    }
    write(mixer + "SoundMixer.mixer", Any::Map{{"type", "AudioMixer"}, {"groups", groups}});
    write(folder + "MixerListAsset.asset", Any::Map{{"type", "MixerListAsset"}, {"mixerList", mixers}});

    Any::List containers{Any::Map{{"m_ID", ++lastId_}, {"m_Name", "Audio_Mixer"}, {"audioTreeType", "Containers"}}};
    containers.insert(containers.end(), containers_.begin(), containers_.end());
    write(folder + "TreeAsset.asset", Any::Map{{"type", "TreeAsset"}, {"treeElements", containers}});

    Any::List events{Any::Map{{"m_Name", "Root"}, {"m_Depth", -1}}};
    events.insert(events.end(), eventList_.begin(), eventList_.end());
    write(folder + "EventListAsset.asset",
          Any::Map{{"type", "EventListAsset"}, {"soundEventList", events}, {"noEnterTreeList", defaults_}});
    write(folder + "TSSoundResources.asset", Any::Map{{"type", "TSSoundResources"},
                                                      {"mTreeAsset", folder + "TreeAsset.asset"},
                                                      {"mEventListAsset", folder + "EventListAsset.asset"},
                                                      {"mMixerListAsset", folder + "MixerListAsset.asset"},
                                                      {"soundAddID", lastId_},
                                                      {"eventAddID", int(events_.size())}});
}

void SoundTrees::write(const std::string& path, Any::Map asset) {
    build_.update(path, engine::writeJsonPretty(std::move(asset)));
}

}
