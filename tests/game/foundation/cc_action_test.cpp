/*
 * Runs timed actions on one object and checks where it ends and which callbacks came, in which
 * order. Callbacks add a letter to a shared text, so a string such as "ab" shows both. Time moves
 * only by engine.step() and its relatives, and the first frame after runAction() starts an action
 * without using up its duration. Many tests therefore step by 0 first.
 */
#include "game/foundation/actions/cc_node.h"
#include "tests/support/test_engine.h"

using namespace engine;
using namespace zr;

namespace {

struct CCActionTest : testing::Test {
    // Members are built in this order: the engine has to exist before the object, and the object
    // before its node.
    TestEngine engine;
    Ref<Object> dish = create("dish");
    Ref<CCNode> node = CCNode::create(dish);
    std::string said;
    std::shared_ptr<CCCallFunc> say(char c) {
        return CCCallFunc::create([this, c] { said += c; });
    }
    int running() { return CCActionManager::getInstance()->getNumberOfRunningActionsInTarget(dish); }
};

TEST_F(CCActionTest, BeginInTheirFirstFrameWhateverItsLength) {
    node->runAction(CCSequence::create({say('a'), CCMoveTo::create(1, {10, 0, 3}), say('b')}));
    // The 0.3 s of this frame are not counted: the callback runs, but the move stands at its
    // start. The next 0.25 s then make a quarter of the way, x = 2.5.
    engine.step(0.3);
    EXPECT_EQ(said, "a");
    EXPECT_EQ(dish->position(), Vec3());
    engine.step(0.25);
    EXPECT_FLOAT_EQ(dish->position().x, 2.5f);
    dish->setPosition(dish->position() + Vec3(0, 1));  // moved by something else: kept
    for (int i = 0; i < 3; ++i) engine.step(0.25);
    // The move adds its own share each frame instead of setting a place, so the 1 added to y
    // survives to the end.
    EXPECT_EQ(dish->position(), Vec3(10, 1, 3));
    EXPECT_EQ(said, "ab");
    EXPECT_EQ(running(), 0);
}

TEST_F(CCActionTest, ListsOfNoneAndOne) {
    EXPECT_FALSE(CCSequence::create({}));
    // A missing part gives no action at all, not a shorter one.
    EXPECT_FALSE(CCSequence::createWithTwoActions(say('x'), nullptr));
    EXPECT_FALSE(CCEaseIn::create(nullptr, 2));
    node->runAction(CCSequence::create({say('a')}));
    // A delay of no length must end as well and not stay in the list of running actions.
    node->runAction(CCDelayTime::create(0));
    engine.steps(2);
    EXPECT_EQ(said, "a");
    EXPECT_EQ(running(), 0);
}

TEST_F(CCActionTest, SideBySideLastAsLongAsTheLongest) {
    const auto both =
        CCSpawn::create({CCSequence::create({CCDelayTime::create(0.2f), say('s')}), CCDelayTime::create(0.5f)});
    EXPECT_FLOAT_EQ(both->getDuration(), 0.5f);
    node->runAction(CCSequence::create({both, say('e')}));
    engine.step(0);
    engine.step(0.25);
    // At 0.25 s the inner sequence of 0.2 s is through, but 'e' has to wait for the delay of 0.5 s
    // beside it.
    EXPECT_EQ(said, "s");
    engine.step(0.25);
    EXPECT_EQ(said, "se");
}

TEST_F(CCActionTest, APulseBegunAgainInMidSwingEndsAtTheFirstScale) {
    auto pulse = [&] {
        const auto all = CCSequence::create(
            {CCScaleTo::create(0.1f, 1.2f), CCScaleTo::create(0.1f, 0.95f), CCScaleTo::create(0.1f, 1)});
        all->setTag("pulse");
        return node->runAction(all);
    };
    for (int i = 0; i < 5; ++i) {
        pulse();
        engine.step(0);
        engine.step(0.08);
        // After 0.08 of 0.1 s the scale is 1 + 0.2 * 0.8 = 1.16, in all five rounds. If a round
        // began from the 1.16 where the last was stopped, the second would already reach 1.192.
        EXPECT_NEAR(dish->localScale().x, 1.16f, 1e-4f);
        node->stopActionByTag("pulse");
        EXPECT_EQ(running(), 0);
    }
    pulse();
    engine.advance(0.5);
    EXPECT_EQ(dish->localScale(), Vec3(1, 1, 1));
}

TEST_F(CCActionTest, FlightsEndAtTheirPoints) {
    dish->setPosition({1, 1, 5});
    node->runAction(CCEaseIn::create(CCBezierTo::create(0.5f, {{8, 4}, {2, 9}, {6, 9}}), 2));
    engine.advance(0.6);
    // The first point is the end, as a place and not as an offset. Points given without z count as
    // 0, which brings the dish down from z = 5.
    EXPECT_NEAR((dish->position() - Vec3(8, 4, 0)).length(), 0, 1e-5f);
    node->runAction(CCBezierTo2::create(1, {{0, 0}, {2, 4}, {4, 0}}));
    engine.step(0);
    engine.step(0.3);
    engine.step(0.2);
    // Halfway the curve lies at a quarter of the first point, half of the middle one and a quarter
    // of the last: x = 1 + 1 and y = 2.
    EXPECT_NEAR((dish->position() - Vec3(2, 2, 0)).length(), 0, 1e-5f);
}

TEST_F(CCActionTest, MayChangeEverythingFromTheirCallbacks) {
    auto manager = CCActionManager::getInstance();
    // The callback that says '1' makes the change while the manager is going through its actions,
    // with '2' waiting behind it. A failing callback must not hold up '2'. The case that destroys
    // the dish has to stay last, since the others need it.
    struct {
        const char* what;
        std::function<void()> change;
        const char* said;
    } cases[] = {
        {"adds to its own object", [&] { node->runAction(say('n')); }, "12n"},
        {"stops all", [&] { node->stopAllActions(); }, "1"},
        {"clears everything", [&] { manager->clearAllActions(); }, "1"},
        {"clears and adds", [&] { manager->clearAllActions(), node->runAction(say('n')); }, "1n"},
        {"fails", [&] { throw std::runtime_error("slip"); }, "12"},
        {"destroys its object", [&] { destroyNow(dish); }, "1"},
    };
    engine.expectException("slip");
    for (auto& c : cases) {
        said.clear();
        node->runAction(CCCallFunc::create([&] {
            said += '1';
            c.change();
        }));
        node->runAction(say('2'));
        // Three frames leave time for an action that was added during the first.
        engine.steps(3);
        EXPECT_EQ(said, c.said) << c.what;
    }
}

TEST_F(CCActionTest, AreFoundByTagAndStandStillWhilePaused) {
    auto manager = CCActionManager::getInstance();
    for (const char* tag : {"a", "b", "b", "b"}) node->runAction(CCDelayTime::create(9))->setTag(tag);
    // Takes away one of the three actions tagged "b", while stopAllActionsByTag() takes the other
    // two.
    node->stopActionByTag("b");
    EXPECT_EQ(running(), 3);
    node->stopAllActionsByTag("b");
    EXPECT_EQ(running(), 1);
    EXPECT_TRUE(manager->getActionByTag("a", dish));
    node->stopAllActionsByTag("-1");
    EXPECT_TRUE(engine.hasLogged("tag is INVALID_TAG"));

    node->runAction(say('x'));
    // The returned targets are needed to resume them later.
    const auto paused = manager->pauseAllRunningActions();
    engine.steps(3);
    EXPECT_EQ(said, "");
    manager->resumeTargets(paused);
    engine.step();
    EXPECT_EQ(said, "x");
    node->pauseTarget();
    // The 9 s delay tagged "a" is still running here. Removing it leaves the object without
    // actions, and the new one starts unpaused.
    node->stopAllActions();
    node->runAction(say('y'));
    engine.step();
    EXPECT_EQ(said, "xy") << "a pause ends with the last action";
}

}
