#pragma once
#include "tests/support/test_game.h"

namespace zr {
class UserGuidPopup;
}

/// A stranger in front of a guide: taps where the hand points, and anywhere when there is only something to read.
///
///     TestGame game({.level = "5011", .lessons = true});
///     TestGuide::followLesson(game, [] { … });  // looks at each step before the tap
class TestGuide {
public:
    static Ref<zr::UserGuidPopup> find();  ///< the guide on top that shows a hand or a dark layer; null without one
    static int countSeen();                ///< how many lie on the screen, above each other
    static bool isDark();
    static std::optional<engine::Vec2> hand();  ///< the point of the screen that it points at
    static std::string tip();                   ///< empty without one

    /// One tap, or the quick ones that the hand shows. False, and no tap, when no guide is shown.
    static bool follow(TestGame& game);
    /// Waits for the level's next lesson and follows it to its end. `onStep` is called once for each step that shows
    /// something, when it stands.
    static void followLesson(TestGame& game, const Callback& onStep = {});
};
