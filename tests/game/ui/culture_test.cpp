/*
 * Switches the game between languages and checks what follows: the words and place of a text,
 * which marked objects are shown, and which font and material a label gets. The tests share one
 * language setting, written by speak(). They then trigger the refresh themselves, by a direct call
 * or by activating the root object.
 */
#include "game/ui/widgets/culture.h"

#include <filesystem>

#include "engine/scene/template.h"
#include "game/foundation/setting_asset.h"
#include "game/game.h"
#include "tests/support/test_engine.h"

using namespace engine;
using namespace zr;
using enum SystemLanguage;

namespace {

void speak(SystemLanguage language) { SettingReader::ScriptableObject()->Language = language; }

struct Languages : testing::Test {
    TestEngine engine{{.classes = zr::registerGame}};
    // speak() writes into this asset, so it has to be registered before a test body runs. The font
    // test loads the built content instead.
    void SetUp() override { resources().add("SettingAsset", std::make_unique<SettingAsset>()); }
};

TEST_F(Languages, HaveTextsOfTheirOwnOrTheDefault) {
    const auto text = create("text")->add<CultureText>();
    text->object()->makeRect();
    text->originalPos = {10, 0};
    text->defaultLangStr.text = "Menu";
    text->otherLangStrs.resize(3);
    text->otherLangStrs[0].langKey = "japanese";
    text->otherLangStrs[0].text = "メニュー";
    text->otherLangStrs[0].offset = {5, 2};
    text->otherLangStrs[1].langKey = "english";
    text->otherLangStrs[1].text = "never";
    text->otherLangStrs[2].langKey = "french";  // neither text nor key
    *CultureText::OnDefaultLangFontLoad = *CultureText::OnOtherLangFontLoad = nullptr;
    *CultureText::OnGetKeyValue = nullptr;
    // Japanese adds its offset to originalPos, 10 + 5 and 0 + 2. German has no entry and falls
    // back to the default at {10, 0}, so offsets do not add up over switches. French has an entry,
    // so its empty text wins over the default.
    struct {
        SystemLanguage language;
        const char* text;
        Vec2 at;
    } cases[] = {
        {English, "Menu", {10, 0}}, {Japanese, "メニュー", {15, 2}}, {German, "Menu", {10, 0}}, {French, "", {10, 0}}};
    for (const auto& c : cases) {
        speak(c.language);
        text->OnLanguageSwitched();
        EXPECT_EQ(text->text(), c.text);
        EXPECT_EQ(text->object()->rect()->anchoredPosition(), c.at) << c.text;
    }
}

TEST_F(Languages, SwitchMarkedObjects) {
    for (const bool chinese : {false, true}) {
        speak(chinese ? Chinese : English);
        const Ref<Object> root = create("root");
        // The root stays inactive until its children and the component exist, so the choice is
        // made with the whole tree in place.
        root->setActive(false);
        const Ref<Object> frame = create("frame", root);
        for (const char* name : {"logo@en", "logo@zh", "tip_en", "tip_zh", "sign@en_zh", "plain"}) create(name, frame);
        const auto marks = root->add<SwitchObjectByLanguage>();
        root->setActive(true);
        std::string seen;
        for (const auto& child : frame->children())
            if (child->activeSelf()) seen += child->name() + " ";
        EXPECT_EQ(seen, chinese ? "logo@zh tip_zh sign@en_zh plain " : "logo@en tip_en plain ");
        EXPECT_EQ(marks->GetTargetLanguageObject("tip")->name(), chinese ? "tip_zh" : "tip_en");
        destroyNow(root);
    }
}

TEST(LanguageFonts, KeepTheLookOfATextByItsNumber) {
    ASSERT_TRUE(std::filesystem::exists(CONTENT_FOLDER "/Gallery.scene")) << "the content is not built";
    TestEngine engine{{.classes = zr::registerGame, .content = {CONTENT_FOLDER}}};
    speak(English);
    const Ref<Object> label = instantiate(load<Template>("Prefabs/Widgets/Label"));
    const auto text = label->get<Text>();
    text->setMaterial(load<Material>("Fonts/POETSENONE-REGULAR SDF 03.mat"));
    // The cases build on each other. With -1 the label keeps number 03 across fonts, 2 selects 02,
    // and the German case passes 0 and still shows the 02 of the case before.
    struct {
        SystemLanguage language;
        int number;
        const char* look;
    } cases[] = {{Japanese, -1, "NotoSansJP-Bold SDF 03"},
                 {Korean, -1, "SourceHanSansSC-Bold SDF 03"},
                 {Korean, 2, "SourceHanSansSC-Bold SDF 02"},
                 {German, 0, "POETSENONE-REGULAR SDF 02"}};
    for (const auto& c : cases) {
        speak(c.language);
        label->get<TextMeshProFontAdaptor>()->RefreshTextMeshPro(c.number);
        EXPECT_EQ(text->sharedMaterial()->name(), c.look);
        EXPECT_TRUE(std::string(c.look).starts_with(text->font()->name())) << c.look;
    }
}

}
