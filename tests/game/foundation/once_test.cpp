/*
 * Checks that a Once delivers at most one answer. If every copy is gone without a call, the
 * callback gets the default value, 0 for an int, unless the Once was dropped or its page no longer
 * exists.
 */
#include "game/foundation/once.h"

#include "tests/support/test_engine.h"

using namespace engine;
using namespace zr;

namespace {

TEST(Once, ComesOnceAlsoWhenItIsLost) {
    TestEngine engine;
    struct Page : Component {};
    std::string said;
    struct {
        const char* what;
        std::function<void(Once<int>, Page&)> use;
        const char* said;
    } cases[] = {
        {"answered twice", [](Once<int> once, Page&) { once(7), once(8); }, "7"},
        {"lost", [](Once<int>, Page&) {}, "0"},
        {"another road was taken", [](Once<int> once, Page&) { once.drop(); }, ""},
        {"lost with its page", [](Once<int>, Page& page) { destroyNow(Ref<Object>(page.object())); }, ""},
        {"kept by a callback that never comes",
         [](Once<int> once, Page&) { std::function<void()> late = [once] { once(9); }; }, "0"},
    };
    for (const auto& c : cases) {
        said.clear();
        const Ref<Page> page = create("page")->add<Page>();
        c.use({page.get(), [&](int answer) { said += toText(answer); }}, *page);
        // The frames give an answer that is not delivered on the spot time to arrive.
        engine.steps(2);
        EXPECT_EQ(said, c.said) << c.what;
    }
}

}
