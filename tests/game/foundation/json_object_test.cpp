/*
 * Checks how lenient JSON text is read, how values are converted on request and how they are
 * written back. Most cases go through text: the input is parsed, printed by ToString and compared
 * as a string, and a JSONException is compared by its message. The wording of the errors and their
 * character positions are therefore part of what is expected.
 */
#include "game/foundation/util/json_object.h"

#include "engine/engine.h"
#include "tests/support/test_engine.h"

using namespace zr;

namespace {

std::string read(const std::string& text) {
    try {
        return JSONObject(text).ToString();
    } catch (const JSONException& error) { return error.what(); }
}

// Whole numbers that fit an int come out bare, other numbers and words as quoted text. 017 is read
// as octal, 1 * 8 + 7 = 15, 08 cannot be octal and gives 8, and 12345678901 is beyond 32 bits and
// stays a string.
TEST(JSONObject, ReadsAndSaysWhatIsWrong) {
    struct {
        const char *text, *result;
    } cases[] = {
        {"{a:1;b:'x',}", R"({"a":1,"b":"x"})"},
        {"{a:[1,,2], b:[1,], c:[]}", R"({"a":[1,null,2],"b":[1],"c":[]})"},
        {"{a:0x1F, b:017, c:08, d:1e3, e:12345678901, f:true, g:-5, h:+5, i:-, j:1.5}",
         R"({"a":31,"b":15,"c":8,"d":"1000","e":"12345678901","f":"true","g":-5,"h":5,"i":"-","j":"1.5"})"},
        {R"({"a":"\u00e9\ud83c\udf73<\/b>\n\\"} rest)", "{\"a\":\"é🍳<\\/b>\\n\\\\\"}"},
        {"{'a':1,'a':2}", "Duplicate key \"a\""},
        {"{'a':'x", "Unterminated string at character 7"},
        {R"({a:"\u12)", "Substring bounds error at character 8"},
        {R"({a:"\u12g4"})", "Illegal escape. at character 10"},
        {"{'a':}", "Missing value at character 5"},
        {"{a 1}", "Expected a ':' after a key at character 5"},
        {"{a:1", "Expected a ',' or '}' at character 4"},
        {"{a:(1)}", "A JSONArray text must start with '[' at character 4"},
        {"[1]", "A JSONObject text must begin with '{' at character 1"},
        {"", "A JSONObject text must begin with '{' at character 0"},
    };
    for (const auto& c : cases) EXPECT_EQ(read(c.text), c.result) << c.text;
}

TEST(JSONObject, ReadsTwoHundredLevelsAndNoMore) {
    auto nested = [](int depth) {
        // The object is the first level and the arrays are the other depth - 1, so a depth of 3
        // gives {a:[[]]}.
        return "{a:" + std::string(size_t(depth) - 1, '[') + std::string(size_t(depth) - 1, ']') + "}";
    };
    // The output is longer by the two quotes put around the key.
    EXPECT_EQ(read(nested(200)).size(), nested(200).size() + 2);
    EXPECT_NE(read(nested(201)).find("Nested too deep"), std::string::npos);
    // These brackets are never closed, so the limit must strike on the way down, before the end of
    // the text is reached.
    EXPECT_NE(read("{a:" + std::string(100'000, '[')).find("Nested too deep"), std::string::npos);
}

TEST(JSONObject, ConvertsWhatIsAskedFor) {
    const JSONObject o("{n:12, t:'12', f:'12.5', b:TRUE, o:{x:1}}");
    EXPECT_EQ(o.GetInt("t"), 12);
    EXPECT_EQ(o.GetFloat("f"), 12.5f);
    EXPECT_TRUE(o.GetBool("b") && o.GetBool("n"));
    EXPECT_EQ(o.GetString("o"), R"({"x":1})");
    auto message = [&](auto call) -> std::string {
        try {
            call();
        } catch (const JSONException& error) { return error.what(); }
        return "nothing";
    };
    EXPECT_EQ(message([&] { o.GetInt("f"); }), R"(JSONObject["f"] is not an int.)");
    EXPECT_EQ(message([&] { o.GetInt("none"); }), R"(JSONObject["none"] not found.)");
    EXPECT_EQ(message([&] { o.GetJSONObject("n"); }), R"(JSONObject["n"] is not a JSONObject.)");
}

TEST(JSONObject, WritesTruthAndBrokenNumbersItsOwnWay) {
    JSONObject o;
    o.Put("a", true).Put("b", 1.5);
    EXPECT_EQ(o.ToString(), R"({"a":True,"b":"1.5"})");
    std::string text;
    EXPECT_EQ(o.Write(text, 2, 0), "{\n  \"a\": True,\n  \"b\": \"1.5\"\n}");
    // A key that is already there is refused, not overwritten.
    EXPECT_THROW(o.Put("a", 1), std::invalid_argument);
    // An empty value takes the key out. The single entry that is left is written on one line in
    // spite of the indent of 2.
    o.Put("a", {});
    text.clear();
    EXPECT_EQ(o.Write(text, 2, 0), R"({"b": "1.5"})");
}

}
