#pragma once
#include "engine/core/log.h"

namespace engine {

void logFaultLine(std::string text);

/// An error that a person must act on: a damaged file, wrong content, a save that failed. Unlike other error lines it
/// reaches the terminal, and is written also while the log is switched off.
template <class... Parts>
void logFault(const Parts&... parts) {
    logFaultLine(concat(parts...));
}

/// Gets each finished line in place of the standard error stream; empty: that stream again. Exceptions are faults too.
using LogWriter = std::function<void(const std::string& line, bool isFault)>;
void setLogWriter(LogWriter writer);

}
