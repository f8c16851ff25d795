#include "engine/draw/skeleton.h"
#include "tests/support/test_engine.h"

using namespace engine;

namespace {

/// One bone with a picture; "rise" moves it up by 1 in a second, "turn" lasts half a second.
struct SkeletonTest : testing::Test {
    TestEngine engine;
    std::unique_ptr<Texture> texture = Texture::of(Pixels(100, 100));
    std::unique_ptr<Sprite> sprite = Sprite::whole(texture.get());
    SkeletonData data;
    Ref<Skeleton> skeleton;
    std::vector<std::string> ended;

    void SetUp() override {
        data.bones = {{"body", "", {}, {1, 1}, 0}};
        data.slots = {{"body", "body", "plain", Color()}};
        data.skins.resize(2);
        data.skins[0].name = "first";
        data.skins[1].name = "second";
        data.skins[0].pictures["plain"].sprite = sprite.get();
        using Property = SkeletonData::Property;
        data.animations = {
            {"rise", 1, {{"body", Property::Position, {{0, {0, 0}, "", false}, {1, {0, 1}, "", false}}}}},
            {"turn", 0.5f, {{"body", Property::Angle, {{0, {90, 90}, "", false}}}}}};
        data.onLoaded();
        skeleton = create("figure")->add<Skeleton>();
        skeleton->setData(&data);
        skeleton->complete.add([this](const Ref<TrackEntry>& entry) { ended.push_back(entry->name); });
    }
    float height() const { return skeleton->bounds().center().y; }
    std::string playing() const { return skeleton->current(0) ? skeleton->current(0)->name : "nothing"; }
};

TEST_F(SkeletonTest, PlayAndKeepTheLastPose) {
    skeleton->set(0, "rise", false);
    engine.advance(0.5);
    EXPECT_NEAR(height(), 0.5f, 0.01f);
    engine.advance(1);
    EXPECT_NEAR(height(), 1, 0.001f);
    EXPECT_EQ(ended, std::vector<std::string>{"rise"});
    skeleton->set(0, "rise", true);
    engine.advance(2.2);
    EXPECT_EQ(ended.size(), 3u) << "at every end of a loop";
    EXPECT_NEAR(height(), 0.2f, 0.02f);
    skeleton->object()->setActive(false);
    engine.advance(1);
    EXPECT_EQ(ended.size(), 3u) << "stands still while it is hidden";
}

TEST_F(SkeletonTest, PlayPiecesOfAnAnimation) {
    const Ref<TrackEntry> bar = skeleton->set(0, "rise", false);
    bar->animationStart = 0.2f;
    bar->animationEnd = 0.6f;
    bar->timeScale = 0;
    engine.advance(1);
    EXPECT_NEAR(height(), 0.2f, 0.01f) << "speed 0 shows the start";
    EXPECT_TRUE(ended.empty());
    bar->timeScale = 0.4f;
    engine.advance(0.5);
    EXPECT_NEAR(height(), 0.4f, 0.01f);
    engine.advance(1);
    EXPECT_NEAR(height(), 0.6f, 0.01f);
    EXPECT_EQ(ended.size(), 1u);
}

TEST_F(SkeletonTest, QueueWhatComesNext) {
    skeleton->set(0, "turn", false);
    skeleton->add(0, "rise", false);
    engine.advance(0.45);
    EXPECT_EQ(playing(), "turn");
    engine.advance(0.1);
    EXPECT_EQ(playing(), "rise");

    skeleton->clear();
    EXPECT_EQ(playing(), "nothing");
    skeleton->setEmpty(0, 2);
    skeleton->add(0, "turn", false, 2);  // counted from the start of the one before
    skeleton->advance(0);
    engine.advance(1.9);
    EXPECT_EQ(playing(), "");
    engine.advance(0.2);
    EXPECT_EQ(playing(), "turn");
}

TEST_F(SkeletonTest, AnEndMaySetTheNextAnimation) {
    skeleton->complete.add(
        [this](const Ref<TrackEntry>& entry) { skeleton->set(0, entry->name == "rise" ? "turn" : "rise", false); });
    skeleton->set(0, "rise", false);
    engine.advance(1.7);
    EXPECT_EQ(ended, (std::vector<std::string>{"rise", "turn"}));
    EXPECT_EQ(playing(), "rise");
}

TEST_F(SkeletonTest, UnknownNamesChangeNothing) {
    const Ref<TrackEntry> entry = skeleton->set(0, "rise", false);
    engine.advance(0.5);
    EXPECT_EQ(skeleton->set(0, "fly", false), nullptr);
    EXPECT_FALSE(skeleton->setSkin("third"));
    EXPECT_TRUE(skeleton->setSkin("second")) << "pictures that it lacks come from the first";
    EXPECT_EQ(skeleton->current(0), entry);
    EXPECT_NEAR(height(), 0.5f, 0.01f);
    const Ref<Skeleton> empty = create("empty")->add<Skeleton>();
    EXPECT_EQ(empty->set(0, "rise", true), nullptr);
    engine.step();
}

}
