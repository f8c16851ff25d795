#include "engine/app/app.h"

#include <unistd.h>

#include <atomic>
#include <chrono>
#include <ctime>

#include "engine/app/machine_clock.h"
#include "engine/app/parts.h"
#include "engine/app/signals.h"
#include "engine/core/faults.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/static.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/sorting.h"
#include "engine/draw/visible.h"
#include "engine/motion/animated.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"

namespace engine {

namespace {
constexpr Seconds kSaveEvery = 30;  // what a crash or a power cut may cost

App* running = nullptr;
int games = 0;
std::vector<std::function<void()>> atEnd;

// Calls from other threads; outlives games, since a thread may answer late. `posting` tells which game they are for.
std::mutex postLock;
std::deque<std::function<void()>> posted;
std::atomic<bool> accepting = false;

App::Parts& parts() {
    if (!running) throw std::logic_error("no game is running");
    return running->parts();
}

struct NoHost : Host {
    std::string callStatic(std::string_view type, std::string_view method, const std::vector<HostArgument>&) override {
        logFault("the host has no ", type, ".", method);
        return "";
    }
    std::string callObject(std::string_view, std::string_view, const std::vector<HostArgument>&) override { return ""; }
    bool hasActivity() const override { return false; }
};

Folders makeFolders(const Setup& setup) {
    Folders folders;
    if (setup.profile.empty()) {
        std::string name = "/tmp/copper-ladle-run-XXXXXX";
        if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder can be made in /tmp");
        folders.persistent = name;
    } else {
        folders.persistent = setup.profile;
    }
    folders.cache = folders.persistent + "/cache";
    folders.streaming = setup.content.empty() ? folders.persistent : setup.content.front();
    files::makeFolders(folders.cache);
    return folders;
}

int64_t machineMilliseconds() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}
int machineOffset(int64_t utcSeconds) {
    const std::time_t moment = utcSeconds;
    std::tm local{};
    localtime_r(&moment, &local);
    return int(local.tm_gmtoff);
}
}

int detail::currentGame() { return games; }
void detail::atGameEnd(std::function<void()> clean) { atEnd.push_back(std::move(clean)); }

App::Parts::Parts(Setup& setup)
    : folders(makeFolders(setup)),
      random(setup.seed),
      decoration(setup.seed + 1),
      preferences(setup.profile.empty() ? "" : setup.profile + "/preferences"),
      resources(setup.content),
      host(setup.host ? std::move(setup.host) : std::make_unique<NoHost>()),
      painter(std::move(setup.painter)),
      afterFirstScene(std::move(setup.afterFirstScene)),
      isProfileTemporary(setup.profile.empty()),
      realTime(setup.realTime) {
    const int64_t now = machineMilliseconds();
    clock.utcMilliseconds = setup.utcMilliseconds ? setup.utcMilliseconds : now;
    aheadOfMachine = clock.utcMilliseconds - now;
    clock.zoneOffset = machineOffset;
    tzset();
    clock.zoneName = tzname[0];  // the standard name, also in summer
}

App::App(Setup setup) {
    if (running) throw std::logic_error("another game is still running");
    ++games;
    parts_ = std::make_unique<Parts>(setup);
    running = this;
    accepting = true;
    parts_->world = std::make_unique<World>();
    device().applicationId = setup.applicationId;
    setSortingLayers(setup.sortingLayers);
    registerEngine(parts_->registry);
    if (setup.classes) setup.classes(parts_->registry);
    for (const auto& hook : setup.beforeFirstScene) guarded("a start-up hook", "", hook);
    if (!setup.firstScene.empty()) parts_->world->load(setup.firstScene, SceneMode::Single);
}

App::~App() {
    quit();
    accepting = false;
    {
        const std::scoped_lock lock(postLock);
        posted.clear();
    }
    parts_->world.reset();
    while (!atEnd.empty()) {  // the end of one static may touch another
        const auto clean = std::move(atEnd.back());
        atEnd.pop_back();
        clean();
    }
    const bool temporary = parts_->isProfileTemporary;
    const std::string folder = parts_->folders.persistent;
    parts_.reset();
    running = nullptr;
    if (temporary) files::removeFolder(folder);
}

App* App::current() { return running; }

void App::step(Seconds real) {
    Parts& p = *parts_;
    if (p.hasQuit) return;
    // 1
    if (takeQuitSignal()) return quit();
    p.clock.advance(real);
    // The machine's own clock also counts the time that it slept, and is set right now and then.
    if (p.realTime) p.clock.utcMilliseconds = machineMilliseconds() + p.aheadOfMachine;
    if (p.paused) return;
    p.input.beginFrame();
    p.clock.beginFrame(real);
    p.mixer.frame(real);
    p.host->step(real);
    std::deque<std::function<void()>> calls;
    {
        const std::scoped_lock lock(postLock);
        calls.swap(posted);
    }
    for (const auto& call : calls) guarded("a posted call", "", call);
    p.web.step();
    p.resources.finishLoads();
    // 2 and 3
    const bool first = !p.afterFirstScene.empty() && p.world->isLoading();
    p.world->changeScenes();
    if (first)
        for (const auto& hook : std::exchange(p.afterFirstScene, {})) guarded("a start-up hook", "", hook);
    p.world->fixedSteps();
    // 4 to 8
    EventSystem::step();
    p.world->firstFrames();
    p.world->frames();
    p.routines.step();
    p.tweens.step(p.clock.delta);
    // 9 to 12
    advanceAnimations(p.clock.delta);
    p.world->lateFrames();
    // Of what they create too, as nothing is drawn without it; an endless chain goes on in the next frame.
    for (int depth = 0; depth < 10; ++depth) p.world->firstFrames();
    layoutAll();
    if (p.painter) drawWorld(*p.painter);
    // 13 and 14
    p.routines.endFrame();
    p.world->endFrame();
    if (p.quitAsked) return quit();
    if (p.realTime && p.clock.realSeconds >= p.lastTimedSave + kSaveEvery) {
        p.lastTimedSave = p.clock.realSeconds;
        p.preferences.save();
    }
}

void App::setFocus(bool focused) {
    if (parts_->hasQuit || parts_->focused == focused) return;
    if (focused && parts_->paused) return;  // told when the pause ends; the window may hear of its focus first
    parts_->focused = focused;
    parts_->world->focus(focused);
}
void App::setPaused(bool paused) {
    if (parts_->hasQuit || parts_->paused == paused) return;
    if (paused) setFocus(false);
    parts_->paused = paused;
    parts_->mixer.setPaused(paused);
    parts_->world->pause(paused);
    if (!paused) setFocus(true);
}
bool App::isPaused() const { return parts_->paused; }

void App::quit() {
    if (parts_->hasQuit || parts_->quitting) return;
    parts_->quitting = true;
    parts_->world->quit();
    parts_->preferences.save();
    parts_->hasQuit = true;
}
bool App::hasQuit() const { return parts_->hasQuit; }

uint64_t App::checksum() const {
    uint64_t sum = 1469598103934665603ull;
    auto add = [&](std::string_view text) {
        for (const char c : text) sum = (sum ^ uint8_t(c)) * 1099511628211ull;
    };
    auto addObject = [&](auto& self, const Object& o) -> void {
        add(o.name());
        const Vec3 at = o.localPosition();
        for (const float part : {at.x, at.y, at.z, o.localScale().x}) add(toText(std::round(part * 1000)));
        add(o.isActive() ? "+" : "-");
        for (const Ref<Object>& child : o.children()) self(self, *child);
    };
    for (const Object* root : parts_->world->roots()) addObject(addObject, *root);
    for (const std::string& key : parts_->preferences.keys()) {
        add(key);
        std::visit([&](const auto& value) { add(toText(value)); }, *parts_->preferences.find(key));
    }
    add(toText(parts_->clock.frame));
    return sum;
}

void quitGame() { parts().quitAsked = true; }
bool followsMachine() { return parts().realTime; }
double machineSeconds() {
    using namespace std::chrono;
    return followsMachine() ? duration<double>(steady_clock::now().time_since_epoch()).count() : clock().realSeconds;
}
bool isQuitting() { return !running || running->parts().quitting; }

void post(std::function<void()> call) {
    if (!accepting) return;
    const std::scoped_lock lock(postLock);
    posted.push_back(std::move(call));
}
void sendFromHost(std::string object, std::string method, std::string text) {
    post([object = std::move(object), method = std::move(method), text = std::move(text)] {
        sendTo(object, method, text);
    });
}

Clock& clock() { return parts().clock; }
Random& random() { return parts().random; }
Random& decoration() { return parts().decoration; }
Registry& registry() { return parts().registry; }
Preferences& preferences() { return parts().preferences; }
Resources& resources() { return parts().resources; }
const Folders& folders() { return parts().folders; }
Device& device() { return parts().device; }
Screen& screen() { return parts().screen; }
void prepareToDraw(const Texture& texture, const Ref<Object>& page) {
    if (!isDrawn()) return;
    texture.preparedFor = page;
    parts().painter->prepare(texture);
}
bool isDrawn() { return bool(parts().painter); }
Input& input() { return parts().input; }
Mixer& mixer() { return parts().mixer; }
Web& web() { return parts().web; }
Host& host() { return *parts().host; }
Tweens& tweens() { return parts().tweens; }
Routines& routines() { return parts().routines; }
World& world() { return *parts().world; }

}
