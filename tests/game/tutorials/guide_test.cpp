#include "game/kitchen/board/map.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/page/order_frame_controller.h"
#include "game/levelentry/market.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guide_layout.h"
#include "game/tutorials/guide/guide_light.h"
#include "game/tutorials/guide/guide_mask_3d_script.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_restaurant.h"

using namespace zr;
using engine::Rect;
using engine::Vec2;
using namespace TAMSOR::Guidance;

namespace {

constexpr Vec2 kMiddle{960, 540}, kBeside{100, 500};

/// The map page with a guide whose light lies on a button, 400 wide, in the middle of the screen.
struct GuidedButton {
    GuidedButton() {
        const ObjectRef button = engine::create("button", engine::find("PopupUI"));
        button->makeRect().setSize({400, 400});
        button->add<engine::Image>();
        button->add<engine::Button>()->onClick.add([this] { heard += "button "; });
        guide = PopupWindow::PopupWindowFactory::Create<UserGuidPopup>();
        guide->Init(button, MASKSHAPE::circle, "", {});
        guide->filterAction = {[this](auto&, auto&) { heard += "filter "; }, button, true};
        game.step();
    }
    std::string tap(Vec2 point) {
        game.engine().tap(point);
        return std::exchange(heard, "");
    }

    TestGame game{"Main"};
    Ref<UserGuidPopup> guide;
    std::string heard;
};

}

TEST(UserGuidPopup, SortsTapsByItsHoleAndLetsTheFilterActOnce) {
    GuidedButton page;
    page.guide->registerFTETouchCallback([&] { page.heard += "any "; });
    page.guide->registerClickMaskCallback([&] { page.heard += "mask "; });
    page.guide->regTouchClippingEvent([&] { page.heard += "hole "; });
    EXPECT_EQ(page.tap(kMiddle), "button ");
    EXPECT_EQ(page.tap(kBeside), "any mask ");

    page.guide->unmask->clickThrough = false;
    EXPECT_EQ(page.tap(kBeside), "any ");
    EXPECT_EQ(page.tap(kMiddle + Vec2(140, 0)), "any filter hole ") << "all that is lit counts";
    EXPECT_EQ(page.tap(kMiddle), "any hole ");
    page.guide->clearStencil();
    EXPECT_EQ(page.tap(kMiddle), "any ");
}

TEST(UserGuidPopup, LightsAllOfItsTargetAndPulsesAroundEachNewOneWithItsRingOnTheScreen) {
    GuidedButton page;
    UserGuidPopup& guide = *page.guide;
    const Rect screen{-960, -540, 1920, 1080};
    const auto pulse = guide._newGuideCircle->object()->find("ripple");
    const ObjectRef target = engine::create("thing", engine::find("PopupUI"));
    for (const Rect& thing : {Rect{-150, -50, 300, 100}, Rect{-950, 430, 100, 100}, Rect{700, -520, 240, 200}}) {
        page.game.advance(1.5);
        EXPECT_FALSE(pulse->isActive());
        target->makeRect().setSize(thing.size());
        target->setLocalPosition(thing.center());
        guide.SetArrowVisible(true);
        guide.RefreshMesh(target);
        guide.SetTargetScale({2, 2, 2});
        page.game.step();
        EXPECT_TRUE(pulse->isActive());
        const auto& hole = guide.unmask->Vertices();
        const Rect light{hole[7].x, hole[7].y, hole[5].x - hole[7].x, hole[5].y - hole[7].y};
        EXPECT_GT(overlapArea(light, thing), 0.85 * thing.width * thing.height) << thing.x;
        EXPECT_LT(light.width, thing.width + 50);
        const auto ring = guide._newGuideCircle->circle->rect()->worldCorners();
        const Vec2 low = guide.object()->toLocal(ring[0]).xy(), high = guide.object()->toLocal(ring[2]).xy();
        EXPECT_TRUE(low.x > screen.x - 1 && low.y > screen.y - 1 && high.x < 961 && high.y < 541) << thing.x;
    }
}

TEST(UserGuidPopup, ItsTipAndHandShowOnlyOnceTheyHaveFoundTheirPlace) {
    GuidedButton page;
    const ObjectRef box = page.guide->des->find("box"), arm = page.guide->handTip->find("arm");
    page.guide->Init(engine::find("button"), MASKSHAPE::circle, "Take it!", {});
    EXPECT_FALSE(box->isActive() || arm->isActive()) << "they lie on the button, and this may be the end of a frame";
    page.game.step();
    EXPECT_TRUE(box->isActive() && arm->isActive());
}

TEST(UserGuidPopup, IsOutOfSightWithItsTapButShieldsTheButtonUntilItHasClosed) {
    const struct {
        const char* tapped;
        engine::Seconds after;
        float delay;
    } cases[] = {{"while it opens", 0.05, 0}, {"while it opens", 0.05, 0.125f}, {"when it is open", 0.5, 0.125f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.tapped);
        GuidedButton page;
        page.guide->unmask->clickThrough = false;
        page.guide->filterAction.action = [&](auto&, auto&) { page.guide->Hide(c.delay); };
        page.game.advance(c.after);
        EXPECT_EQ(TestGuide::countSeen(), 1);
        page.tap(kMiddle);
        EXPECT_EQ(TestGuide::countSeen(), 0);
        EXPECT_EQ(page.tap(kMiddle), "");
        page.game.advance(0.5);
        EXPECT_FALSE(page.guide);
        EXPECT_EQ(page.tap(kMiddle), "button ");
    }
}

TEST(GuideLayout, KeepsHandAndTipOnTheScreenAndOffTheTargetWhereverItIs) {
    for (const Vec2 half : {Vec2(960, 540), Vec2(1200, 540), Vec2(831, 623)})
        for (float x = 60 - half.x; x <= half.x - 60; x += 97)
            for (float y = 60 - half.y; y <= half.y - 60; y += 83)
                for (const Vec2 wish : {Vec2(), Vec2(166, 0), Vec2(-129, -33)}) {
                    const Rect screen{-half.x, -half.y, 2 * half.x, 2 * half.y};
                    const Vec2 target{x, y};
                    const HandPose pose = placeHand({target + wish, Vec2(1, -1).normalized()}, target, screen);
                    const Rect hand = pose.bounds(), hole{x - 160, y - 160, 320, 320};
                    const Rect tip = placeTipBox({x - 390, y, 780, 236}, std::array{Sight{hand}, Sight{hole}}, screen);
                    const auto isOnScreen = [&](const Rect& r) {
                        return overlapArea(r, screen) > r.width * r.height - 1;
                    };
                    ASSERT_TRUE(isOnScreen(hand) && isOnScreen(tip) && !hand.contains(target)) << x << ", " << y;
                    ASSERT_EQ(overlapArea(tip, hand) + overlapArea(tip, hole), 0) << x << ", " << y;
                }
}

TEST(GuideLayout, WhereNothingIsFreeTheTipCoversWhatMattersLeast) {
    const Rect screen{-960, -540, 1920, 1080}, tip{-390, -118, 780, 236};
    const std::array sights{Sight{{-960, -540, 1000, 1080}, 5}, Sight{{40, -540, 920, 900}, 1},
                            Sight{{40, 360, 920, 180}, 2}};
    const Rect place = placeTipBox(tip, sights, screen);
    EXPECT_TRUE(place.x > 40 && place.top() < 360) << place.x << ", " << place.y;
}

TEST(UserGuidPopup, ItsTipStandsStillAndHidesNeitherAnOrderNorTheFoodOnTheCounter) {
    const auto room = [](const engine::Object& box) {
        const auto corners = box.rect()->worldCorners();
        const Vec2 low = corners[0].xy(), size = corners[2].xy() - low;
        return Rect{low.x, low.y, size.x, size.y};
    };
    for (const int level : {5011, 5021, 5051, 1061, 2011, 2041, 4011}) {
        TestGame::Options options = TestRestaurant::withLessons(level);
        options.launched = false;
        TestGame game(options);
        std::string lastTip;
        Rect lastPlace;
        game.engine().onStep = [&] {
            const ObjectRef box = TestGuide::find() ? TestGuide::find()->des->find("box") : nullptr;
            const std::string tip = box && box->isActive() ? TestGuide::tip() : "";
            const Rect place = tip.empty() ? Rect() : room(*box);
            if (!tip.empty() && tip == lastTip)
                EXPECT_NEAR((place.center() - lastPlace.center()).length(), 0, 0.01) << tip;
            lastTip = tip;
            lastPlace = place;
        };
        game.waitForPage();
        int tips = 0;
        TestGuide::followLesson(game, [&] {
            const ObjectRef box = TestGuide::find()->des->find("box");
            if (!box->isActive()) return;
            ++tips;
            const auto expectFree = [&](const Rect& thing, const auto& name) {
                EXPECT_LT(overlapArea(room(*box), thing), 0.1 * thing.width * thing.height)
                    << name << " in " << level << " under \"" << TestGuide::tip() << '"';
            };
            for (const auto& order : engine::findAll<OrderFrameController>())
                expectFree(order->foodFrameSR->bounds(), "the order");
            for (const MapSupplyArea* area : TestLevel::fsm().map->areas)
                expectFree(*picturesOf(ZRAreaView::of(*area)->getViewRect()), area->areaId);
        });
        EXPECT_GT(tips, 0) << level;
    }
}

TEST(GuideMask2DScript, ShapesLimitsAndMovesItsHole) {
    GuidedButton page;
    GuideMask2DScript& mask = *page.guide->unmask;
    const auto holeTopLeft = [&] {
        return std::pair(std::lround(mask.Vertices()[4].x), std::lround(mask.Vertices()[4].y));
    };
    mask.UseBorder(false);
    EXPECT_EQ(mask.triangles().size(), 30u);
    mask.Size(100);
    EXPECT_NEAR(mask.Size(), 960. / 220, 0.01);
    mask.StartZoomIn(0.3f, 0.5f);
    page.game.advance(0.5);
    EXPECT_EQ(holeTopLeft(), std::pair(-220l, 220l));

    const ObjectRef narrow = engine::create("narrow", engine::find("PopupUI"));
    narrow->makeRect().setSize({60, 200});
    narrow->setLocalPosition({400, 0, 0});
    mask.UseBorder(true);
    mask.ChangeTargetAnimated(1, narrow, GuideMask::DefaultShape());
    page.game.advance(0.5);
    EXPECT_NEAR(mask.Vertices()[4].x, (-220 + 370) / 2, 20);
    page.game.advance(0.6);
    EXPECT_EQ(mask.Target(), narrow);
    ASSERT_EQ(mask.Vertices().size(), 20u);
    EXPECT_EQ(mask.triangles().size(), 78u);
    EXPECT_NEAR(mask.Vertices()[8].x, 400, 0.1) << "borders of 40 meet in the middle of 60";
    EXPECT_NEAR(mask.Vertices()[8].y, 60, 0.1);
}

TEST(GuideMask3DScript, OpensOverASpriteInTheWorld) {
    TestGame game("Main");
    const auto sprite = engine::create("thing")->add<engine::SpriteRenderer>();
    sprite->setSprite(engine::load<engine::Sprite>("circleImg"));
    sprite->object()->setPosition({3, 1, 0});
    const ObjectRef layer = engine::create("layer", engine::find("PopupUI"));
    layer->makeRect();
    const auto mask = layer->add<GuideMask3DScript>();
    mask->TargetCamera(engine::Camera::main());
    mask->Target(sprite);
    EXPECT_NEAR(mask->Vertices()[4].x, 300 - 128, 0.1);
    EXPECT_FALSE(mask->isHit(kMiddle + Vec2(300, 100), engine::Camera::main()));
    EXPECT_TRUE(mask->isHit(kMiddle, engine::Camera::main()));
}

TEST(GuiderMan, AFreshTipOutlastsHastyTapsAndTheNextTapCountsOnce) {
    TestGame game("Main");
    const auto guider = GuiderMan::getInstance();
    int taps = 0;
    guider->initTouchEvent(false);
    guider->addStencil();
    guider->showDark();
    guider->showTutorial(9100);
    guider->regTouchClippingEvent([&] { ++taps; }, true);
    game.step();
    game.engine().tap(kBeside);
    game.engine().tap(kBeside);
    EXPECT_EQ(taps, 0);
    game.advance(0.5);
    game.engine().tap(kBeside);
    game.engine().tap(kBeside);
    EXPECT_EQ(taps, 1);
    guider->hideAll();
    EXPECT_FALSE(TestGuide::find());
}

TEST(GuiderMan, TheFirstDarkLayerOfAPageHasNoHole) {
    TestGame game("Main");
    int taps = 0;
    GuiderMan::getInstance()->registerFTETouchCallback([&] { ++taps; });
    GuiderMan::getInstance()->showDark();
    game.step();
    game.engine().tap(Vec2(20, 20));
    EXPECT_EQ(taps, 1);
    EXPECT_FALSE(TestGuide::hand());
}

TEST(GuiderMan, TheFirstLevelsStepFinishesTheTwoBeforeItToo) {
    TestGame game("Main");
    storage().guiderStepArray.clear();
    for (int i = 0; i < 2; ++i) GuiderMan::getInstance()->saveStep(GuiderStep::LEVEL_BEGIN);
    EXPECT_EQ(PlayerPrefsEx::GetString("SaveGuiderStep", ""), "5#1#4");
}

TEST(UserGuidPopup, AdviceAfterALostLevelStandsStill) {
    TestGame::Options options = TestRestaurant::withLessons(5062);
    options.prepare = [] {
        TestLevel::reach(5062)();
        MapmarketController::getInstance()->UnlockMap("5");
    };
    TestGame game(options);
    game.until(TestGuide::isDark, 300);  // the time runs out while guests still wait
    const auto place = [] { return TestGuide::find()->des->find("box")->position().xy(); };
    const Vec2 first = place();
    game.advance(0.5);
    EXPECT_NEAR((place() - first).length(), 0, 0.01) << TestGuide::tip();
}
