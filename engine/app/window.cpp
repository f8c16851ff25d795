#include "engine/app/window.h"

#include <SDL.h>
#include <malloc.h>

#include "engine/app/app.h"
#include "engine/audio/mixer.h"
#include "engine/core/faults.h"
#include "engine/data/preferences.h"
#include "engine/draw/screen.h"
#include "engine/draw/sdl_painter.h"
#include "engine/ui/input.h"

namespace engine {

namespace {
/// Xlib allows no return from here, and no further use of the display: the game saves as it does for a pause.
[[noreturn]] int onDisplayLost(void*) {
    logFault("the display is gone");
    if (App* app = App::current(); app && !app->hasQuit()) {
        app->setPaused(true);
        preferences().save();
    }
    std::_Exit(1);
}

/// Left alone, Xlib ends the process unsaved. Other kinds of display send a quit event.
void watchDisplay() {
    if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return;
    using Handler = int (*)(void*);
    void* xlib = SDL_LoadObject("libX11.so.6");
    if (void* setHandler = xlib ? SDL_LoadFunction(xlib, "XSetIOErrorHandler") : nullptr)
        reinterpret_cast<Handler (*)(Handler)>(setHandler)(&onDisplayLost);
}
}

struct Window::Impl {
    SDL_Window* window = nullptr;
    SDL_AudioDeviceID sound = 0;
    bool offscreen = false, wantsSound = false;
    std::vector<std::pair<SDL_FingerID, int>> fingers;  // the device's numbers are any, the game's count from 0
    static constexpr SDL_FingerID kMouse = -1;

    int fingerOf(SDL_FingerID device) {
        const auto known = std::ranges::find(fingers, device, &std::pair<SDL_FingerID, int>::first);
        if (known != fingers.end()) return known->second;
        int number = 0;
        while (std::ranges::find(fingers, number, &std::pair<SDL_FingerID, int>::second) != fingers.end()) ++number;
        fingers.emplace_back(device, number);
        return number;
    }
    void release(SDL_FingerID device) {
        input().release(fingerOf(device));
        std::erase_if(fingers, [&](auto& finger) { return finger.first == device; });
    }
    bool isDown(SDL_FingerID device) const {
        return std::ranges::find(fingers, device, &std::pair<SDL_FingerID, int>::first) != fingers.end();
    }

    void measure() {
        Screen& s = screen();
        SDL_GetWindowSize(window, &s.windowWidth, &s.windowHeight);
        if (SDL_GetDisplayDPI(std::max(0, SDL_GetWindowDisplayIndex(window)), &s.dpi, nullptr, nullptr)) s.dpi = 0;
    }

    void openSound() {
        if (!wantsSound || sound) return;
        wantsSound = false;  // once: a machine without a sound card stays silent
        SDL_AudioSpec wanted{};
        wanted.freq = Mixer::kRate;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 2;
        wanted.samples = 1024;
        wanted.userdata = &mixer();
        wanted.callback = [](void* mixer, Uint8* stream, int bytes) {
            static_cast<Mixer*>(mixer)->render(reinterpret_cast<float*>(stream), bytes / int(2 * sizeof(float)));
        };
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
            sound = SDL_OpenAudioDevice(/*device=*/nullptr, /*iscapture=*/0, &wanted, /*obtained=*/nullptr,
                                        /*allowed_changes=*/0);
        if (!sound) return logInfo("no sound: ", SDL_GetError());
        mixer().setDevice(true);
        SDL_PauseAudioDevice(sound, 0);
    }
    void closeSound() {
        if (!sound) return;
        SDL_CloseAudioDevice(sound);  // waits for a running callback
        sound = 0;
        if (App::current()) mixer().setDevice(false);
    }

    static std::optional<Key> keyOf(SDL_Keycode code) {
        switch (code) {
            case SDLK_ESCAPE:
            case SDLK_AC_BACK: return Key::Escape;
            case SDLK_MENU:
            case SDLK_APPLICATION: return Key::Menu;
            case SDLK_f: return Key::F;
            case SDLK_BACKSPACE: return Key::Erase;
            case SDLK_RETURN:
            case SDLK_KP_ENTER: return Key::Enter;
            default: return std::nullopt;
        }
    }
    static void takeKey(const SDL_KeyboardEvent& event) {
        const std::optional<Key> key = keyOf(event.keysym.sym);
        if (!key) return;
        if (event.type == SDL_KEYUP)
            input().releaseKey(*key);
        else if (!event.repeat || key == Key::Erase)
            input().key(*key);
    }

    void take(const SDL_Event& event, App& app) {
        auto inWindow = [&](float x, float y) {  // fingers are told as shares of the window
            return screen().fromWindow({x * float(screen().windowWidth), y * float(screen().windowHeight)});
        };
        switch (event.type) {
            case SDL_QUIT: app.quit(); break;
            case SDL_MOUSEBUTTONDOWN:
                if (event.button.button == SDL_BUTTON_LEFT)
                    input().press(fingerOf(kMouse),
                                  screen().fromWindow({float(event.button.x), float(event.button.y)}));
                break;
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_LEFT && isDown(kMouse)) release(kMouse);
                break;
            case SDL_MOUSEMOTION: {
                const Vec2 at = screen().fromWindow({float(event.motion.x), float(event.motion.y)});
                if (isDown(kMouse))
                    input().move(fingerOf(kMouse), at);
                else
                    input().hover(at);
                break;
            }
            case SDL_FINGERDOWN:
                input().press(fingerOf(event.tfinger.fingerId), inWindow(event.tfinger.x, event.tfinger.y));
                break;
            case SDL_FINGERMOTION:
                if (isDown(event.tfinger.fingerId))
                    input().move(fingerOf(event.tfinger.fingerId), inWindow(event.tfinger.x, event.tfinger.y));
                break;
            case SDL_FINGERUP:
                if (isDown(event.tfinger.fingerId)) release(event.tfinger.fingerId);
                break;
            case SDL_KEYDOWN:
            case SDL_KEYUP: takeKey(event.key); break;
            case SDL_TEXTINPUT: input().type(event.text.text); break;
            case SDL_WINDOWEVENT: windowEvent(event.window.event, app); break;
            default: break;
        }
    }

    void windowEvent(int kind, App& app) {
        switch (kind) {
            case SDL_WINDOWEVENT_FOCUS_GAINED: app.setFocus(true); break;
            case SDL_WINDOWEVENT_FOCUS_LOST:
                input().cancel();  // the release would be told to another window
                fingers.clear();
                app.setFocus(false);
                break;
            case SDL_WINDOWEVENT_MINIMIZED:
            case SDL_WINDOWEVENT_HIDDEN: app.setPaused(true); break;
            case SDL_WINDOWEVENT_RESTORED:
            case SDL_WINDOWEVENT_SHOWN: app.setPaused(false); break;
            default: break;
        }
    }
};

Window::Window(const Options& options) : impl_(std::make_unique<Impl>()) {
    // Pictures get pages of their own, which go back to the system with them. By default the heap soon keeps them all.
    mallopt(M_MMAP_THRESHOLD, 512 * 1024);
    impl_->offscreen = options.offscreen;
    impl_->wantsSound = options.sound && !options.offscreen;
    if (options.offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is told once
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // see "signals.h"
    if (SDL_Init(SDL_INIT_VIDEO)) throw std::runtime_error(concat("no screen: ", SDL_GetError()));
    // Without a display SDL falls back to one that nobody sees; only those who name it want that.
    if (!options.offscreen && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" &&
        !std::getenv("SDL_VIDEODRIVER")) {
        SDL_Quit();
        throw std::runtime_error("there is no display to open a window on");
    }
    const Uint32 flags = options.offscreen ? SDL_WINDOW_OPENGL : SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE;
    impl_->window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                     options.width, options.height, flags);
    if (!impl_->window) {
        const std::string reason = SDL_GetError();
        SDL_Quit();
        throw std::runtime_error(concat("the window cannot open: ", reason));
    }
    if (!options.offscreen) SDL_SetWindowMinimumSize(impl_->window, 960, 540);
    watchDisplay();
}

Window::~Window() {
    impl_->closeSound();
    SDL_DestroyWindow(impl_->window);
    SDL_Quit();
}

std::unique_ptr<Painter> Window::painter() { return makeSdlPainter(impl_->window, !impl_->offscreen); }

void Window::pump(App& app) {
    impl_->measure();
    SDL_Event event;
    while (SDL_PollEvent(&event)) impl_->take(event, app);
}

void Window::run(App& app) {
    impl_->openSound();
    const double perSecond = double(SDL_GetPerformanceFrequency());
    Uint64 last = SDL_GetPerformanceCounter();
    while (!app.hasQuit()) {
        pump(app);
        const Uint64 now = SDL_GetPerformanceCounter();
        const Seconds passed = double(now - last) / perSecond;
        // 60 frames a second, also on screens that show more, and 20 while the player is in another window: a little
        // early is fine where the screen itself waits.
        const int rate = SDL_GetWindowFlags(impl_->window) & SDL_WINDOW_INPUT_FOCUS ? 60 : 20;
        if (const Seconds early = 1.0 / rate - 0.002 - passed; early > 0 && !app.isPaused()) {
            SDL_Delay(Uint32(std::ceil(early * 1000)));
            continue;
        }
        last = now;
        app.step(passed);
        if (app.isPaused()) SDL_WaitEventTimeout(nullptr, 100);
    }
    impl_->closeSound();
}

}
