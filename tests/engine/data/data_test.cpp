#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"

using namespace engine;

namespace {

enum class Size { Small = 1, Large = 5 };
ENGINE_ENUM(Size, Small, Large)

struct Inner {
    int count = 3;
    std::string note;
    FIELDS(count, note)
};
struct Record {
    Size size = Size::Small;
    int64_t big = 1;
    float part = 0.5f;
    std::vector<Inner> list;
    Inner inner;
    OrderedMap<int, std::string> names;
    OrderedMap<Size, int> stock;
    std::string before;
    void beforeWriting() { before = "written"; }
    void afterReading() { before = "read"; }
    FIELDS(size, big, part, list, inner, names, stock, before)
};

TEST(Json, WritesTwoFormsAndReadsBoth) {
    Record record;
    record.size = Size::Large;
    record.big = 9007199254740993;
    record.list = {{1, "a\"\n"}, {}};
    record.names = {{12, "x"}, {-3, ""}};
    record.stock = {{Size::Large, 2}};
    const std::string text = toRecordJson(record);
    EXPECT_EQ(
        text,
        R"({"size":5,"big":9007199254740993,"part":0.5,"list":[{"count":1,"note":"a\"\n"},{"count":3,"note":""}],)"
        R"("inner":{"count":3,"note":""},"names":{"12":"x","-3":""},"stock":{"Large":2},"before":"written"})");
    EXPECT_NE(toJson(record).find(R"("inner":{"count":3,"note":null})"), std::string::npos);
    const auto back = fromRecordJson<Record>(text);
    EXPECT_EQ(back.before, "read");
    EXPECT_EQ(back.big, record.big);
    EXPECT_EQ(back.names, record.names);
    EXPECT_EQ(back.stock, record.stock);
    const auto lenient =
        fromJson<Record>(R"({"size": "Large", "big": 2.0, "part": 3, "unknown": [1], "inner": {"count": 8.9}})");
    EXPECT_TRUE(lenient.size == Size::Large && lenient.big == 2 && lenient.part == 3 && lenient.inner.count == 8);
}

TEST(Json, NeverAppliesHalfAText) {
    Record record;
    record.big = 77;
    for (const char* wrong : {"", "{", R"({"big": 5, "part": "x"})", R"({"big": 5, "list": [1]})",
                              R"({"size": "Huge"})", "[1] 2", R"({"names": {"x": "y"}})"}) {
        EXPECT_THROW(readRecordJson(wrong, record), DataError) << wrong;
        EXPECT_EQ(record.big, 77) << wrong;
    }
    readRecordJson(R"({"part": 2})", record);
    EXPECT_TRUE(record.big == 77 && record.part == 2) << "members that the text lacks stay";
    EXPECT_NO_THROW(parseJson(std::string(200, '[') + std::string(200, ']')));
    EXPECT_THROW(parseJson(std::string(100000, '[')), DataError);
    EXPECT_EQ(writeJson(parseJson(R"({"b":[1,2.5,"\u00e9",null,true],"a":{}})")),
              R"({"b":[1,2.5,"é",null,true],"a":{}})");
}

TEST(Preferences, IsReplacedAsAWholeAndSurvivesDamage) {
    const TestFolder folder;
    const std::string file = folder / "values";
    {
        Preferences first(file);
        first.setInt("a", 1);
        first.setFloat("f", 0.1f);
        first.setText("t", "é\n\"");
        first.setText("a", "now a text");
        EXPECT_TRUE(first.save());
        first.setInt("lost", 1);
    }
    Preferences second(file);
    EXPECT_EQ(second.keys(), (std::vector<std::string>{"a", "f", "t"}));
    EXPECT_EQ(second.getInt("a", 5), 5) << "of another type than stored";
    EXPECT_EQ(second.getText("t"), "é\n\"");
    EXPECT_EQ(second.getFloat("f"), 0.1f);
    const std::string good = *files::read(file);
    int damages = 0;
    for (size_t cut = 0; cut < good.size(); cut += 7) {
        files::write(file, good.substr(0, cut));
        EXPECT_EQ(Preferences(file).keys(), second.keys()) << "the copy takes over at " << cut;
        EXPECT_EQ(files::read(file), good);
        const std::string aside = ++damages == 1 ? file + ".damaged" : concat(file, ".damaged-", damages);
        EXPECT_EQ(files::read(aside), good.substr(0, cut));
    }
    files::write(file, replaceAll(good, "now", "not"));
    EXPECT_EQ(Preferences(file).getText("a"), "now a text") << "it takes over for a single letter, too";
    second.remove("t");
    second.save();
    files::write(file, "damaged");
    EXPECT_EQ(Preferences(file).keys(), second.keys()) << "the copy of a save that became shorter is whole";
    files::write(file, "both");
    files::write(file + ".copy", "are lost");
    EXPECT_TRUE(Preferences(file).keys().empty());
    EXPECT_EQ(files::read(file + ".copy.damaged"), "are lost");
}

TEST(Digest, MatchKnownAnswers) {
    EXPECT_EQ(md5("message digest"), "F96B697D7CB7938D525A2F31AAF161D0");
    EXPECT_EQ(base64("any carnal pleas"), "YW55IGNhcm5hbCBwbGVhcw==");
    EXPECT_EQ(fromBase64("YW55IGNhcm5hbCBwbGVhcw=="), "any carnal pleas");
    EXPECT_FALSE(fromBase64("a") || fromBase64("*&^%"));
    const std::string key = "0123456789abcdef", secret = *aesEncrypt("hello", key, key);
    EXPECT_EQ(secret.size(), 16u);
    EXPECT_EQ(aesDecrypt(secret, key, key), "hello");
    EXPECT_FALSE(aesDecrypt(secret.substr(1), key, key) || aesEncrypt("x", "short", key));
    const std::string text(100000, 'x'), packed = gzip(text);
    EXPECT_EQ(gunzip(packed), text);
    EXPECT_FALSE(gunzip(packed, 50000) || gunzip(packed.substr(0, packed.size() / 2)) || gunzip("text"));
}

}
