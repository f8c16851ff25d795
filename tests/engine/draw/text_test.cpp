#include "engine/draw/text_layout.h"
#include "tests/support/test_engine.h"

using namespace engine;

namespace {

float widthOf(const std::string& text) {
    TextLayout layout;
    TextStyle style;
    style.wrap = false;
    layout.update(text, style, {});
    return layout.size().x;
}

std::string linesOf(const std::string& text, float width) {
    TextLayout layout;
    layout.update(text, TextStyle(), {width, 500});
    return joinTexts(layout.lines(), "|");
}

TEST(TextLayout, BreakAsTheirLanguageWantsIt) {
    TestEngine engine;
    struct {
        const char *text, *room, *lines;
    } cases[] = {
        {"all the guests", "all the g", "all the|guests"},
        {"one\ntwo", "one two", "one|two"},
        {"a  b", "a", "a|b"},
        {"Kartoffelsuppe", "Kartoffel", "Kartoffel|suppe"},  // longer than the line: cut
        {"it is -5", "it is -", "it is|-5"},
        {"une île ! Ici", "une île", "une|île !|Ici"},
        {"顾客正在等待", "顾客正", "顾客正|在等待"},
        {"料理、料理", "料理", "料|理、|料理"},  // no line begins with a comma
        {"だ「味」", "だ「味", "だ|「味」"},
        {"손님이 기다려요", "손님이 기다", "손님이|기다려요"},  // Korean breaks between words
        {"第 8 關", "第 8 ", "第|8 關"},                        // a number stays with its unit
    };
    for (const auto& c : cases) EXPECT_EQ(linesOf(c.text, widthOf(c.room) + 0.1f), c.lines) << c.text;
}

TEST(TextLayout, CentredLinesAreAboutEquallyLong) {
    TestEngine engine;
    struct {
        const char *text, *room, *lines;
    } cases[] = {
        {"Play longer and reach the target!", "Play longer and reach the", "Play longer and|reach the target!"},
        {"Gone!\nPlay longer and reach the target!", "Play longer and reach the",
         "Gone!|Play longer and|reach the target!"},
        {"New: pizza to take away!", "pizza to take away!", "New: pizza to|take away!"},
        {"Puis servez-les tous vite", "Puis servez-les", "Puis servez-les|tous vite"},
        {"吹き出しが注文です。バーガーですね！", "吹き出しが注文です。バーガー",
         "吹き出しが注文です。|バーガーですね！"},  // no word is torn
        {"新登場：お持ち帰り", "新登場：お持ち", "新登場：|お持ち帰り"},
        {"어서 오세요! 먼저 만들고 구워요.", "먼저 만들고 구워요.",
         "어서 오세요!|먼저 만들고 구워요."},  // rather after a sentence than after a word
        {"この店の料理が大好き", "この店の料理が大", "この店の料理が|大好き"},  // not after の
        {"沒有客人了，但還沒達成目標。", "但還沒達成目標。", "沒有客人了，|但還沒達成目標。"},
    };
    for (const auto& c : cases) EXPECT_EQ(linesOf(c.text, widthOf(c.room) + 0.1f), c.lines) << c.text;
}

TEST(TextLayout, TagsChangeAPart) {
    TestEngine engine;
    EXPECT_EQ(linesOf("<color=#ff0000>red</color> <b>and</b> <size=80%>small</size>", 900), "red and small");
    EXPECT_EQ(linesOf("1 < 2 <i>x</i> <size=much> <color=red>", 900), "1 < 2 <i>x</i> <size=much> <color=red>");
    EXPECT_NEAR(widthOf("<size=200%>soup</size>"), 2 * widthOf("soup"), 0.5f);
    EXPECT_NEAR(widthOf("a<size=50%>b<size=18>c</size></size>d"), widthOf("ad") + widthOf("bc") / 2, 1);
    EXPECT_GT(widthOf("<b>soup</b>"), widthOf("soup"));
}

TEST(TextLayout, ShrinkUntilTheyFit) {
    TestEngine engine;
    TextLayout layout;
    TextStyle style;
    style.size = 40;
    style.minSize = 10;
    style.wrap = false;
    const float whole = widthOf("Continue") * 40 / style.size;
    layout.update("Continue", style, {whole / 2, 100});
    EXPECT_LE(layout.size().x, whole / 2 + 1);
    EXPECT_GT(layout.size().x, whole / 2 - 10) << "not smaller than needed";
    style.minSize = 30;
    layout.update("Continue", style, {whole / 2, 100});
    EXPECT_FLOAT_EQ(layout.fontSize(), 30) << "never below the smallest size";
    layout.update("Go", style, {whole / 2, 100});
    EXPECT_FLOAT_EQ(layout.fontSize(), 40);
}

}
