#include <sndfile.h>

#include <cmath>
#include <cstring>
#include <set>

#include "engine/core/text.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "tools/content/build.h"
#include "tools/content/checks/sounds_used.h"
#include "tools/content/sound/effect.h"
#include "tools/content/sound/sound_trees.h"
#include "tools/content/sound/tune.h"

/// What content/sounds/ holds is told by its README.
namespace content {

using engine::Any;
using engine::concat;

namespace {

constexpr double kLoudness = -17;   // of all clips; how loud each one plays is said by its container
constexpr double kMusicLevel = -7;  // decibels below an effect: it stays in the background

/// A clip to make: its recipe names everything that it depends on.
struct Job {
    std::string name, place;  // of the clip; of its source
    Any recipe;               // of an effect
    std::string tune;         // or of music
    uint32_t seed = 1;
    std::string path() const { return concat(SoundTrees::kRoot, "Clips/", name, tune.empty() ? ".wav" : ".ogg"); }
    std::string key() const {
        return engine::toText(
            engine::hashText(concat(synth::kVersion, tune.empty() ? engine::writeJson(recipe) : tune, seed)));
    }
};

double lengthOf(const std::string& file) {
    SF_INFO info{};
    SNDFILE* in = sf_open(file.c_str(), SFM_READ, &info);
    if (!in) return 0;
    sf_close(in);
    return double(info.frames) / info.samplerate;
}

/// A clip as the bytes of its file.
std::string encode(const synth::Mix& mix, bool music) {
    struct Memory {
        std::string bytes;
        size_t at = 0;
        static Memory& of(void* memory) { return *static_cast<Memory*>(memory); }
    } file;
    SF_VIRTUAL_IO access{};
    access.get_filelen = [](void* memory) { return sf_count_t(Memory::of(memory).bytes.size()); };
    access.tell = [](void* memory) { return sf_count_t(Memory::of(memory).at); };
    access.seek = [](sf_count_t offset, int from, void* memory) {
        auto& [bytes, at] = Memory::of(memory);
        return sf_count_t(at = size_t(offset) + (from == SEEK_CUR ? at : from == SEEK_END ? bytes.size() : 0));
    };
    access.write = [](const void* data, sf_count_t count, void* memory) {
        auto& [bytes, at] = Memory::of(memory);
        bytes.resize(std::max(bytes.size(), at + size_t(count)));
        std::memcpy(&bytes[at], data, size_t(count));
        at += size_t(count);
        return count;
    };

    SF_INFO info{};
    info.samplerate = synth::kRate;
    info.channels = music ? 2 : 1;
    info.format = music ? SF_FORMAT_OGG | SF_FORMAT_VORBIS : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    SNDFILE* out = sf_open_virtual(&access, SFM_WRITE, &info, &file);
    if (!out) throw std::runtime_error(sf_strerror(nullptr));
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
    return std::move(file.bytes);
}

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
    Any::Map untouched = now;
    for (const Job* job : todo) untouched.erase(job->name);
    engine::files::replace(notes, engine::writeJson(std::move(untouched)));  // a clip counts when its note follows it
    std::vector<std::string> faults(todo.size());
    spread(todo.size(), [&](size_t k) {
        const Job& job = *todo[k];
        std::string clip;
        try {
            synth::Mix mix = job.tune.empty() ? playEffect(job.recipe, job.seed) : playTune(job.tune, job.seed);
            mix.level(kLoudness);
            clip = encode(mix, !job.tune.empty());
        } catch (const std::exception& error) { faults[k] = error.what(); }
        if (faults[k].empty()) build.write(job.path(), clip);
    });
    for (size_t k = 0; k < todo.size(); ++k)
        if (!faults[k].empty()) {
            build.report.error(todo[k]->place, faults[k]);
            now.erase(todo[k]->name);
        }
    engine::files::replace(notes, engine::writeJson(std::move(now)));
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

    SoundTrees trees(build);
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
        Any::Map play = trees.action(Any::Map{{"Play", effect.name}});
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

    for (const auto& [name, place] : soundsUsed(build))
        if (!trees.events().contains(name)) build.report.error(place, concat("there is no sound event \"", name, "\""));
    for (const std::string& name : soundsNeverNamed(build.source, trees.events()))
        build.report.error("sounds", concat("nothing plays \"", name, "\": no code, table or template names it"));
}

}
