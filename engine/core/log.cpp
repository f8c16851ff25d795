/*
 * Passes each log line to the output and then to the listeners, on the main thread only. Lines
 * from other threads are posted, which keeps the shared state free of locks. Repeated texts are
 * thinned out in the output, but listeners still hear each one. Faults get through even while the
 * log is disabled.
 */
#include "engine/core/log.h"

#include <cxxabi.h>
#include <cstdio>
#include <thread>
#include <unordered_map>
#include <vector>

#include "engine/core/faults.h"
#include "engine/core/guard.h"
#include "engine/core/static.h"
#include "engine/host/host.h"

namespace engine {

namespace {
struct Log {
    bool enabled = true, telling = false;
    int next = 1;
    std::vector<std::pair<int, std::function<void(const LogLine&)>>> listeners;
    std::unordered_map<uint32_t, int> seen;  // so that an error in every frame does not fill the disk
};
Static<Log> log;
// Set during static initialization, so the thread that starts the program counts as the main one.
const std::thread::id mainThread = std::this_thread::get_id();
bool toStandardError = true;
LogWriter writer;
constexpr size_t kMostRemembered = 10'000;

/// The first three of equal lines, then the 10th, the 100th …
bool isWorthWriting(int count) {
    // Stripping zeros leaves 1 only for powers of ten: 100 ends at 1 and is written, 20 ends at 2
    // and is not.
    if (count <= 3) return true;
    while (count % 10 == 0) count /= 10;
    return count == 1;
}

void write(const LogLine& line, bool isFault) {
    // Bounds the memory; afterwards all counts start again, so a line long held back is written
    // anew.
    if (log->seen.size() >= kMostRemembered) log->seen.clear();
    const int count = ++log->seen[hashText(line.text)];
    if (!isWorthWriting(count)) return;
    constexpr const char* kNames[] = {"info", "warning", "error", "EXCEPTION"};
    std::string text = concat(kNames[int(line.level)], ": ", line.text);
    if (count > 3) text += concat(" (", count, " times)");
    if (!line.stack.empty()) text += "\n    " + line.stack;
    text += '\n';
    if (writer)
        writer(text, isFault);
    else
        std::fputs(text.c_str(), stderr);
}

void tell(const LogLine& line, bool isFault) {
    if (std::this_thread::get_id() != mainThread)  // listeners belong to the game, which is not at rest now
        return post([line, isFault] { tell(line, isFault); });
    if (!log->enabled && !isFault) return;
    if (writer || toStandardError) write(line, isFault);
    // A line logged by a listener is still written above, but told to nobody.
    if (std::exchange(log->telling, true)) return;  // what listeners write themselves would come back to them for ever
    // Iterates over a copy, since a listener may add or remove listeners. `guarded` swallows
    // exceptions, so `telling` is reset even when a listener throws.
    for (const auto& [id, listener] : std::vector(log->listeners))
        guarded("a listener of the log", "", [&] { listener(line); });
    log->telling = false;
}
}

void logLine(LogLevel level, std::string text, std::string stack) {
    tell({level, std::move(text), std::move(stack)}, level == LogLevel::Exception);
}
void logFaultLine(std::string text) { tell({LogLevel::Error, std::move(text), ""}, true); }
void setLogWriter(LogWriter to) { writer = std::move(to); }

void setLogEnabled(bool enabled) { log->enabled = enabled; }
bool logEnabled() { return log->enabled; }
void setLogOutput(bool to) { toStandardError = to; }

// Numbers start at 1 and are not reused after a removal, so an old number cannot remove a newer
// listener.
int listenToLog(std::function<void(const LogLine&)> listener) {
    log->listeners.emplace_back(log->next, std::move(listener));
    return log->next++;
}
void stopListening(int listener) {
    std::erase_if(log->listeners, [&](auto& entry) { return entry.first == listener; });
}

void detail::reportFailure(std::string_view place, std::string_view subject) {
    std::string text;
    try {
        // Rethrows the exception being handled to learn its type; with none in flight this would
        // end the program.
        throw;
    } catch (const std::exception& error) { text = error.what(); } catch (...) {
        const std::type_info* type = abi::__cxa_current_exception_type();
        text = concat("an exception of type ", type ? type->name() : "unknown");
    }
    const std::string where = subject.empty() ? std::string(place) : concat(place, " of ", subject);
    // With an empty subject only the place appears: "… [in a listener of the log]".
    logLine(LogLevel::Exception, concat(text, " [in ", where, "]"), where);
}

}
