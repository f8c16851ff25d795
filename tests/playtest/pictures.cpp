#include <set>

#include "engine/app/parts.h"
#include "engine/app/window.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/texture.h"
#include "game/sound/tree/tree_assets.h"
#include "game/sound/ts_sound_script.h"
#include "tests/playtest/command.h"
#include "tests/playtest/jobs.h"
#include "tests/playtest/screen_check.h"
#include "tests/playtest/tour.h"
#include "tests/playtest/variants.h"
#include "tests/playtest/watch.h"

namespace playtest {

namespace {

using engine::Any;
using engine::concat;
using engine::Pixels;

std::map<std::string, const Tour*>& tours() {
    static std::map<std::string, const Tour*> all;
    return all;
}

/// Lends the game a painter for single frames: drawing them all would take most of the time.
class Photographer {
public:
    explicit Photographer(const Variant& variant)
        : window_({.width = variant.width, .height = variant.height, .offscreen = true}), painter_(window_.painter()) {}

    Pixels take() {
        auto& painter = engine::App::current()->parts().painter;
        painter.swap(painter_);
        const auto paint = [] {
            return engine::renderToPixels(engine::screen().windowWidth, engine::screen().windowHeight);
        };
        paint();  // texts are sharp from their second picture at one size on
        const Pixels pixels = paint();
        painter.swap(painter_);
        return pixels;
    }

private:
    engine::Window window_;
    std::unique_ptr<engine::Painter> painter_;
};

/// Hears which sound events play something; the others stay in `silent`.
struct Ear {
    Ear() {
        using namespace TSLibraryVestaSound;
        for (const auto& event : TSSoundResources::instance()->mEventListAsset->soundEventList)
            if (event->referenceEvent && std::ranges::any_of(event->referenceEvent->elementList, [](auto& action) {
                    return action.executeSoundType == ExecuteSoundType::Play;
                }))
                silent.insert(event->name());
    }
    void listen() {
        const auto driver = TSLibraryVestaSound::TSSoundScript::Instance();
        std::erase_if(silent, [&](auto& event) { return driver && !driver->GetAudioSourceByEventName(event).empty(); });
    }
    std::set<std::string> silent;
};

/// Returns the files that it wrote, and the sounds that were not heard; an empty `folder` only checks.
Any play(const Tour& tour, const Variant& variant, uint64_t seed, const std::string& folder) {
    std::optional<Photographer> photographer;
    if (!folder.empty()) photographer.emplace(variant);
    TestGame::Options start = variant.of(tour.start);
    start.seed = seed;
    TestGame game(start);
    Flashes flashes;
    Ear ear;
    if (&variant == kVariants)  // they are the same in all
        game.engine().onStep = [&] {
            ear.listen();
            for (const std::string& fault : flashes.look()) ADD_FAILURE() << fault;
        };
    Watch watch;
    Any::List files;
    tour.play(game, [&](const std::string& name) {
        watch.look();
        for (const std::string& fault : screenFaults()) ADD_FAILURE() << name << ": " << fault;
        if (!photographer) return;
        const std::string file =
            concat(folder, "/", name, &variant == kVariants ? "" : concat("-", variant.name), ".png");
        if (!engine::writePng(file, photographer->take())) throw std::runtime_error(file + " cannot be written");
        files.push_back(file);
    });
    watch.comeToRest(game);
    return Any::Map{{"files", std::move(files)}, {"silent", Any::List(ear.silent.begin(), ear.silent.end())}};
}

/// The sounds that no tour lets a player hear.
std::set<std::string> neverHeard(const std::vector<Outcome>& outcomes) {
    std::map<std::string, size_t> silentTours;
    size_t tours = 0;
    for (const Outcome& outcome : outcomes) {
        if (outcome.result.isNone()) continue;
        ++tours;
        for (const Any& event : outcome.result["silent"].list()) ++silentTours[event.get<std::string>()];
    }
    std::set<std::string> events;
    for (const auto& [event, count] : silentTours)
        if (count == tours) events.insert(event);
    return events;
}

void writeContactSheet(const std::vector<std::string>& files, const std::string& sheetFile) {
    constexpr int kWidth = 384, kHeight = 216, kGap = 6;
    const int count = int(files.size()), columns = int(std::ceil(std::sqrt(count)));
    Pixels sheet(columns * (kWidth + kGap), (count + columns - 1) / columns * (kHeight + kGap));
    for (int i = 0; i < count; ++i) {
        const Pixels whole = engine::decodePicture(engine::files::read(files[i]).value()).value();
        const float scale = std::min(float(kWidth) / float(whole.width), float(kHeight) / float(whole.height));
        const Pixels small = whole.scaledTo(int(float(whole.width) * scale), int(float(whole.height) * scale));
        for (int y = 0; y < small.height; ++y)
            std::copy_n(small.at(0, y), small.width * 4,
                        sheet.at(i % columns * (kWidth + kGap), i / columns * (kHeight + kGap) + y));
    }
    if (!engine::writePng(sheetFile, sheet)) throw std::runtime_error(sheetFile + " cannot be written");
}

}

Tour::Tour(std::string name, TestGame::Options start, Play play) : start(std::move(start)), play(std::move(play)) {
    if (!tours().try_emplace(name, this).second) throw std::logic_error("two tours are called " + name);
}

int pictures(const std::vector<std::string>& words) {
    const Arguments arguments(words, {"--tour", "--variant"});
    if (arguments.plain().size() != 1) throw std::runtime_error("pictures wants one folder to write into");
    const std::string folder = arguments.plain()[0], onlyVariant = arguments.text("--variant");
    const uint64_t seed = arguments.seed();
    engine::files::makeFolders(folder);

    std::vector<Job> jobs;
    for (const Variant& variant : kVariants) {
        if (!onlyVariant.empty() && variant.name != onlyVariant) continue;
        const std::string into = !onlyVariant.empty() || &variant == kVariants ? folder : "";
        for (const auto& [name, tour] : tours())
            if (name.starts_with(arguments.text("--tour")))
                jobs.push_back(
                    {concat("pictures ", folder, " --tour ", name, " --variant ", variant.name, " --seed ", seed),
                     [&variant, tour = tour, seed, into] { return play(*tour, variant, seed, into); }});
    }
    if (jobs.empty()) throw std::runtime_error("there is no such tour or variant");

    std::vector<Outcome> outcomes = runJobs(jobs);
    std::vector<std::string> files;
    for (const Outcome& outcome : outcomes)
        for (const Any& file : outcome.result["files"].list()) files.push_back(file.get<std::string>());
    if (!files.empty()) writeContactSheet(files, folder + "/contact-sheet.png");
    if (arguments.text("--tour").empty() && (onlyVariant.empty() || onlyVariant == kVariants[0].name))
        for (const std::string& event : neverHeard(outcomes)) {
            std::printf("FAILED: no tour lets \"%s\" be heard\n", event.c_str());
            outcomes.push_back({.result = {}, .failures = {event}});
        }
    return conclude(concat(files.size(), " pictures in ", folder, "; tours"), outcomes);
}

}
