/*
 * Queues letters under two names, adds a nested immediate action, and reads from one shared text
 * what ran in which frame.
 */
#include "game/foundation/coroutine_manager.h"

#include "tests/support/test_page.h"

using namespace engine;
using namespace zr;

namespace {

TEST(CoroutineManager, RunsOnceAFrameForEachNameAndAtOnceWhenImmediate) {
    TestEngine engine;
    const auto runner = create("runner")->add<TAMSOR::CoroutineRunner>();
    std::string said;
    auto say = [&](char c) { return [&said, c] { said += c; }; };
    for (char c : {'1', '2'}) runner->AddActionToQueue("a", say(c));
    runner->AddActionToQueue("b", say('x'));
    runner->AddActionToImmediate([&] { runner->AddActionToImmediate(say('!')); });
    engine.step();
    // '!' comes first though it was added last, from within another immediate action. Queue "a"
    // gave up only its first action; clearing it drops '2'.
    EXPECT_EQ(said, "!1x");
    runner->ClearQueue("a");
    engine.step();
    EXPECT_EQ(said, "!1x");
}

}
