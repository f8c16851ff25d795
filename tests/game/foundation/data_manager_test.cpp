/*
 * Covers two kinds of stored values: those kept per object until the page changes, and
 * dictionaries written into saves. The first are asked for before and after scene loads, which
 * take effect with the next engine step. The second go to JSON and back and are compared as text,
 * because existing saves depend on that exact form.
 */
#include "game/foundation/util/data_manager.h"

#include "engine/scene/template.h"
#include "tests/support/test_engine.h"

using namespace engine;
using namespace zr;
using Shortcuts = DataManagerShortcuts;

namespace {

// Registers a scene without objects, so that loading it changes nothing but the page.
void addScene(const char* name) {
    auto scene = std::make_unique<Template>();
    scene->isScene = true;
    scene->tree = parseJson(R"({"roots": []})");
    resources().add(concat(name, ".scene"), std::move(scene));
}

TEST(DataManager, IsEmptiedByAPageSwitchAndKeptByAnAdditiveLoad) {
    TestEngine engine;
    for (const char* name : {"Map", "Overlay", "Kitchen"}) addScene(name);
    loadScene("Map");
    engine.step();
    const Ref<Object> box = create("box");
    // Without this the box would go away with its page, and nothing could be asked about it after
    // the switch.
    keep(box);
    box->setLocalScale(2);
    EXPECT_EQ(Shortcuts::RestingLocalScale(box), Vec3(2, 2, 2));
    Shortcuts::SaveUserData(box, "speed", 1.5f);
    box->setLocalScale(3);
    loadScene("Overlay", SceneMode::Additive);
    engine.step();
    EXPECT_EQ(Shortcuts::RestingLocalScale(box), Vec3(2, 2, 2)) << "the first one counts for the whole scene";
    EXPECT_EQ(Shortcuts::GetUserData(box, "speed").get<float>(), 1.5f);
    loadScene("Kitchen");
    engine.step();
    EXPECT_FALSE(Shortcuts::ContainsSavedLocalScale(box));
    EXPECT_TRUE(Shortcuts::GetUserData(box, "speed").isNone());
    // The switch dropped the stored 2, so this call takes the scale that the box has now as the
    // new resting one.
    EXPECT_EQ(Shortcuts::RestingLocalScale(box), Vec3(3, 3, 3));
}

enum class Spice { Salt = 1, Pepper = 4 };
ENGINE_ENUM(Spice, Salt, Pepper)
struct Jar {
    int grams = 0;
    std::string label;
    FIELDS(grams, label)
};
struct Shelf {
    DictionaryEx<int, bool> open;
    DictionaryEx<Spice, std::vector<Jar>> jars;
    FIELDS(open, jars)
};

TEST(StoredDictionary, HasTheFormThatSavesHold) {
    Shelf shelf;
    shelf.open[7] = true;
    shelf.open[3] = false;
    shelf.jars[Spice::Pepper] = {{20, "black"}};
    const std::string text = toRecordJson(shelf);
    // Each dictionary is an object whose "data" holds its JSON as a string, hence the escaped
    // quotes. Enum keys are written by name, and entries keep the order of insertion: 7 before 3.
    EXPECT_EQ(text, R"({"open":{"data":"{\"7\":true,\"3\":false}"},)"
                    R"("jars":{"data":"{\"Pepper\":[{\"grams\":20,\"label\":\"black\"}]}"}})");
    const auto read = fromRecordJson<Shelf>(text);
    EXPECT_EQ(read.open.keys(), (std::vector<int>{7, 3}));
    EXPECT_EQ(read.jars.get(Spice::Pepper).at(0).label, "black");
    // A missing field, an empty string and an empty object all read as an empty dictionary; broken
    // JSON throws.
    for (const char* empty : {R"({})", R"({"open":{"data":""}})", R"({"open":{"data":"{}"}})"})
        EXPECT_TRUE(fromRecordJson<Shelf>(empty).open.empty()) << empty;
    EXPECT_THROW(fromRecordJson<Shelf>(R"({"open":{"data":"{7"}})"), DataError);
}

}
