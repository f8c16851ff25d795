#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/text.h"

/// The game's log. Many ordinary notes are written at error level on purpose: nobody may treat "an error line
/// appeared" as a failure.
namespace engine {

enum class LogLevel { Info, Warning, Error, Exception };

struct LogLine {
    LogLevel level;
    std::string text;
    std::string stack;  ///< where it came from; often empty
};

void logLine(LogLevel level, std::string text, std::string stack = "");

template <class... Parts>
void logInfo(const Parts&... parts) {
    logLine(LogLevel::Info, concat(parts...));
}
template <class... Parts>
void logWarning(const Parts&... parts) {
    logLine(LogLevel::Warning, concat(parts...));
}
template <class... Parts>
void logError(const Parts&... parts) {
    logLine(LogLevel::Error, concat(parts...));
}

void setLogEnabled(bool enabled);  ///< one switch for all levels but Exception
bool logEnabled();
/// Hears every line that is written; returns a number for `stopListening`. Ends with the game.
int listenToLog(std::function<void(const LogLine&)> listener);
void stopListening(int listener);
/// Where lines go besides the listeners: the standard error stream, or nowhere (tests).
void setLogOutput(bool toStandardError);

}
