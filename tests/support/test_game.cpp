#include "tests/support/test_game.h"

#include <filesystem>

#include "engine/audio/clip.h"
#include "engine/data/files.h"
#include "engine/data/resources.h"
#include "engine/draw/screen.h"
#include "engine/net/request.h"
#include "game/foundation/input/input_manager.h"
#include "game/game.h"
#include "game/services/analytics/brightmoor_setting_asset.h"
#include "game/services/service_setting_asset.h"
#include "game/shell/game_launch.h"
#include "game/shell/loading_scene.h"
#include "game/shell/middle_loading_scene.h"
#include "game/shell/p_base.h"
#include "game/tutorials/level/fte_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/events/test_events.h"

using namespace zr;
using PopupWindow::PopupWindowBase;

namespace {
constexpr const char* kClockFile = "test-clock";

void copyFolder(const std::string& from, const std::string& to) {
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
}

/// No save could say this: the idle hints never count as finished.
void skipLessons(const std::string& scene, engine::SceneMode) {
    if (scene == GameUtil::GetPageName(PageNumber::P001)) FTEMan::getInstance()->_fteConfigList.clear();
}

/// Music becomes silence of the same length.
std::unique_ptr<engine::Asset> readSoundWithoutMusic(const std::string& file) {
    constexpr int kMusicSeconds = 8, kRate = 1000;
    auto clip = engine::SoundClip::read(file, false);
    if (!clip || clip->length() <= kMusicSeconds) return clip;
    const std::vector<int16_t> silence(size_t(clip->length() * kRate));
    return engine::SoundClip::of(std::make_shared<engine::Samples>(kRate, 1, silence));
}

/// Decoding music, which no test hears, would be a good part of a launch.
void decodeLess() {
    engine::resources().addReader(engine::typeInfo<engine::SoundClip>(), {".wav", ".ogg"}, readSoundWithoutMusic);
}
}

TestGame::TestGame(Options options) : options_(std::move(options)), profile_(std::make_unique<TestFolder>()) {
    if (!options_.save.empty()) {
        copyFolder(options_.save, *profile_);
        options_.utcMilliseconds = std::stoll(engine::files::read(*profile_ / kClockFile).value());
    }
    start();
}
TestGame::~TestGame() = default;

void TestGame::start() {
    if (!std::filesystem::exists(options_.content + "/LaunchScene.scene"))
        throw std::runtime_error("the content is not built: " + options_.content);
    auto host = std::make_unique<backstage::LocalHost>();
    host_ = host.get();
    host_->advertsReady = false;  // until a test asks for them: see TestAdverts
    engine_ = std::make_unique<TestEngine>(TestEngine::Options{.classes = registerGame,
                                                               .content = {options_.content},
                                                               .profile = *profile_,
                                                               .host = std::move(host),
                                                               .utcMilliseconds = options_.utcMilliseconds,
                                                               .seed = options_.seed});
    if (!decodesAsPlayed) decodeLess();
    engine::screen().windowWidth = options_.windowWidth;
    engine::screen().windowHeight = options_.windowHeight;
    engine::screen().latch();
    engine::device().language = options_.language;
    const auto settings = ServiceSettingAsset::Instance();
    if (options_.online) {
        engine::web().isSteady = true;
        host_->serve(settings->localServicesHost, {.version = engine::device().applicationVersion,
                                                   .analyticsKey = BrightmoorSettingAsset::Instance()->appKey,
                                                   .saveKey = settings->Akey,
                                                   .saveVector = settings->Aiv});
        TestEvents::serve();
    } else {
        engine::web().script = [](const engine::WebQuery&) {
            return engine::Web::Scripted{.answer = {.networkError = true, .error = "offline"}};
        };
    }
    start::prepare();
    *GameLaunchPrefab::begin = {options_.page, options_.level};
    if (!options_.lessons) engine::sceneLoaded().add(skipLessons);
    if (options_.prepare) options_.prepare();
    if (options_.attend) options_.attend();
    engine::loadScene("LaunchScene");
    if (options_.launched) waitForPage();
}

void TestGame::restart(std::function<void()> prepare) {
    if (lastWritten_) return kill(std::move(prepare));
    options_.utcMilliseconds = engine::clock().utcMilliseconds;
    options_.prepare = std::move(prepare);
    engine_.reset();
    start();
}

void TestGame::die() {
    lastWritten_ = std::make_unique<TestFolder>();
    copyFolder(*profile_, *lastWritten_);
}

void TestGame::kill(std::function<void()> prepare) {
    if (!lastWritten_) die();  // quitting would still write
    options_.utcMilliseconds = engine::clock().utcMilliseconds;
    options_.prepare = std::move(prepare);
    engine_.reset();
    profile_ = std::move(lastWritten_);
    start();
}

void TestGame::keepSave(const std::string& folder) const {
    engine::files::makeFolders(folder);
    copyFolder(*profile_, folder);
    engine::files::write(folder + "/" + kClockFile, engine::toText(engine::clock().utcMilliseconds));
}

// Pages

std::string TestGame::page() {
    const auto controller = engine::findFirst<PBase>();
    return controller ? GameUtil::GetPageName(controller->GetPageNum()) : "";
}
void TestGame::waitForPage(engine::Seconds limit) { until(isIdle, limit); }
bool TestGame::isIdle() {
    const auto controller = engine::findFirst<PBase>();
    if (!controller || *VestaGameLaunch::s_FirstGameLaunch || controller->isRepeating("OnIsLoadingCheck")) return false;
    return !*LoadingScene::IsLoading && !*MiddleLoadingScene::IsLoading && !*MiddleLoadingScene::IsLaunchScene &&
           InputManager::GetTouchEnable() && PBase::IsSceneTouchEable();
}
void TestGame::expectIdle() { until(isIdle, 10); }

// The player

bool TestGame::isOpen(const std::string& popup) {
    return std::ranges::any_of(PopupWindowBase::GetOpenedWind(), [&](const auto& window) {
        return window && window->Name() == popup && window->GetState() == PopupWindowBase::WindowState::ShowComplete;
    });
}
void TestGame::tap(const std::string& path) {
    const auto top = PopupWindowBase::getTopWindow();
    const auto inside = top ? top->object()->find(path) : nullptr;
    if (inside)
        engine_->tap(inside);
    else
        engine_->tap(path);
}
