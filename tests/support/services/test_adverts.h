#pragma once
#include "tests/support/test_game.h"

/// Adverts from the local host. A `TestGame` starts with a host that has none, so that none interrupts a test.
///
///     TestAdverts adverts(game);  // from now on the host has them; make it anew after a restart
///     game.tap("frame/watch");
///     adverts.watch();            // or cancel()
///
/// An advert stays on the screen until one of the two is called.
class TestAdverts {
public:
    explicit TestAdverts(TestGame& game);  ///< waits until the game knows that a video is ready
    static void supply();                  ///< for `prepare`: adverts from the launch on, which end by themselves

    bool isRunning();  ///< lets a request of this frame reach the screen first
    void watch();      ///< to its end; fails the test when none comes
    void cancel();
    void waitForVideo();                        ///< after one has ended, the next is ready within a second
    static void skip(engine::Seconds seconds);  ///< the clock jumps: places rest, days end

private:
    void close(bool watched);
    TestGame& game_;
};
