#include "game/config/tables/general.h"
#include "game/config/tables/world_rows.h"
#include "game/foundation/setting_asset.h"
#include "tests/game/config/test_tables.h"

using zr::LocaleTemplateByte;
using zr::MapCommonConfigTemplateByte;

namespace {

void speak(engine::SystemLanguage language) { zr::SettingReader::ScriptableObject()->Language = language; }

std::string text(std::string_view key) {
    const auto* row = LocaleTemplateByte::Tem({key});
    return row ? row->text : "none";
}

const std::map<std::string, std::string> kTexts{
    {"Locale",
     R"({"key":"yes","en":"Yes","de":"Ja","fr":"Oui","es":"Sí","pt":"Sim","ja":"はい","ko":"예","zh":"是"}
{"key":"no","en":"No","de":"Nein","fr":"Non","es":"No","pt":"Não","ja":"いいえ","ko":"아니요","zh":"否"})"}};

enum class Taste { Sweet, Sour };
struct DishRow {
    std::string key, name, area, levels, place;
    int taste = 0, servable = 0, price = 0;
    COLUMNS(key, name, area, levels, place, taste, servable, price)
};
struct Dish {
    std::string name = "unnamed";
    int area = 0;
    std::vector<std::string> levels{"old"};
    engine::Vec2 place{1, 2};
    Taste taste = Taste::Sweet;
    bool servable = false;
    float price = 0;
};

}

TEST(Table, FindsRowsByWholePartsOfTheirKeys) {
    TableGame game({{"MapCommon", R"({"key":"10"}
{"key":"101:2"}
{"key":"10:2"}
{"key":"10:2:5"})"}});
    const auto keys = [](const std::vector<const zr::MapCommonConfigTemplate*>& rows) {
        std::string all;
        for (const auto* row : rows) all += row->key + " ";
        return all;
    };
    EXPECT_EQ(keys(MapCommonConfigTemplateByte::Lis()), "10 101:2 10:2 10:2:5 ");
    EXPECT_EQ(keys(MapCommonConfigTemplateByte::Lis({"10"})), "10 10:2 10:2:5 ");
    EXPECT_EQ(keys(MapCommonConfigTemplateByte::Lis({"10", "2"})), "10:2 10:2:5 ");
    ASSERT_NE(MapCommonConfigTemplateByte::Tem({"10", "2"}), nullptr);
    EXPECT_EQ(MapCommonConfigTemplateByte::Tem({"10", "2"}), MapCommonConfigTemplateByte::Tem({"10:2"}));
    EXPECT_EQ(MapCommonConfigTemplateByte::Tem({"2"}), nullptr);
    EXPECT_EQ(MapCommonConfigTemplateByte::Tem({}), nullptr);
}

TEST(Table, ThatIsMissingOrDamagedHasNoRowsAndIsTriedAgain) {
    TestFolder content;
    engine::files::write(content / "Config/MapConfigTemplateByte", "no table");
    TestEngine game({.classes = zr::registerGame, .content = {content}});
    EXPECT_FALSE(zr::MapConfigTemplateByte::Instance());
    EXPECT_TRUE(game.hasLogged("Config/MapConfigTemplateByte format not RIGHT!"));
    EXPECT_FALSE(zr::IslandConfigTemplateByte::Instance());
    EXPECT_TRUE(game.hasLogged("Config/IslandConfigTemplateByte not be FOUND!"));
    EXPECT_TRUE(zr::IslandConfigTemplateByte::Lis().empty());
    EXPECT_EQ(zr::IslandConfigTemplateByte::Tem({"1"}), nullptr);
    EXPECT_TRUE(zr::IslandConfigTemplateByte::Dic().empty());
}

TEST(Table, SpeaksThePlayersLanguageAndFallsBackToEnglish) {
    TableGame game(kTexts);
    engine::resources().add("SettingAsset", std::make_unique<zr::SettingAsset>());
    EXPECT_EQ(text("yes"), "Yes");
    speak(engine::SystemLanguage::German);
    EXPECT_EQ(text("yes"), "Yes") << "German is not loaded yet";
    LocaleTemplateByte::Reload("Config/LocaleTemplateByte_German", "german");
    EXPECT_EQ(text("yes"), "Ja");
    speak(engine::SystemLanguage::English);
    EXPECT_EQ(text("yes"), "Yes");

    // A variant that lacks a row: one row comes from English, a list does not.
    const TestTables one(
        {{"Locale", R"({"key":"yes","en":"Oui","de":"-","fr":"-","es":"-","pt":"-","ja":"-","ko":"-","zh":"-"})"}});
    engine::resources().addRoot(one.folder(), true);
    LocaleTemplateByte::Reload("Config/LocaleTemplateByte", "french");
    speak(engine::SystemLanguage::French);
    EXPECT_EQ(text("yes"), "Oui");
    EXPECT_EQ(text("no"), "No");
    EXPECT_EQ(LocaleTemplateByte::Lis().size(), 1u);
    *TAMSOR::ConfigConstants::customKey = "german";
    EXPECT_EQ(text("no"), "Nein");
}

TEST(Table, KeepsTheFirstLoadedLanguageForEnglishUntilThatIsChosen) {
    TableGame game(kTexts);
    LocaleTemplateByte::Reload("Config/LocaleTemplateByte_German", "german");
    const auto* row = LocaleTemplateByte::Tem({"yes"});
    EXPECT_EQ(text("yes"), "Ja");
    LocaleTemplateByte::Reload("Config/LocaleTemplateByte", "english");
    EXPECT_EQ(text("yes"), "Yes");
    EXPECT_EQ(row->text, "Ja") << "rows stay good for those who hold them";
    LocaleTemplateByte::Reload("Config/LocaleTemplateByte_German", "german");
    EXPECT_EQ(LocaleTemplateByte::Dic().get("german").get("yes"), row) << "the same file again changes nothing";
}

TEST(Table, ARowFillsTheMembersOfItsNames) {
    DishRow row{.key = "7",
                .name = "soup",
                .area = "12",
                .levels = "[5011,5023]",
                .place = "[3,4]",
                .taste = 1,
                .servable = 1,
                .price = 3};
    Dish dish;
    row.fill(dish);
    EXPECT_EQ(dish.name, "soup");
    EXPECT_EQ(dish.area, 12);
    EXPECT_EQ(dish.levels, (std::vector<std::string>{"5011", "5023"}));
    EXPECT_EQ(dish.taste, Taste::Sour);
    EXPECT_TRUE(dish.servable);
    EXPECT_EQ(dish.price, 3);
    EXPECT_EQ(dish.place.x, 1) << "what a record makes of a text in its own way is left to it";

    row.levels = row.area = "";
    row.fill(dish);
    EXPECT_TRUE(dish.levels.empty());
    EXPECT_EQ(dish.area, 0);
    row.area = "twelve";
    EXPECT_THROW(row.fill(dish), std::runtime_error) << "the reader of the table leaves out this row alone";
}
