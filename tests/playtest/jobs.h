#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/any.h"

namespace playtest {

/// One game in a process of its own, so that a crash or a hang costs only this one. It fails as a test does: by
/// `ADD_FAILURE()`, `EXPECT_…`, an exception, or a line of level exception in the game's log.
struct Job {
    std::string repeat;                ///< the arguments that run it alone
    std::function<engine::Any()> run;  ///< its result must be plain enough for JSON
};

struct Outcome {
    engine::Any result;  ///< none when the job did not reach its end
    std::vector<std::string> failures;
};

/// Runs the jobs on all cores, shows the progress on a terminal, and prints every failure with the command that repeats
/// it. The outcomes are in the order of the jobs.
std::vector<Outcome> runJobs(const std::vector<Job>& jobs);

/// Prints the last line, "`summary`: 12 passed, 0 failed", and returns the program's exit code.
int conclude(const std::string& summary, const std::vector<Outcome>& outcomes);

}
