#include <sndfile.h>

#include <atomic>
#include <cmath>
#include <set>
#include <thread>

#include "engine/core/text.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game/sound/sound_event.h"
#include "tools/content/build.h"
#include "tools/content/sounds_used.h"
#include "tools/content/tune.h"

/// content/sounds/ holds what is heard, by folders of the container tree:
///   BGM/*.tune        one piece of music each; an event of the same name stops the other music and plays it
///   SFX/Folder.json   effects: {"event name": recipe}; a recipe's layers are played together
///   events.json       all events that do something else: {"event name": [{"Stop": "container", "fade": 0.2} …]}
namespace content {

using engine::Any;
using engine::concat;

namespace {

constexpr const char* kRoot = "Audio/";
constexpr double kLoudness = -17;   // of all clips; how loud each one plays is said by its container
constexpr double kMusicLevel = -7;  // decibels below an effect: it stays in the background

/// A clip to make: its recipe names everything that it depends on.
struct Job {
    std::string name, place;  // of the clip; of its source
    Any recipe;               // of an effect
    std::string tune;         // or of music
    uint32_t seed = 1;
    std::string path() const { return concat(kRoot, "Clips/", name, tune.empty() ? ".wav" : ".ogg"); }
    std::string key() const {
        return engine::toText(
            engine::hashText(concat(synth::kVersion, tune.empty() ? engine::writeJson(recipe) : tune, seed)));
    }
};

/// Members of a recipe with their defaults; an unknown one is a typing error.
class Reader {
public:
    explicit Reader(const Any& tree) : tree_(tree) {
        for (const auto& [name, value] : tree.map()) unread_.insert(name);
    }
    double number(const std::string& name, double otherwise) {
        unread_.erase(name);
        if (tree_.has(name) && !tree_[name].isNumber()) throw std::runtime_error(concat(name, ": expected a number"));
        return tree_.has(name) ? tree_[name].get<double>() : otherwise;
    }
    std::string text(const std::string& name) {
        unread_.erase(name);
        return tree_.has(name) ? tree_[name].get<std::string>() : "";
    }
    std::vector<double> numbers(const std::string& name, std::vector<double> otherwise = {}) {
        unread_.erase(name);
        if (!tree_.has(name)) return otherwise;
        std::vector<double> all;
        for (const Any& item : tree_[name].list()) all.push_back(item.get<double>());
        if (all.empty()) throw std::runtime_error(concat(name, ": expected a list of numbers"));
        return all;
    }
    const Any& tree(const std::string& name) {
        unread_.erase(name);
        return tree_[name];
    }
    void finish() const {
        if (!unread_.empty()) throw std::runtime_error(concat("nobody knows \"", *unread_.begin(), "\""));
    }

private:
    const Any& tree_;
    std::set<std::string> unread_;
};

/// Adds one layer of an effect. `bend` raises all its pitches a little, so that no variant is like the other.
void addLayer(synth::Mix& mix, const Any& layer, double bend, synth::Chance& chance) {
    Reader r(layer);
    const double at = r.number("at", 0), gain = std::pow(10, r.number("level", 0) / 20), pan = r.number("pan", 0);
    const double attack = r.number("attack", 0.003), hold = r.number("hold", 0), ring = r.number("ring", 0);
    auto band = [&](std::vector<double> hz) {
        if (hz.size() != 2) throw std::runtime_error("expected two pitches, the lowest and the highest");
        return std::pair(hz[0] * bend, hz[1] * bend);
    };
    if (layer.has("play")) {
        const std::string instrument = r.text("play");
        if (!synth::isInstrument(instrument)) throw std::runtime_error(concat("there is no instrument ", instrument));
        const double length = r.number("length", 0.25), loud = r.number("loud", 0.7), step = r.number("step", 0.08);
        const double slower = r.number("slower", 1), softer = std::pow(10, -r.number("softer", 0) / 20);
        const std::vector<std::string> notes = engine::split(synth::isDrum(instrument) ? "a4" : r.text("notes"), " ");
        double when = at, wait = step, loudness = gain;
        for (int i = int(r.number("times", 1)) * int(notes.size()); i > 0; --i) {
            const std::string& name = notes[notes.size() - 1 - size_t(i - 1) % notes.size()];
            const double hz = synth::pitch(name);
            if (hz == 0 && name != ".") throw std::runtime_error(concat("there is no note \"", name, "\""));
            if (hz > 0)
                mix.add(synth::play(instrument, {hz * bend, length, loud, ring > 0 ? ring : 1}, chance), when,
                        loudness * chance.around(1, 0.08), pan);
            when += wait;
            wait *= slower;
            loudness *= softer;
        }
    } else if (layer.has("tone")) {
        synth::Tone t{.hz = r.number("tone", 440) * bend, .attack = attack, .hold = hold};
        t.to = r.number("to", 0) * bend;
        t.glide = r.number("glide", t.glide);
        t.ring = ring > 0 ? ring : t.ring;
        t.partials = r.numbers("partials", t.partials);
        t.vibrato = r.number("vibrato", 0);
        mix.add(synth::tone(t), at, gain, pan);
    } else if (layer.has("hiss")) {
        synth::Hiss h{.attack = attack, .hold = hold, .flutter = r.number("flutter", 0)};
        std::tie(h.low, h.high) = band(r.numbers("hiss"));
        if (layer.has("to")) std::tie(h.lowTo, h.highTo) = band(r.numbers("to"));
        h.ring = ring > 0 ? ring : h.ring;
        mix.add(synth::hiss(h, chance), at, gain, pan);
    } else if (layer.has("crackle")) {
        synth::Crackle c{.perSecond = r.number("perSecond", 50), .length = r.number("length", 1)};
        std::tie(c.low, c.high) = band(r.numbers("crackle"));
        c.ring = ring > 0 ? ring : c.ring;
        c.attack = layer.has("attack") ? attack : 0;
        c.fade = r.number("fade", 0);
        mix.add(synth::crackle(c, chance), at, gain, pan);
    } else {
        throw std::runtime_error("a layer needs \"play\", \"tone\", \"hiss\" or \"crackle\"");
    }
    r.finish();
}

synth::Mix playEffect(const Job& job) {
    Reader r(job.recipe);
    const double loop = r.number("loop", 0), vary = r.number("vary", 0);
    synth::Chance chance(job.seed);
    const double bend = std::exp2(chance() * vary / 12);
    synth::Mix mix(loop, loop > 0);
    for (const Any& layer : r.tree("layers").list()) addLayer(mix, layer, bend, chance);
    mix.room(mix, 0.2, r.number("room", 0));
    mix.keepBetween(60, 9000);
    if (loop == 0) mix.trim();
    return mix;
}

void write(const synth::Mix& mix, const std::string& file, bool music) {
    SF_INFO info{};
    info.samplerate = synth::kRate;
    info.channels = music ? 2 : 1;
    info.format = music ? SF_FORMAT_OGG | SF_FORMAT_VORBIS : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    engine::files::Stream::makeParent(file);
    SNDFILE* out = sf_open(file.c_str(), SFM_WRITE, &info);
    if (!out) throw std::runtime_error(concat(file, " cannot be written"));
    double quality = 0.5;
    sf_command(out, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    sf_command(out, SFC_SET_CLIPPING, nullptr, SF_TRUE);
    std::vector<float> samples;
    constexpr size_t kPiece = 4096;  // the Vorbis encoder does not bear much more at once
    for (size_t from = 0; from < mix.left.size(); from += kPiece) {
        samples.clear();
        for (size_t i = from; i < std::min(from + kPiece, mix.left.size()); ++i) {
            if (music)
                samples.insert(samples.end(), {mix.left[i], mix.right[i]});
            else
                samples.push_back((mix.left[i] + mix.right[i]) / 2);
        }
        sf_writef_float(out, samples.data(), sf_count_t(samples.size()) / info.channels);
    }
    sf_close(out);
}

double lengthOf(const std::string& file) {
    SF_INFO info{};
    SNDFILE* in = sf_open(file.c_str(), SFM_READ, &info);
    if (!in) return 0;
    sf_close(in);
    return double(info.frames) / info.samplerate;
}

/// The authored trees, as the game reads them: one file for each container and each event.
class Trees {
public:
    explicit Trees(Build& build) : build_(build) {}

    int folder(const std::string& name, int depth, const std::string& group, double level = 0) {
        return add(name, "ActorMixer", "MixerContainer", depth, group, {}, level);
    }
    int add(const std::string& name, const std::string& type, const std::string& assetClass, int depth,
            const std::string& group, Any::Map settings, double level = 0) {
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
        return id;
    }
    void event(const std::string& name, const Any::List& actions, bool isDefault = false) {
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
    bool hasEvent(const std::string& name) const { return events_.contains(name); }

    Any reference(const std::string& container) const {
        const auto id = ids_.find(container);
        if (id == ids_.end()) throw std::runtime_error(concat("there is no container ", container));
        return Any::Map{{"referenceID", id->second}, {"referenceName", container}};
    }
    /// An action as authored, {"Stop": "SFX", "fade": 0.2}, as the game reads it.
    Any action(const Any& authored) {
        Reader r(authored);
        Any::Map made;
        const engine::EnumNames& names = enumNames(static_cast<TSLibraryVestaSound::ExecuteSoundType*>(nullptr));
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

    void finish() {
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

private:
    void write(const std::string& path, Any::Map asset) {
        build_.made.insert(path);
        const std::string file = build_.target + "/" + path, text = engine::writeJsonPretty(std::move(asset));
        if (engine::files::exists(file) && engine::files::read(file) == text) return;  // keeps its date
        engine::files::write(file, text);
    }
    Build& build_;
    Any::List containers_, eventList_, defaults_;
    std::set<std::string> events_;
    std::map<std::string, int> ids_;  // of the containers by name
    int lastId_ = 0;
};

/// Makes the clips whose recipes changed, on all cores.
void makeClips(Build& build, const std::vector<Job>& jobs) {
    const std::string notes = build.target + ".sounds";  // what each clip was made from
    Any::Map known;
    if (const auto text = engine::files::exists(notes) ? engine::files::read(notes) : std::nullopt)
        known = engine::parseJson(*text).map();
    std::vector<const Job*> todo;
    Any::Map now;
    for (const Job& job : jobs) {
        build.made.insert(job.path());
        now[job.name] = job.key();
        const Any* before = known.find(job.name);
        if (!before || *before != Any(job.key()) || !engine::files::exists(build.target + "/" + job.path()))
            todo.push_back(&job);
    }
    if (todo.empty()) return;
    build.report.note(concat("sounds: ", uint64_t(todo.size()), " clips"));
    // Music takes longest: it goes first.
    std::ranges::stable_sort(todo, std::greater(), [](const Job* job) { return job->tune.size(); });
    std::atomic<size_t> next = 0;
    std::vector<std::string> faults(todo.size());
    {
        std::vector<std::jthread> workers;
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
            workers.emplace_back([&] {
                for (size_t k = next++; k < todo.size(); k = next++) {
                    const Job& job = *todo[k];
                    try {
                        synth::Mix mix = job.tune.empty() ? playEffect(job) : playTune(job.tune, job.seed);
                        mix.level(kLoudness);
                        write(mix, build.target + "/" + job.path(), !job.tune.empty());
                    } catch (const std::exception& error) { faults[k] = error.what(); }
                }
            });
    }
    for (size_t k = 0; k < todo.size(); ++k)
        if (!faults[k].empty()) {
            build.report.error(todo[k]->place, faults[k]);
            now.erase(todo[k]->name);
        }
    engine::files::write(notes, engine::writeJson(std::move(now)));
}

Any clipBox(const Build& build, const Job& job) {
    const double length = lengthOf(build.target + "/" + job.path());
    return Any::Map{
        {"clipInfoList",
         Any::List{Any::Map{{"nameStr", job.name}, {"clipLength", float(length)}, {"audioClipFullPath", job.path()}}}}};
}

struct Effect {
    std::string name, place, folder;
    Any recipe;
    std::vector<Job> variants;
    double level = 0, stop = -1;
    double every = 0;  ///< two plays within so many seconds are one: features often fire in the same frame
};

}

void buildSounds(Build& build) {
    const std::string folder = build.source + "/sounds/";
    std::vector<Job> jobs;
    std::vector<Effect> effects;
    std::vector<Job> music;
    Any events;
    for (const std::string& file : build.sources("sounds")) {
        const std::string path = file.substr(folder.size()), place = "sounds/" + path;
        const std::string name = path.substr(path.rfind('/') + 1, path.rfind('.') - path.rfind('/') - 1);
        const std::string text = engine::files::read(file).value_or("");
        try {
            if (path.ends_with(".tune")) {
                music.push_back({.name = name, .place = place, .recipe = {}, .tune = text});
            } else if (path == "events.json") {
                events = engine::parseJson(text);
            } else if (path.starts_with("SFX/") && path.ends_with(".json")) {
                const Any tree = engine::parseJson(text);
                for (const auto& [event, recipe] : tree.map()) {
                    Effect effect{event, concat(place, ": ", event), name, recipe, {}};
                    Any::Map sound = recipe.map();
                    effect.level = recipe.has("level") ? recipe["level"].get<double>() : 0;
                    if (recipe.has("stop")) effect.stop = recipe["stop"].get<double>();
                    const int variants = recipe.has("variants") ? recipe["variants"].get<int>() : 1;
                    effect.every = recipe.has("loop")    ? 3600
                                   : recipe.has("every") ? recipe["every"].get<double>()
                                                         : 0.03;
                    for (const char* ofTheEvent : {"level", "stop", "variants", "every"}) sound.erase(ofTheEvent);
                    for (int i = 0; i < variants; ++i)
                        effect.variants.push_back({.name = variants == 1 ? event : concat(event, "_", i + 1),
                                                   .place = effect.place,
                                                   .recipe = sound,
                                                   .tune = "",
                                                   .seed = engine::hashText(event) % 9973 + uint32_t(i)});
                    effects.push_back(std::move(effect));
                }
            }
        } catch (const std::exception& error) { build.report.error(place, error.what()); }
    }
    for (const Effect& effect : effects) jobs.insert(jobs.end(), effect.variants.begin(), effect.variants.end());
    jobs.insert(jobs.end(), music.begin(), music.end());
    makeClips(build, jobs);

    Trees trees(build);
    trees.folder("BGM", 1, "BGM", kMusicLevel);
    for (const Job& tune : music)
        trees.add(tune.name, "BGM", "BGMContainer", 2, "BGM", {{"mReferenceAudioClipBox", clipBox(build, tune)}});
    trees.folder("SFX", 1, "SFX");
    std::string group;
    for (const Effect& effect : effects) {
        if (group != effect.folder) trees.folder(group = effect.folder, 2, "SFX");
        Any::Map settings;
        if (effect.recipe.has("loop")) settings["mLoopModeBox"] = Any::Map{{"mIsLoop", true}};
        const bool several = effect.variants.size() > 1;
        if (several) trees.add(effect.name, "RandomContainer", "RandomContainer", 3, "SFX", {}, effect.level);
        for (const Job& variant : effect.variants) {
            settings["mReferenceAudioClipBox"] = clipBox(build, variant);
            trees.add(variant.name, "SoundSFX", "SoundSfxContainer", several ? 4 : 3, "SFX", settings,
                      several ? 0 : effect.level);
        }
    }
    trees.folder("VO", 1, "VO");

    auto event = [&](const std::string& name, const std::string& place, const Any::List& authored,
                     bool isDefault = false) {
        Any::List actions;
        try {
            for (const Any& action : authored) actions.push_back(trees.action(action));
        } catch (const std::exception& error) { return build.report.error(place, error.what()); }
        trees.event(name, actions, isDefault);
    };
    for (const Job& tune : music)
        event(tune.name, tune.place,
              {Any::Map{{"Stop", "BGM"}, {"fade", 0.6}}, Any::Map{{"Play", tune.name}, {"fade", 0.3}}});
    for (const Effect& effect : effects) {
        Any::Map play = trees.action(Any::Map{{"Play", effect.name}}).map();
        Any::List refused;
        for (const Job& variant : effect.variants)
            refused.emplace_back(
                Any::Map{{"referenceContainerBox", trees.reference(variant.name)}, {"mutexLength", effect.every}});
        play["mMutexList"] = std::move(refused);
        trees.event(effect.name, {std::move(play)});
        if (effect.stop >= 0)
            event(effect.name + "_Stop", effect.place, {Any::Map{{"Stop", effect.name}, {"fade", effect.stop}}});
    }
    for (const auto& [name, actions] : events.map()) event(name, concat("sounds/events.json: ", name), actions.list());
    for (const char* name : {"MuteBGM", "UnMuteBGM", "MuteOther", "UnMuteOther"})
        event(name, name, {Any::Map{{name, ""}, {"fade", 0.15}}}, true);
    trees.finish();

    for (const auto& [name, place] : soundsUsed(build.source))
        if (!trees.hasEvent(name)) build.report.error(place, concat("there is no sound event \"", name, "\""));
}

}
