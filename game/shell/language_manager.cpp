/*
 * Works out which language the game uses and loads its texts. `GetUserSelectedLanguage` starts
 * from the saved choice and falls back to the device; `SetUserSelectedLanguage` copies the result
 * into the settings asset, which `currentLanguage` and the font lookup read. Until that call they
 * still give the asset's former value, so it has to follow a change of the choice.
 */
#include "game/shell/language_manager.h"

#include "game/config/tables/general.h"
#include "game/foundation/setting_asset.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

namespace {
const engine::EnumNames& languages() { return engine::enumNames<engine::SystemLanguage>(); }
}

std::string nameOf(engine::SystemLanguage language) { return std::string(languages().nameOf(int(language))); }

engine::SystemLanguage currentLanguage() {
    const auto settings = SettingReader::ScriptableObject();
    return settings ? settings->Language : engine::SystemLanguage::English;
}

LanguageManager::LanguageManager() {
    using enum engine::SystemLanguage;
    using enum EFontsName;
    fontsName = {{POETSENONE, "Fonts/POETSENONE-REGULAR SDF.asset"},
                 {SourceHanSansSC, "Fonts/SourceHanSansSC-Bold SDF.asset"},
                 {JAPANESE, "Fonts/NotoSansJP-Bold SDF.asset"}};
    // Also the list of languages accepted from the device: one without a row, such as Italian,
    // falls back to English. A new row needs a font in `fontsName` and a text table named after
    // the language.
    LanguageToFonts = {{ChineseTraditional, SourceHanSansSC},
                       {Japanese, JAPANESE},
                       {Korean, SourceHanSansSC},
                       {German, POETSENONE},
                       {Portuguese, POETSENONE},
                       {Spanish, POETSENONE},
                       {English, POETSENONE},
                       {French, POETSENONE}};
}

engine::SystemLanguage LanguageManager::GetUserSelectedLanguage() {
    std::string name = PlayerPrefsEx::GetString("UserSelectedLanguage");
    if (name.empty()) name = nameOf(GetDeviceLanguage());
    engine::logError("UserSelectedLanguage: ", name);
    std::optional<int> value = languages().valueOf(name);
    // The saved value may be a name or a number: "German" is found above, while "10" is taken as
    // the enum value 10. Anything else gives English, not the device's language.
    if (!value) value = engine::tryParseInt(name);
    return value ? engine::SystemLanguage(*value) : engine::SystemLanguage::English;
}

void LanguageManager::SetUserSelectedLanguage() {
    // Without a settings asset the choice is not stored there, but its texts are still loaded.
    if (const auto settings = SettingReader::ScriptableObject()) settings->Language = GetUserSelectedLanguage();
    ReloadLocaleTemplate();
}

void LanguageManager::ReloadLocaleTemplate() {
    // German loads "Config/LocaleTemplateByte_German" and is looked up as "german".
    const std::string name = nameOf(GetUserSelectedLanguage()), key = engine::lower(name);
    if (LocaleTemplateByte::Dic().contains(key)) return;  // tables stay for the whole run
    LocaleTemplateByte::Reload("Config/LocaleTemplateByte_" + name, key);
}

bool LanguageManager::IsLanguage() {
    const engine::SystemLanguage device = engine::device().language;
    engine::logError("Application.systemLanguage: ", nameOf(device));
    return std::ranges::find(LanguageToFonts, device, &CLanguageToFonts::Language) != LanguageToFonts.end();
}

engine::SystemLanguage LanguageManager::GetDeviceLanguage() {
    return IsLanguage() ? engine::device().language : engine::SystemLanguage::English;
}

std::string LanguageManager::GetFontsNameByLanguage() const {
    const auto entry = std::ranges::find(LanguageToFonts, currentLanguage(), &CLanguageToFonts::Language);
    return entry == LanguageToFonts.end() ? "" : fontsName.get(entry->FontsName);
}

}
