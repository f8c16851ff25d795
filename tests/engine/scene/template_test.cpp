/*
 * Checks how prefab and scene files become objects: building and linking them, finding faults in
 * them, swapping scenes and reading changed files again. Each test writes its first files into the
 * fixture's folder, then calls start(), which runs an engine on that folder with Lamp and Door
 * registered by name. After that the tests load by name and compare the live objects with the
 * text.
 */
#include "engine/scene/template.h"
#include "engine/data/files.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"

using namespace engine;

namespace {

enum class Mood { Happy, Angry };
ENGINE_ENUM(Mood, Happy, Angry)

class Lamp : public Component {
public:
    std::string heard;
    void hear(const std::string& text) { heard = text; }
    void fields(Fields& f) override {
        Component::fields(f);
        // Under this name sendTo() reaches hear() without knowing the class; a name that is not
        // listed, such as "Unknown" below, makes it return false.
        f.message("Hear", &Lamp::hear);
    }
};

class Door : public Component {
public:
    struct Step {
        float wait = 1;
        Ref<Object> target;
        FIELDS(wait, target)
    };
    Mood mood = Mood::Happy;
    Vec2 size{1, 2};
    Color paint;
    std::vector<Step> steps;
    Ref<Lamp> lamp;
    Ref<Template> more;
    Ref<Curve> curve;
    // Stays -1 until the door awakes, then tells whether lamp was already set at that moment: 1 if
    // so, 0 if not.
    int awakeLamps = -1;
    void fields(Fields& f) override {
        Component::fields(f);
        // Required makes check() report a door whose lamp is not set; the other fields may be left
        // out of a file.
        f("mood", mood)("size", size)("paint", paint)("steps", steps)("lamp", lamp, Required)("more", more)("curve",
                                                                                                            curve);
    }

protected:
    void onAwake() override { awakeLamps = lamp ? 1 : 0; }
};

/// For what ends with a scene, that scene is still the active one.
class SceneNamer : public Component {
    void onDestroy() override { EXPECT_EQ(activeScene(), "One"); }
};

struct TemplateTest : testing::Test {
    TestFolder folder;
    std::unique_ptr<TestEngine> engine;
    void write(const std::string& path, std::string_view text) { files::write(folder / path, text); }
    void start() {
        TestEngine::Options options;
        options.content = {folder};
        options.classes = [](Registry& r) {
            r.add<Lamp, Component>("Lamp");
            r.add<Door, Component>("Door");
        };
        engine = std::make_unique<TestEngine>(std::move(options));
    }
};

TEST_F(TemplateTest, BuildWithFieldsReferencesAndNestedTemplates) {
    write("Widgets/Lamp.prefab",
          R"({"name": "Lamp", "children": [{"name": "bulb", "components": [{"type": "Lamp"}]}]})");
    write("House.prefab",
          R"({"name": "House", "layer": "UI", "pos": [9, 9, -3], "rect": {"size": [200, 100]}, "components": [
        {"type": "Door", "mood": "Angry", "size": [3, 4], "paint": "#FF000080", "lamp": "#left/bulb", "more": "widgets/lamp",
         "curve": [[0, 0], [1, 2]], "steps": [{"target": "#twin[1]"}, {"wait": 2, "target": "#"}]}],
        "children": [{"use": "Widgets/Lamp", "name": "left", "pos": [1, 2], "set": {"bulb": {"active": true, "tag": "x"}}},
                     {"name": "twin"}, {"name": "twin", "rect": {"min": [0, 0], "max": [1, 1], "off": [10, 20, 30, 40]}}]})");
    start();
    // Names are found whatever their case and with or without the extension: "house" here,
    // "widgets/lamp" in the file and "Widgets/Lamp.prefab" below.
    const Ref<Object> house = instantiate(load<Template>("house"));
    const Ref<Door> door = house->get<Door>();
    EXPECT_EQ(door->mood, Mood::Angry);
    EXPECT_EQ(door->size, Vec2(3, 4));
    EXPECT_EQ(door->paint, Color::bytes(255, 0, 0, 128));
    EXPECT_EQ(door->lamp->object()->parent()->name(), "left");
    EXPECT_EQ(door->awakeLamps, 1) << "references are set before the first awake";
    EXPECT_EQ(door->more, load<Template>("Widgets/Lamp.prefab"));
    EXPECT_FLOAT_EQ(door->curve->evaluate(1), 2);
    // Children of the same name are told apart by an index from zero, so "#twin[1]" is the second
    // twin, which comes third after "left".
    EXPECT_EQ(door->steps[0].target, house->child(2));
    EXPECT_EQ(door->steps[1].target, house);
    EXPECT_EQ(house->localPosition(), Vec3(0, 0, -3)) << "a frame has its place from its own members";
    EXPECT_EQ(house->child(1)->layer(), objectLayer("UI"));
    // The anchors span the parent's 200 by 100 and off moves the edges inwards: 200 - 10 - 30 =
    // 160 wide and 100 - 20 - 40 = 40 high, measured from a pivot in the middle.
    EXPECT_EQ(house->child(2)->rect()->rect(), Rect(-80, -20, 160, 40));
    EXPECT_EQ(house->find("left/bulb")->tag(), "x");
    EXPECT_TRUE(sendTo("bulb", "Hear", "ring"));
    EXPECT_EQ(door->lamp->heard, "ring");
    EXPECT_FALSE(sendTo("bulb", "Unknown"));
    EXPECT_TRUE(check(*load<Template>("House")).empty());
}

TEST_F(TemplateTest, CheckFindsEveryFault) {
    struct {
        const char *tree, *fault;
    } cases[] = {
        {R"({"name": "x", "components": [{"type": "Dor"}]})", "there is no component \"Dor\""},
        {R"({"name": "x", "components": [{"type": "Lamp", "colour": 1}]})", "there is no field \"colour\""},
        {R"({"name": "x", "components": [{"type": "Door", "lamp": "#y"}]})", "there is no object \"#y\""},
        {R"({"name": "x", "components": [{"type": "Door", "lamp": "#"}]})", "\"#\" has no Lamp"},
        {R"({"name": "x", "components": [{"type": "Door"}]})", "the field lamp must be set"},
        {R"({"name": "x", "components": [{"type": "Lamp"}, {"type": "Door", "lamp": "#", "mood": "Sad"}]})",
         "mood: expected a known name"},
        {R"({"name": "x", "components": [{"type": "Lamp"}, {"type": "Door", "lamp": "#", "more": "gone"}]})",
         "there is no Template \"gone\""},
        {R"({"name": "x", "children": [{"use": "Case"}]})", "uses itself"},
        {R"({"name": "x", "size": 3})", "an object has no member \"size\""},
        {R"({"name": "x", "pos": "left"})", "pos: expected a list of numbers"},
        {R"({"name": "x", "set": {"y": {"active": false}}})", "there is no object \"y\""},
    };
    // The "uses itself" case needs this file on disk: check() has to notice the circle and come to
    // an end instead of following it.
    write("Case.prefab", R"({"name": "Case", "children": [{"use": "Case"}]})");
    start();
    for (const auto& c : cases) {
        Template file;
        file.tree = parseJson(c.tree);
        std::string all;
        for (const ContentFault& fault : check(file)) all += fault.place + ": " + fault.text + "\n";
        EXPECT_NE(all.find(c.fault), std::string::npos) << c.fault << "\nbut found:\n" << all;
    }
    // Checking leaves no objects behind, though the trees above are all named "x".
    EXPECT_EQ(find("x"), nullptr);
}

TEST_F(TemplateTest, FaultsNameTheirLineAndCommentsAreSkipped) {
    write("Inner.prefab", R"({"name": "inner"})");
    // The comment holds an open brace and a lone quote mark, the tag holds slashes and an escaped
    // backslash before its closing quote. A reader that mixed up comments and strings would lose
    // its place here.
    write("Outer.prefab", R"(// a comment with a { and a "
        {"name": "outer", "tag": "no // comment \\", "children": [
          {"use": "Inner", "size": 3},  // another
          {"name": "door", "rect": {}, "components": [
            {"type": "Door", "lamp": "#gone"}]}]})");
    start();
    std::vector<std::string> places;
    for (const ContentFault& fault : check(*load<Template>("Outer")))
        places.push_back(lower(split(fault.place, " ")[0]));
    EXPECT_EQ(places, (std::vector<std::string>{"outer.prefab:3:", "outer.prefab:5:", "outer.prefab:5:"}));
}

TEST_F(TemplateTest, ScenesReplaceEachOtherAndKeptObjectsStay) {
    write("One.scene", R"({"roots": [{"name": "first"}, {"name": "kept"}]})");
    // The leading slash starts the path at the roots of the scene. The lamp stands later in the
    // file than the door, so the reference cannot be resolved while the door is being read.
    write("Two.scene", R"({"roots": [{"name": "second", "components": [{"type": "Door", "lamp": "#/third/a"}]},
                                     {"name": "third", "children": [{"name": "a", "components": [{"type": "Lamp"}]}]}]})");
    start();
    std::vector<std::string> told;
    sceneLoaded().add([&](const std::string& name, SceneMode) { told.push_back("+" + name); });
    sceneUnloaded().add([&](const std::string& name) {
        told.push_back("-" + name);
        EXPECT_EQ(activeScene(), name);
    });
    const SceneLoad one = loadScene("One");
    // Loading waits for the next step, so what the scene holds can be looked up only after it.
    EXPECT_FALSE(one.done());
    engine->step();
    EXPECT_TRUE(one.done() && find("first"));
    keep(find("kept"));
    find("first")->add<SceneNamer>();
    loadScene("Two");
    // A scene that does not exist ends as done and failed, and neither event tells of it.
    const SceneLoad none = loadScene("Nowhere", SceneMode::Additive);
    engine->step();
    EXPECT_TRUE(none.done() && none.failed());
    EXPECT_TRUE(find("kept") && find("second/") == nullptr && find("third/a") && !find("first"));
    EXPECT_EQ(find("second")->get<Door>()->lamp, find("third/a")->get<Lamp>());
    EXPECT_EQ(told, (std::vector<std::string>{"+One", "-One", "+Two"}));
    EXPECT_EQ(activeScene(), "Two");
}

TEST_F(TemplateTest, ChangedFilesAreReadIntoWhatIsInUse) {
    write("Old.prefab", R"({"name": "Old"})");
    write("curve.asset", R"({"type": "Curve", "keys": [{"time": 0, "value": 1}]})");
    start();
    const Ref<Template> file = load<Template>("Old");
    const Ref<Curve> curve = load<Curve>("curve");
    EXPECT_EQ(resources().reload(), 0);
    write("Old.prefab", R"({"name": "New"})");
    write("curve.asset", R"({"type": "Curve", "keys": [{"time": 0, "value": 2}]})");
    // Two writes in quick succession may carry the same file time, so the time is moved on by
    // hand; the broken file below gets yet another one.
    for (const char* name : {"Old.prefab", "curve.asset"}) files::touch(folder / name, 5);
    EXPECT_EQ(resources().reload(), 2);
    // The reference taken before the change gives the new content, as reload() fills the resource
    // that is in use.
    EXPECT_EQ(instantiate(file)->name(), "New");
    EXPECT_EQ(curve->evaluate(0), 2);
    write("Old.prefab", "{");
    files::touch(folder / "Old.prefab", 9);
    resources().reload();
    EXPECT_EQ(instantiate(file)->name(), "New") << "a broken file changes nothing";
}

}
