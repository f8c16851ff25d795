#pragma once
#include <thread>

#include "engine/net/request.h"
#include "tests/support/test_engine.h"

/// Steps until every request was answered. Answers of real servers take real time, but no game time.
inline void waitForAnswers(TestEngine& engine) {
    for (int i = 0; i < 10'000 && engine::web().isBusy(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        engine.step(0);
    }
    EXPECT_FALSE(engine::web().isBusy()) << "no answer within ten seconds";
}
