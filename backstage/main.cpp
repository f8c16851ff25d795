// The local services as a program of their own: for work on them while games keep running.
#include <csignal>
#include <cstdio>
#include <cstring>

#include "backstage/services.h"
#include "engine/core/text.h"

int main(int count, char** arguments) {
    backstage::Services::Options options;
    options.port = 8517;
    const std::pair<const char*, std::string*> texts[] = {
        {"--folder", &options.folder},    {"--files", &options.files},
        {"--version", &options.version},  {"--analytics-key", &options.analyticsKey},
        {"--save-key", &options.saveKey}, {"--save-vector", &options.saveVector}};
    for (int i = 1; i + 1 < count; i += 2) {
        bool known = std::strcmp(arguments[i], "--port") == 0;
        if (known) options.port = engine::tryParseInt(arguments[i + 1]).value_or(0);
        for (const auto& [name, value] : texts)
            if (std::strcmp(arguments[i], name) == 0) {
                known = true;
                *value = arguments[i + 1];
            }
        if (!known) {
            std::fprintf(stderr, "unknown option %s\n", arguments[i]);
            return 2;
        }
    }
    sigset_t ends;  // blocked before any thread starts, so that all inherit it
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        const backstage::Services services(options);
        std::printf("services at http://127.0.0.1:%d\n", services.port());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&ends, &signal);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
