/*
 * Lets a test decide when an advert ends, by scripting the stage of the local host. The
 * constructor makes adverts ready, has the stage hold them open and steps the game until a video
 * is ready; watch and cancel then both end the held advert through the callback that the stage
 * keeps.
 */
#include "tests/support/services/test_adverts.h"

#include <gtest/gtest.h>

#include "game/monetisation/ads/ad_util.h"

using namespace zr;

namespace {
backstage::LocalHost& host() { return dynamic_cast<backstage::LocalHost&>(engine::host()); }
backstage::ScriptedStage& stage() { return dynamic_cast<backstage::ScriptedStage&>(host().stage()); }
}

TestAdverts::TestAdverts(TestGame& game) : game_(game) {
    supply();
    stage().holdsAdverts = true;
    waitForVideo();
}

void TestAdverts::supply() { host().advertsReady = true; }

void TestAdverts::waitForVideo() {
    game_.until([] { return AdUtil::getInstance()->isGetfreeRewardReady; }, 2.5);
}

bool TestAdverts::isRunning() {
    game_.advance(0.3);  // some buttons answer when they have sprung back
    return bool(stage().closeAdvert);
}

void TestAdverts::watch() { close(true); }
void TestAdverts::cancel() { close(false); }

void TestAdverts::close(bool watched) {
    game_.until([] { return bool(stage().closeAdvert); }, 10);
    ASSERT_TRUE(stage().closeAdvert) << "no advert came on the screen";
    // The callback is taken out before it is called, so isRunning sees no advert until the stage
    // stores a new callback.
    std::exchange(stage().closeAdvert, nullptr)(watched);
    game_.step();
    game_.step();
}

void TestAdverts::skip(engine::Seconds seconds) { engine::clock().advance(seconds); }
