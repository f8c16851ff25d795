/*
 * Builds small atlases in memory and checks how a holder puts their pictures on an image, a raw
 * image or a sprite renderer. A holder gets its atlas and picture name, sets the sprite of the
 * target beside it and, where asked, its size and the offset of its object. Atlases are registered
 * as resources and loaded back, so that holders refer to them as they would to loaded content.
 */
#include "engine/scene/world.h"
#include "game/game.h"
#include "game/ui/dynamic_texture/dynamic_texture_adapters.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "tests/support/test_engine.h"

using namespace TSLibraryVestaDynamicTexture;
using engine::Ref;
using engine::Vec2;
using engine::Vec3;

namespace {

struct DynamicTextureTest : testing::Test {
    TestEngine engine{{.classes = zr::registerGame}};
    void SetUp() override {
        engine::resources().add("DynamicTextureSetting", std::make_unique<DynamicTextureSettingAsset>());
    }

    /// An atlas with these pictures, each 40 × 20 pixels.
    static Ref<DynamicTexture> atlas(const std::string& path, const std::vector<std::string>& names) {
        // The texture is registered first because the atlas and its sprites all refer to it. The
        // atlas itself is moved into the resources last, so it has to be complete by then and is
        // returned through load().
        auto made = std::make_unique<DynamicTexture>();
        engine::resources().add(path + " picture", engine::Texture::of(engine::Pixels(256, 128)));
        made->texture = engine::load<engine::Texture>(path + " picture");
        made->texSizeScale = 1;
        for (const std::string& name : names) {
            made->Add(name, {0, 0, 40, 20}, made->texture);
            auto sprite = std::make_unique<engine::Sprite>();
            sprite->texture = made->texture;
            sprite->rect = {0, 0, 40, 20};
            engine::resources().add(path + " " + name, std::move(sprite));
            // Relies on Add() putting the new entry at the end of spriteInfos.
            made->spriteInfos.back()->sprite = engine::load<engine::Sprite>(path + " " + name);
        }
        engine::resources().add(path, std::move(made));
        return engine::load<DynamicTexture>(path);
    }
    template <class Target>
    static Ref<DynamicTextureHolder> holderOn(const char* name) {
        const Ref<engine::Object> object = engine::create(name);
        // The target is added before the holder, so it is already there when the holder starts.
        object->add<Target>();
        return object->add<DynamicTextureHolder>();
    }
};

TEST_F(DynamicTextureTest, ShowByNameAndANewAtlasForgetsTheName) {
    const auto icons = atlas("icons", {"coin", "gem"}), others = atlas("others", {"coin", "bell"});
    const auto holder = holderOn<engine::Image>("icon");
    const auto image = holder->get<engine::Image>();
    holder->spriteName("gem");
    EXPECT_EQ(holder->spriteName(), "") << "without an atlas a name means nothing";

    holder->SetContent(icons, "gem");
    EXPECT_EQ(image->sprite(), icons->GetSpriteInfo("gem")->sprite);
    EXPECT_EQ(holder->rect(), engine::Rect(0, 0, 40, 20));
    // Setting the same atlas again keeps the name; only a different atlas clears it.
    holder->dynamicTextureAsset(icons);
    EXPECT_EQ(holder->spriteName(), "gem");
    holder->dynamicTextureAsset(others);
    EXPECT_EQ(holder->spriteName(), "");
    holder->spriteName("Bell");
    EXPECT_FALSE(image->sprite()) << "names are exact, and an unknown one clears the picture";
}

TEST_F(DynamicTextureTest, AreFoundByWords) {
    const auto icons = atlas("icons", {"big_Coin", "coin", "COIN_BIGGER", ""});
    struct {
        const char* match;
        std::vector<std::string> found;
    } cases[] = {
        {"Coin  big", {"big_Coin", "COIN_BIGGER"}}, {"gem", {}}, {"", {"big_Coin", "coin", "COIN_BIGGER", ""}}};
    for (const auto& c : cases) {
        std::vector<std::string> names;
        for (const auto& info : icons->GetListOfSprites(c.match)) names.push_back(info->name);
        EXPECT_EQ(names, c.found) << c.match;
    }
    // The atlas has entries 0 to 3, so 4 is the first index past the end. Both bad indices give an
    // empty rect.
    EXPECT_EQ(icons->RectAt(4).rect, engine::Rect());
    EXPECT_EQ(icons->RectAt(-1).rect, engine::Rect());
    EXPECT_EQ(DynamicTexture().GetCenterOffset(true), Vec2());
}

TEST_F(DynamicTextureTest, OnlyASingleTrimmedPictureMovesItsObject) {
    const auto single = atlas("single", {"coin"}), several = atlas("several", {"coin", "gem"});
    single->offset = several->offset = {10, -4};
    // On a canvas the offset counts as it is. In the world it is divided by 100 and multiplied by
    // the scale: 10 / 100 * 2 = 0.2 and -4 / 100 * 2 = -0.08. An atlas of two pictures has no
    // single trimmed picture that the offset could belong to, so it moves nothing.
    struct {
        const char* what;
        bool onCanvas;
        float scale;
        EOffsetMode mode;
        Ref<DynamicTexture> asset;
        Vec3 moved;
    } cases[] = {{"canvas", true, 1, EOffsetMode::Simple, single, {10, -4}},
                 {"world, twice as large", false, 2, EOffsetMode::Simple, single, {0.2f, -0.08f}},
                 {"complex moves twice as far", true, 1, EOffsetMode::Complex, single, {20, -8}},
                 {"manual", true, 1, EOffsetMode::Manual, single, {}},
                 {"an atlas", true, 1, EOffsetMode::Simple, several, {}}};
    for (const auto& c : cases) {
        const auto holder = holderOn<engine::SpriteRenderer>(c.what);
        if (c.onCanvas) holder->object()->makeRect();
        holder->object()->setLocalScale(c.scale);
        holder->applyOffset = true;
        holder->offsetMode = c.mode;
        holder->SetContent(c.asset, "coin");
        const Vec3 at = holder->object()->localPosition();
        EXPECT_NEAR(at.x, c.moved.x, 1e-5) << c.what;
        EXPECT_NEAR(at.y, c.moved.y, 1e-5) << c.what;
    }
}

TEST_F(DynamicTextureTest, PlainChildrenStayWhereTheyWere) {
    const auto holder = holderOn<engine::SpriteRenderer>("parent");
    const Ref<engine::Object> child = engine::create("child", holder->object());
    child->setLocalPosition({5, 5});
    const auto single = atlas("single", {"coin"});
    single->offset = {100, 0};
    holder->dynamicTextureAsset(single);
    // The positions have to be stored before the offset is applied, since the revert returns to
    // them.
    holder->UpdateOriginalPositionComplex(false);
    holder->ApplyOffsetToPositionComplex();
    // 100 pixels are 1 unit, so the child goes from 5 to 4 within its parent, which makes up for
    // the move of the parent.
    EXPECT_EQ(child->localPosition(), Vec3(4, 5));
    holder->RevertToOriginalPositionComplex();
    EXPECT_EQ(child->localPosition(), Vec3(5, 5));
    EXPECT_EQ(holder->object()->localPosition(), Vec3());
}

TEST_F(DynamicTextureTest, TakeTheSizeThatTheirTargetWants) {
    const auto icons = atlas("icons", {"coin", "gem"});
    icons->currentSize({200, 100});
    icons->pixelsPerUnit = 50;
    icons->GetSpriteInfo("coin")->originWidth = 70;

    const auto image = holderOn<engine::Image>("image");
    image->isAutoNativeSize = true;
    image->SetContent(icons, "coin");
    // The width comes from originWidth, not from the 40 pixels of the rect.
    EXPECT_EQ(image->object()->rect()->size(), Vec2(70, 128));

    const auto raw = holderOn<engine::RawImage>("raw");
    raw->isAutoNativeSize = raw->useOriginSize = true;
    raw->dynamicTextureAsset(icons);
    // The current size is scaled by 100 / 50 pixels per unit, so 200 × 100 becomes 400 × 200.
    EXPECT_EQ(raw->object()->rect()->sizeDelta(), Vec2(400, 200));

    const auto world = holderOn<engine::SpriteRenderer>("world");
    world->get<engine::SpriteRenderer>()->size = {3, 2};
    world->object()->setLocalScale(4);
    world->isAutoNativeSize = true;
    world->SetContent(icons, "gem");
    // In the world the size of the renderer is left alone and the scale of the object is reset
    // from 4 to 1.
    EXPECT_EQ(world->get<engine::SpriteRenderer>()->size, Vec2(3, 2));
    EXPECT_EQ(world->object()->localScale(), Vec3(1, 1, 1));
}

}
