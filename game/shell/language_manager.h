#pragma once
#include "engine/host/host.h"
#include "game/foundation/singletons.h"

namespace zr {

enum class EFontsName { POETSENONE, SourceHanSansSC, JAPANESE };

struct CLanguageToFonts {
    engine::SystemLanguage Language;
    EFontsName FontsName;
};

/// Decides the game's language: the player's choice, else the device's when the game speaks it, else English. Texts,
/// logos and fonts follow the settings asset, which `SetUserSelectedLanguage` writes it into.
class LanguageManager : public ZRMonoSingleton<LanguageManager, kOutlivesSave> {
public:
    engine::OrderedMap<EFontsName, std::string> fontsName;  ///< paths of the font assets
    std::vector<CLanguageToFonts> LanguageToFonts;          ///< the languages of the game
    LanguageManager();

    engine::SystemLanguage GetUserSelectedLanguage();
    void SetUserSelectedLanguage();
    void ReloadLocaleTemplate();  ///< the texts of the player's language
    bool IsLanguage();            ///< the game speaks the device's language
    engine::SystemLanguage GetDeviceLanguage();
    std::string GetFontsNameByLanguage() const;  ///< the font's path; "" for a language without one

protected:
    void Initialize() override {}
};

/// "German", as it stands in paths, keys and names of objects.
std::string nameOf(engine::SystemLanguage language);
/// The settings asset's language; English without one.
engine::SystemLanguage currentLanguage();

/// Holds a font for whoever looks at the object.
class FontsAdapter : public engine::Component {
public:
    Ref<engine::Asset> font;
    FIELDS_OF(engine::Component, font)
};

}
