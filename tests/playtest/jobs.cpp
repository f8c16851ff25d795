#include "tests/playtest/jobs.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <fstream>
#include <thread>

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "tests/support/test_folder.h"

namespace playtest {

namespace {

using engine::Any;
using engine::concat;

constexpr rlim_t kMostCpuSeconds = 600;  // a job that needs more hangs

/// What a job tells the program: one JSON object a line, written at once so that it outlives a crash.
class Letter : public testing::EmptyTestEventListener {
public:
    explicit Letter(const std::string& file) : out_(file) {}
    void tell(const char* kind, const Any& value) { out_ << engine::writeJson(Any::Map{{kind, value}}) << std::endl; }

    void OnTestPartResult(const testing::TestPartResult& result) override {
        constexpr std::string_view kPlain = "Failed\n";  // the start of every ADD_FAILURE
        std::string_view text = result.message();
        if (text.starts_with(kPlain)) text.remove_prefix(kPlain.size());
        while (text.ends_with('\n')) text.remove_suffix(1);
        if (result.failed()) tell("failure", text);
    }

private:
    std::ofstream out_;
};

[[noreturn]] void work(const Job& job, const std::string& file) {
    const rlimit limit{kMostCpuSeconds, kMostCpuSeconds};
    setrlimit(RLIMIT_CPU, &limit);
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    delete listeners.Release(listeners.default_result_printer());
    auto* letter = new Letter(file);
    listeners.Append(letter);
    try {
        letter->tell("result", job.run());
    } catch (const std::exception& error) { letter->tell("failure", error.what()); }
    std::exit(0);
}

Outcome outcomeOf(const std::string& file, int status) {
    Outcome outcome;
    for (const std::string& line : engine::split(engine::files::read(file).value_or(""), "\n")) {
        if (!line.ends_with('}')) continue;
        const Any told = engine::parseJson(line);
        if (told.has("failure"))
            outcome.failures.push_back(told["failure"].get<std::string>());
        else
            outcome.result = told["result"];
    }
    if (WIFSIGNALED(status)) outcome.failures.push_back(concat("the game died: ", strsignal(WTERMSIG(status))));
    if (WIFEXITED(status) && WEXITSTATUS(status))
        outcome.failures.push_back(concat("the game ended with code ", WEXITSTATUS(status)));
    return outcome;
}

void showProgress(const std::string& text) {
    if (isatty(STDERR_FILENO)) std::fprintf(stderr, "\r\033[K%s", text.c_str());
}

void printFailures(const Job& job, const Outcome& outcome) {
    if (outcome.failures.empty()) return;
    showProgress("");
    std::printf("FAILED: %s %s\n", program_invocation_name, job.repeat.c_str());
    for (const std::string& failure : outcome.failures) std::printf("    %s\n", failure.c_str());
}

}

std::vector<Outcome> runJobs(const std::vector<Job>& jobs) {
    const TestFolder letters;
    const size_t cores = std::max(1u, std::thread::hardware_concurrency());
    std::vector<Outcome> outcomes(jobs.size());
    std::map<pid_t, size_t> running;
    for (size_t begun = 0, ended = 0; ended < jobs.size(); ++ended) {
        for (; begun < jobs.size() && running.size() < cores; ++begun) {
            std::fflush(stdout);  // or the child would print it again
            const pid_t child = fork();
            if (child < 0) throw std::runtime_error(concat("no process can be started: ", std::strerror(errno)));
            if (child == 0) work(jobs[begun], letters / std::to_string(begun));
            running[child] = begun;
        }
        showProgress(concat(ended, " of ", jobs.size()));
        int status = 0;
        const pid_t child = wait(&status);
        const size_t job = running.at(child);
        running.erase(child);
        outcomes[job] = outcomeOf(letters / std::to_string(job), status);
        printFailures(jobs[job], outcomes[job]);
    }
    showProgress("");
    return outcomes;
}

int conclude(const std::string& summary, const std::vector<Outcome>& outcomes) {
    const auto failed =
        std::ranges::count_if(outcomes, [](const Outcome& outcome) { return !outcome.failures.empty(); });
    std::puts(concat(summary, ": ", std::ssize(outcomes) - failed, " passed, ", failed, " failed").c_str());
    return failed || outcomes.empty() ? 1 : 0;
}

}
