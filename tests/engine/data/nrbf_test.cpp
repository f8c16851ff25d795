#include "engine/data/nrbf.h"

#include <gtest/gtest.h>

#include "engine/data/json.h"

namespace {

struct Row {
    std::string key, name;
    int count = 7;
    float price = 0;
    bool once = false;
    FIELDS(key, name, count, price, once)
};

std::string number(int32_t value) { return {reinterpret_cast<const char*>(&value), 4}; }
std::string text(const std::string& value) { return char(value.size()) + value; }

std::string head() { return '\0' + number(1) + number(-1) + number(1) + number(0); }
std::string library() { return "\x0c" + number(2) + text("Game"); }
std::string object(int id) { return "\x09" + number(id); }

/// A table as other writers make it: objects stand inside the array or behind it, texts are shared, rows may be absent,
/// members come in another order, and some are unknown here.
std::string foreignTable() {
    std::string s = head() + library();
    s += "\x05" + number(1) + text("Table") + number(1) + text("data") + "\x04" + text("Table+Row[]") + number(2) +
         number(2);
    s += object(3);
    s += "\x07" + number(3) + '\0' + number(1) + number(6) + "\x04" + text("Table+Row") + number(2);
    s += object(20) + "\x0d\x02" + library();  // the first row comes later; then two absent ones
    s +=
        "\x05" + number(10) + text("Table+Row") + number(4) + text("price") + text("key") + text("note") + text("once");
    s += std::string("\0\x01\x01\0", 4) + "\x0b" + "\x01" + number(2);
    s += number(0x3fc00000) + "\x06" + number(11) + text("a") + "\x06" + number(12) + text("?") + "\x01";  // 1.5
    s += "\x01" + number(13) + number(10) + number(0) + object(21) + "\x0a" + '\0';
    s += "\x0a";
    s += "\x01" + number(20) + number(10) + number(0) + object(11) + object(21) + '\0';
    s += "\x06" + number(21) + text("b");
    return s + "\x0b";
}

std::string failure(const std::string& stream) {
    try {
        engine::readTable<Row>(stream, "Table");
    } catch (const engine::DataError& error) { return error.what(); }
    return "";
}

}

TEST(Nrbf, IsReadHoweverItsWriterArrangedIt) {
    const std::vector<Row> rows = engine::readTable<Row>(foreignTable(), "Table");
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_EQ(rows[0].key + rows[1].key + rows[2].key, "aab");
    EXPECT_EQ(rows[1].price, 1.5f);
    EXPECT_TRUE(rows[1].once);
    EXPECT_EQ(rows[1].count, 7) << "a column that the stream lacks keeps its default";
}

TEST(Nrbf, ComesBackAsItWasWritten) {
    const std::vector<Row> rows{
        {"1", "Käse", -5, 0.1f, true}, {"2", std::string(300, 'x'), 0, -2, false}, {"3", "1", 1, 0, true}};
    const std::string stream = engine::writeTable(&rows, engine::fieldType<std::vector<Row>>(), "Table", "Row");
    EXPECT_EQ(engine::toJson(engine::readTable<Row>(stream, "Table")), engine::toJson(rows));
    const std::vector<Row> none;
    EXPECT_TRUE(engine::readTable<Row>(engine::writeTable(&none, engine::fieldType<std::vector<Row>>(), "Table", "Row"),
                                       "Table")
                    .empty());
}

TEST(Nrbf, ThatIsCutOrForeignIsRefusedAtOnce) {
    const std::string good = foreignTable();
    for (size_t length = 0; length < good.size(); ++length) EXPECT_NE(failure(good.substr(0, length)), "") << length;
    EXPECT_THROW(engine::readTable<Row>(good, "Other"), engine::DataError);

    const auto at = [&](size_t position, const std::string& bytes) {
        std::string bad = good;
        return bad.replace(position, bytes.size(), bytes);
    };
    const size_t members = good.find(text("Table")) + 6, length = good.find("\x07" + number(3)) + 10;
    struct {
        const char* what;
        std::string stream;
    } cases[] = {
        {"two thousand million members", at(members, number(0x7fffffff))},
        {"a negative number of members", at(members, number(-1))},
        {"two thousand million rows", at(length, number(0x7fffffff))},
        {"a negative number of rows", at(length, number(-1))},
        {"a row that is the table itself", at(good.find(object(20)), object(1))},
        {"a row that nobody defines", at(good.find(object(20)), object(99))},
        {"an id given twice", at(good.find("\x06" + number(11)) + 1, number(10))},
        {"a text longer than the stream", at(good.find(text("a")), "\xff")},
        {"more absent rows than rows", at(good.find("\x0d\x02") + 1, "\xff")},
    };
    for (const auto& c : cases) EXPECT_NE(failure(c.stream), "") << c.what;
}

TEST(Nrbf, CannotAskForMoreMemoryThanATableNeeds) {
    std::string s = head() + "\x05" + number(1) + text("Table") + number(1) + text("data") + "\x04" + text("R[]") +
                    number(2) + number(2) + object(3);
    constexpr int kRows = 1'000'000;  // all the same one, five bytes each
    s += "\x07" + number(3) + '\0' + number(1) + number(kRows) + "\x04" + text("R") + number(2);
    for (int i = 0; i < kRows; ++i) s += object(4);
    s += "\x05" + number(4) + text("Table+R") + number(1) + text("key") + "\x01" + number(2) + "\x0a" + "\x0b";
    EXPECT_EQ(failure(s), "its rows are too large");
}
