#include "engine/app/signals.h"

#include <unistd.h>

#include <atomic>
#include <csignal>

namespace engine {

namespace {
constexpr unsigned kSecondsToQuit = 10;
std::atomic<bool> signalled = false;

void onSignal(int) {
    if (!signalled.exchange(true)) alarm(kSecondsToQuit);
}
}

void quitOnSignals() {
    for (const int signal : {SIGHUP, SIGINT, SIGTERM})
        if (std::signal(signal, &onSignal) == SIG_IGN) std::signal(signal, SIG_IGN);  // as nohup wants it
    std::signal(SIGPIPE, SIG_IGN);  // the reader of the terminal's lines may be gone
}

bool takeQuitSignal() {
    if (!signalled.exchange(false)) return false;
    alarm(0);  // a slow disk may take its time over the save
    return true;
}

}
