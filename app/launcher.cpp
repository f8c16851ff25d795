#include "app/launcher.h"

#include <sys/resource.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "app/profile.h"
#include "backstage/card_stage.h"
#include "backstage/local_host.h"
#include "engine/app/parts.h"
#include "engine/app/signals.h"
#include "engine/app/window.h"
#include "engine/core/faults.h"
#include "engine/data/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/engine.h"
#include "engine/net/request.h"
#include "engine/scene/template.h"
#include "game/config/config.h"
#include "game/config/tables/general.h"
#include "game/config/tables/kitchen.h"
#include "game/config/tables/levels.h"
#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/devtools/cheats/developer_popups.h"
#include "game/level/states/c_input_event.h"
#include "game/services/analytics/brightmoor_setting_asset.h"
#include "game/services/service_setting_asset.h"
#include "game/shell/game_launch.h"
#include "game/shell/p_base.h"
#include "game/shell/page_failure.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

constexpr const char* kHelp = R"(Copper Ladle, a cooking game

  copper-ladle [switches]

  --headless           no window and no sound
  --seconds N          plays N seconds of game time as fast as it can, tells how it went and ends;
                       fails when no page was reached or an exception was logged
  --seed N             the same number gives the same play
  --profile FOLDER     where the player's data and the log lie (default: ~/.local/share/copper-ladle)
  --now TIME           the date to begin at, "2026-12-24" or "2026-12-24 18:30:00" (UTC)
  --screenshot FILE    with --seconds: writes the last picture as PNG
  --size WxH           size of the window or the screenshot (default 1280x720)
  --page NAME          begins on this page: Main, P001_Chef
  --popup CLASS        opens this popup as soon as the page stands
  --level ID           begins in this level, 5011 for example
  --cheats             shows the developers' tools
  --autoplay           with --level: the robots play it, with --cheats on; --seconds tells the result
  --language NAME      of the device: English, German, ChineseTraditional
  --content FOLDER     other packaged resources than those beside the program
  --verbose            prints the whole log, not only faults
  --help               this text
)";

[[noreturn]] void refuse(std::string_view name, std::string_view wanted, const std::string& given) {
    throw std::runtime_error(engine::concat(name, " wants ", wanted, ", not \"", given, "\""));
}

int64_t readTime(const std::string& text) {
    engine::Date date;
    std::sscanf(text.c_str(), "%4d-%2d-%2d%*1[ T]%2d:%2d:%2d", &date.year, &date.month, &date.day, &date.hour,
                &date.minute, &date.second);
    const int64_t seconds = engine::secondsOf(date);
    // Only a date that exists reads the same when it is written again.
    for (const char* form : {"yyyy-MM-dd", "yyyy-MM-dd HH:mm", "yyyy-MM-dd HH:mm:ss", "yyyy-MM-ddTHH:mm:ss"})
        if (seconds > 0 && engine::formatDate(engine::dateOf(seconds), form) == text) return seconds * 1000;
    refuse("--now", "a date after 1970 like 2026-12-24 or \"2026-12-24 18:30:00\"", text);
}

double readSeconds(const std::string& text) {
    const double seconds = engine::tryParseDouble(text).value_or(-1);
    if (!(seconds >= 0 && seconds <= 1e9)) refuse("--seconds", "a number from 0 to 1000000000", text);
    return seconds;
}

uint64_t readSeed(const std::string& text) {
    const auto seed = engine::tryParseInt64(text);
    if (!seed) refuse("--seed", "a whole number", text);
    return uint64_t(*seed);
}

std::pair<int, int> readSize(const std::string& text) {
    const std::vector<std::string> sides = engine::split(text, "x");
    const auto side = [&](size_t index) {
        const int pixels = sides.size() == 2 ? engine::tryParseInt(sides[index]).value_or(0) : 0;
        if (pixels < 16 || pixels > 8192) refuse("--size", "a size like 1280x720, each side from 16 to 8192", text);
        return pixels;
    };
    return {side(0), side(1)};
}

engine::SystemLanguage readLanguage(const std::string& name) {
    const auto value = engine::enumNames<engine::SystemLanguage>().valueOf(name);
    if (!value) refuse("--language", "a name like German", name);
    return engine::SystemLanguage(*value);
}

std::string contentBesideProgram() {
    return (std::filesystem::canonical("/proc/self/exe").parent_path() / "content").string();
}

/// What a phone and the internet would give the game.
void surround(backstage::LocalHost& host, bool isRepeatable) {
    engine::web().isSteady = isRepeatable;
    if (!isRepeatable) backstage::LocalHost::describeDevice();
    const auto settings = ServiceSettingAsset::Instance();
    if (!settings->runLocalServices) return;
    host.serve(settings->localServicesHost, {.folder = engine::folders().persistent,
                                             .files = engine::folders().streaming,
                                             .version = engine::device().applicationVersion,
                                             .analyticsKey = BrightmoorSettingAsset::Instance()->appKey,
                                             .saveKey = settings->Akey,
                                             .saveVector = settings->Aiv});
}

/// The host's cards in the player's language.
std::string translateCard(const std::string& english) {
    const LocaleTemplate* row = LocaleTemplateByte::Tem({"Card: " + english});
    return row ? row->text : english;
}

void openPopup(const std::string& name) {
    using namespace PopupWindow;
    const auto* type = engine::registry().find(name);
    const auto popup = type ? engine::as<PopupWindowBase>(PopupWindowFactory::Create(*type->info)) : nullptr;
    if (popup)
        popup->Show("", true, "Common_PopupNormal");
    else
        engine::logFault("--popup: ", name, " cannot be opened");
}

/// The robots enter their level from the map, as they do after a tap on the hidden button.
void prepareAutoplay(int levelId) {
    *GameLaunchPrefab::begin = {"Main", ""};
    engine::sceneLoaded().add([levelId, isDue = std::make_shared<bool>(true)](const std::string&, engine::SceneMode) {
        if (!engine::findFirst<PBase>() || !std::exchange(*isDue, false)) return;
        if (const auto level = IslandMan::getInstance()->getLevelConfig(levelId))
            AutoplayLevelsMan::getInstance()->playLevel(*level);
        else
            engine::logFault("there is no level ", levelId);
    });
}

/// Where developers want to begin, and in which language.
void prepareBegin(const LaunchOptions& options) {
    *GameLaunchPrefab::begin = {options.page, options.level};
    *Config::s_isOpenCheatSystem = options.cheats || options.autoplay;
    if (options.autoplay) prepareAutoplay(engine::tryParseInt(options.level).value_or(0));
    if (options.language) engine::device().language = *options.language;
    if (options.popup.empty()) return;
    engine::sceneLoaded().add([popup = options.popup](const std::string&, engine::SceneMode) {
        if (engine::findFirst<PBase>()) engine::delay(0.3, [popup] { openPopup(popup); });
    });
}

/// The level that closes the world has a row like any other, but nothing to cook.
bool isPlayable(const std::string& levelId) {
    const LevelConfigTemplate* level = LevelConfigTemplateByte::Tem({levelId});
    return level && std::ranges::count(FoodConfigTemplateByte::Lis(), level->mapId, &FoodConfigTemplate::mapId) > 0;
}

/// Throws where the player would face a black picture or a loading bar for good.
void checkBegin(const LaunchOptions& options) {
    const bool isBundled = engine::resources().exists<engine::TextAsset>("ResourcesManifest.cfg");
    for (const std::string_view scene : {"LaunchScene", "Loading", "MiddleLaunchScene", "Main", "P001_Chef"})
        if ((!isBundled || scene == "LaunchScene") && !engine::load<engine::Template>(engine::concat(scene, ".scene")))
            throw std::runtime_error(engine::concat("the scene ", scene, " is missing or damaged in ",
                                                    engine::folders().streaming,
                                                    " (delete that folder, and ./play makes it anew)"));
    if (!options.page.empty() && options.page != "Main" && options.page != "P001_Chef")
        refuse("--page", "Main or P001_Chef", options.page);
    using Factory = PopupWindow::PopupWindowFactory;
    if (!options.popup.empty() && std::ranges::count(Factory::Register(), options.popup, &Factory::Row::popup) == 0)
        refuse("--popup", "the class of a popup, like PopupBackpack", options.popup);
    if (isDeveloperPopup(options.popup) && !options.cheats)
        throw std::runtime_error(engine::concat("--popup ", options.popup, " wants --cheats too"));
    if (!options.level.empty() && !isPlayable(options.level))
        refuse("--level", "the id of a level that has a kitchen, like 5011", options.level);
}

/// What decides whether a timed run has passed.
struct Outcome {
    bool hasReachedPage = false;
    int exceptions = 0;
    std::optional<LevelResult> level;  ///< the last that ended

    void watch() {
        engine::listenToLog(
            [this](const engine::LogLine& line) { exceptions += line.level == engine::LogLevel::Exception; });
        engine::sceneLoaded().add([this](const std::string&, engine::SceneMode) {
            if (!engine::findFirst<PBase>()) return;
            hasReachedPage = true;
            subscribe({on<LEVEL_RESULT_SETTLED>(this, &Outcome::onLevelResult)});
        });
    }
    void onLevelResult(const CInputEvent& event) { level = event.result; }
    void tellLevel(const std::string& id) const {
        if (!level)
            std::printf("level %s is not over yet\n", id.c_str());
        else
            std::printf("level %s is %s with %d of %d\n", level->levelId.c_str(), level->isSuccess ? "won" : "lost",
                        level->totalScore, level->needScore);
    }
    void check() const {
        if (exceptions > 0) throw std::runtime_error(engine::concat("exceptions were logged: ", exceptions));
        if (!hasReachedPage) throw std::runtime_error("the time was over before any page was reached");
    }
};

/// Files that the content tool made anew are seen in the running game: pictures at once, templates when they are used
/// next.
class ContentWatch : public engine::Component {
protected:
    void onAwake() override {
        repeat(
            "watch",
            [] {
                if (const int changed = engine::resources().reload())
                    engine::logInfo(changed, " changed files are in use");
            },
            1, 1);
    }
};

/// In real time, without a window.
void runUnseen(engine::App& app) {
    using Clock = std::chrono::steady_clock;
    for (auto last = Clock::now(); !app.hasQuit();) {
        std::this_thread::sleep_until(last + std::chrono::milliseconds(16));
        const auto before = std::exchange(last, Clock::now());
        app.step(std::chrono::duration<double>(last - before).count());
    }
}

/// Steps as fast as it can, and tells how it went.
void run(engine::App& app, double gameSeconds) {
    using Clock = std::chrono::steady_clock;
    const auto passed = [](Clock::time_point since) {
        return std::chrono::duration<double>(Clock::now() - since).count();
    };
    const auto start = Clock::now();
    double longest = 0;
    for (int64_t left = std::llround(gameSeconds * 60); left > 0 && !app.hasQuit(); --left) {
        const auto frame = Clock::now();
        app.step();
        longest = std::max(longest, passed(frame));
    }
    const double seconds = passed(start);
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    std::printf("%lld frames in %.2f s, the longest in %.0f ms, %ld MB at most, checksum %016llx\n",
                static_cast<long long>(engine::clock().frame), seconds, longest * 1000, usage.ru_maxrss / 1024,
                static_cast<unsigned long long>(app.checksum()));
}

}

LaunchOptions LaunchOptions::read(const std::vector<std::string>& words) {
    LaunchOptions options;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string& name = words[i];
        auto value = [&]() -> const std::string& {
            if (i + 1 == words.size() || words[i + 1].empty())
                throw std::runtime_error(name + " needs a value; see --help");
            return words[++i];
        };
        if (name == "--headless")
            options.headless = true;
        else if (name == "--help")
            options.help = true;
        else if (name == "--verbose")
            options.verbose = true;
        else if (name == "--cheats")
            options.cheats = true;
        else if (name == "--autoplay")
            options.autoplay = true;
        else if (name == "--seconds")
            options.seconds = readSeconds(value());
        else if (name == "--seed")
            options.seed = readSeed(value());
        else if (name == "--profile")
            options.profile = value();
        else if (name == "--content")
            options.content = value();
        else if (name == "--now")
            options.utcMilliseconds = readTime(value());
        else if (name == "--screenshot")
            options.screenshot = value();
        else if (name == "--page")
            options.page = value();
        else if (name == "--popup")
            options.popup = value();
        else if (name == "--level")
            options.level = value();
        else if (name == "--language")
            options.language = readLanguage(value());
        else if (name == "--size")
            std::tie(options.width, options.height) = readSize(value());
        else
            throw std::runtime_error("there is no switch " + name + "; see --help");
    }
    if (options.autoplay && options.level.empty()) throw std::runtime_error("--autoplay needs --level; see --help");
    return options;
}

engine::Setup gameSetup(const LaunchOptions& options) {
    engine::Setup setup = baseSetup();
    setup.profile = options.profile.empty() ? Profile::defaultFolder() : options.profile;
    setup.content = {options.content.empty() ? contentBesideProgram() : options.content};
    const bool isRepeatable = options.seconds.has_value(), isPlayed = !isRepeatable && !options.headless;
    auto host = std::make_unique<backstage::LocalHost>(isPlayed ? std::make_unique<backstage::CardStage>(translateCard)
                                                                : nullptr);
    setup.beforeFirstScene = {[host = host.get(), isRepeatable] { surround(*host, isRepeatable); }, &start::prepare,
                              [options] { prepareBegin(options); }};
    setup.firstScene = "LaunchScene";
    setup.host = std::move(host);
    setup.seed = options.seed;
    setup.utcMilliseconds = options.utcMilliseconds;
    setup.realTime = !options.seconds;
    return setup;
}

int launch(const std::vector<std::string>& words) {
    const LaunchOptions options = LaunchOptions::read(words);
    if (options.help) {
        std::fputs(kHelp, stdout);
        return 0;
    }
    engine::Setup setup = gameSetup(options);
    if (!engine::files::isFolder(setup.content[0]))
        throw std::runtime_error("the game's resources are missing: " + setup.content[0] + " (./play builds them)");
    const Profile profile(setup.profile, options.verbose);
    engine::quitOnSignals();
    Outcome outcome;
    setup.beforeFirstScene.insert(setup.beforeFirstScene.begin(), [&outcome] { outcome.watch(); });

    std::unique_ptr<engine::Window> window;
    const bool isWatched = !options.headless && !options.seconds;
    if (isWatched || !options.screenshot.empty()) {
        engine::Window::Options form;
        form.title = "Copper Ladle";
        form.width = options.width;
        form.height = options.height;
        form.offscreen = !isWatched;
        form.sound = isWatched;
        window = std::make_unique<engine::Window>(form);
    }
    std::unique_ptr<engine::Painter> painter = window ? window->painter() : nullptr;
    if (!options.seconds) setup.painter = std::move(painter);
    engine::App app(std::move(setup));
    checkBegin(options);
    if (window) window->pump(app);  // the first page already has the window's shape
    if (options.seconds) {
        run(app, *options.seconds);
        if (options.autoplay) outcome.tellLevel(options.level);
        if (!options.screenshot.empty() && !app.hasQuit()) {
            app.parts().painter = std::move(painter);  // only the last frame is worth drawing
            if (!engine::writePng(options.screenshot, engine::renderToPixels(options.width, options.height)))
                throw std::runtime_error("the screenshot cannot be written: " + options.screenshot);
        }
    } else if (window) {
        const auto watch = engine::create("ContentWatch");
        watch->add<ContentWatch>();
        engine::keep(watch);
        window->run(app);
    } else {
        runUnseen(app);
    }
    app.quit();
    if (!pageFailure().empty())
        throw std::runtime_error(
            engine::concat(pageFailure(), " (delete ", engine::folders().streaming, ", and ./play makes it anew)"));
    if (options.seconds) outcome.check();
    return engine::preferences().hasFailed() ? 1 : 0;
}

}
