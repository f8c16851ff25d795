/*
 * Checks that pictures and sprites load from a content folder, keep their pixels when a file is
 * damaged, and let go of card data with the page that needed it. The first test writes a picture
 * and an atlas into a temporary folder, loads them through a running engine, then overwrites the
 * picture and reloads while holding the same texture reference. The second puts in its own painter
 * to watch onCard, and the last gives damaged bytes straight to the decoder without an engine.
 */
#include "engine/draw/texture.h"

#include "engine/app/parts.h"
#include "engine/data/files.h"
#include "engine/draw/visible.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"

using namespace engine;

namespace {

// Red equals alpha here, 128 each, which is full red already multiplied by its alpha. The picture
// can therefore go through a PNG file and come back with the same bytes.
Pixels halfTransparentRed() {
    Pixels pixels(4, 2);
    for (size_t i = 0; i < pixels.bytes.size(); i += 4) {
        pixels.bytes[i] = 128;
        pixels.bytes[i + 3] = 128;
    }
    return pixels;
}

TEST(Texture, SurviveTheirFilesAndAtlasesNameTheirParts) {
    const TestFolder temporary;
    const std::string folder = temporary;
    files::makeFolders(folder);
    ASSERT_TRUE(writePng(folder + "/Icons.png", halfTransparentRed()));
    files::write(folder + "/Icons.atlas",
                 R"({"texture": "Icons.png", "sprites": {"coin": {"rect": [1, 0, 2, 2], "border": [1, 0, 1, 0]}}})");
    files::write(folder + "/Broken.png", "\x89PNG and then nothing");
    TestEngine::Options options;
    options.content = {folder};
    TestEngine engine(std::move(options));

    const Ref<Sprite> coin = load<Sprite>("icons#coin");
    ASSERT_TRUE(coin);
    // The picture is 4 by 2 pixels, so the rect [1, 0, 2, 2] starts at 1/4 of the width and spans
    // 2/4 of the width and 2/2 of the height.
    EXPECT_EQ(coin->uv(), Rect(0.25f, 0, 0.5f, 1));
    EXPECT_EQ(load<Sprite>("icons#gem"), nullptr);
    EXPECT_TRUE(resources().exists<Sprite>("Icons#coin") && !resources().exists<Sprite>("Icons#gem"));
    EXPECT_EQ(load<Sprite>("Icons.png")->size(), Vec2(4, 2)) << "a lone picture is a sprite too";
    EXPECT_EQ(load<Texture>("Broken"), nullptr);

    const Ref<Texture> texture = coin->texture;
    texture->dropPixels();
    EXPECT_EQ(texture->pixels().bytes, halfTransparentRed().bytes) << "read again, with colours multiplied by alpha";

    Pixels other(64, 64);
    // Alpha is 255 in every pixel, so multiplying colours by it changes nothing and the reloaded
    // bytes can be compared directly.
    for (size_t i = 0; i < other.bytes.size(); ++i) other.bytes[i] = i % 4 == 3 ? 255 : uint8_t(i * i / 7);
    const std::string whole = encodePng(other);
    files::write(folder + "/Icons.png", whole.substr(0, whole.size() / 2));
    files::touch(folder + "/Icons.png", 5);
    resources().reload();
    EXPECT_EQ(texture->pixels().bytes, halfTransparentRed().bytes) << "a broken file changes nothing";
    files::write(folder + "/Icons.png", whole);
    files::touch(folder + "/Icons.png", 9);
    resources().reload();
    EXPECT_EQ(texture->pixels().bytes, other.bytes);
}

TEST(Texture, WhatAPagePreparesStaysOnTheCardUntilThePageEnds) {
    struct Card final : Painter {
        void begin(Color) override {}
        void prepare(const Texture& texture) override { texture.onCard = std::make_shared<int>(); }
        void draw(const Texture*, std::span<const Vertex>, std::span<const int>, const std::optional<Rect>&) override {}
        Pixels readBack() override { return {}; }
        void end() override {}
    };
    const TestFolder folder;
    ASSERT_TRUE(writePng(folder / "Icons.png", halfTransparentRed()));
    TestEngine engine({.content = {folder}});
    engine.app().parts().painter = std::make_unique<Card>();

    const Ref<Texture> texture = load<Texture>("Icons");
    const Ref<Object> page = create("page");
    prepareToDraw(*texture, page);
    // The page is destroyed at the end of the first round, so the second round repeats the same
    // steps and expects onCard to be empty.
    for (const bool lives : {true, false}) {
        engine.steps(10);
        resources().freeUnused();
        EXPECT_EQ(bool(texture->onCard), lives);
        if (lives) destroy(page);
    }
}

TEST(Texture, DamagedBytesAreNoPicture) {
    std::string png = encodePng(halfTransparentRed());
    EXPECT_TRUE(decodePicture(png));
    for (const std::string& bytes : {std::string(), std::string("GIF89a"), png.substr(0, png.size() / 2),
                                     std::string("\xff\xd8\xff\xe0 no picture at all")})
        EXPECT_FALSE(decodePicture(bytes)) << bytes.size();
}

}
