#pragma once
#include "engine/ui/graphic.h"
#include "game/prelude.h"

namespace zr {

/// A picture for English and one for all other languages.
class CultureImage : public engine::Image {
public:
    Ref<engine::Sprite> defaultLangSprite, otherLangSprite;
    void OnLanguageSwitched();
    virtual bool IsDefaultLanguage() const;
    virtual std::string GetLanguageName() const;  ///< in small letters
    FIELDS_OF(engine::Image, defaultLangSprite, otherLangSprite)

protected:
    void onFirstFrame() override { OnLanguageSwitched(); }
};

/// A text with entries of its own for some languages.
class CultureText : public engine::Text {
public:
    struct TextInfo {
        std::string langKey;  ///< the language's name in small letters
        std::string key;      ///< of the text table
        std::string text;     ///< wins over the key
        Ref<engine::Font> font;
        engine::Vec2 offset;  ///< from the designed place
        FIELDS(langKey, key, text, font, offset)
    };
    using FontHook = std::function<Ref<engine::Font>()>;
    // What entries without a font or a text get: from the start the game's own fonts and texts.
    static engine::Static<FontHook> OnDefaultLangFontLoad, OnOtherLangFontLoad;
    static engine::Static<std::function<std::string(const std::string& key)>> OnGetKeyValue;

    TextInfo defaultLangStr;  ///< for English and for languages without an entry
    std::vector<TextInfo> otherLangStrs;
    engine::Vec2 originalPos;
    void OnLanguageSwitched();
    virtual bool IsDefaultLanguage() const;
    virtual std::string GetLanguageName() const;
    FIELDS_OF(engine::Text, defaultLangStr, otherLangStrs, originalPos)

protected:
    void onFirstFrame() override;

private:
    void SetData(const TextInfo& info, const FontHook& font);
};

/// Switches descendants by a mark in their names: "@zh" or "_zh" for plain Chinese, "@en" or "_en" for all others.
class SwitchObjectByLanguage : public engine::Component {
public:
    ObjectRef GetTargetLanguageObject(const std::string& name) const;
    static bool isChinese();

protected:
    void onAwake() override;
};

/// Gives the text beside it the font of the current language, and the material of the same number.
class TextMeshProFontAdaptor : public engine::Component {
public:
    bool isAutoReplace = true;
    /// -1 or 0 keeps the number of the text's present material.
    void RefreshTextMeshPro(int matIndex = -1);
    FIELDS_OF(engine::Component, isAutoReplace)

protected:
    void onAwake() override;

private:
    std::string lastPath_;
    int lastMaterial_ = -1;
};

}
