#include "game/ui/widgets/culture.h"

#include "engine/draw/world_text.h"
#include "game/foundation/util/game_util.h"
#include "game/shell/language_manager.h"

namespace zr {

namespace {
bool isEnglish() { return currentLanguage() == engine::SystemLanguage::English; }
std::string languageName() { return engine::lower(nameOf(currentLanguage())); }
Ref<engine::Font> gameFont() {
    return engine::load<engine::Font>(LanguageManager::getInstance()->GetFontsNameByLanguage());
}
}

bool CultureImage::IsDefaultLanguage() const { return isEnglish(); }
std::string CultureImage::GetLanguageName() const { return languageName(); }
void CultureImage::OnLanguageSwitched() { setSprite(IsDefaultLanguage() ? defaultLangSprite : otherLangSprite); }

engine::Static<CultureText::FontHook> CultureText::OnDefaultLangFontLoad([]() -> FontHook { return gameFont; });
engine::Static<CultureText::FontHook> CultureText::OnOtherLangFontLoad([]() -> FontHook { return gameFont; });
engine::Static<std::function<std::string(const std::string&)>> CultureText::OnGetKeyValue(
    []() -> std::function<std::string(const std::string&)> { return GameUtil::GetLocalText; });

bool CultureText::IsDefaultLanguage() const { return isEnglish(); }
std::string CultureText::GetLanguageName() const { return languageName(); }

void CultureText::onFirstFrame() {
    if (object()->rect()) object()->rect()->setAnchoredPosition(originalPos);
    OnLanguageSwitched();
}

void CultureText::OnLanguageSwitched() {
    const auto own = std::ranges::find(otherLangStrs, GetLanguageName(), &TextInfo::langKey);
    if (IsDefaultLanguage() || own == otherLangStrs.end())
        SetData(defaultLangStr, *OnDefaultLangFontLoad);
    else
        SetData(*own, *OnOtherLangFontLoad);
}

void CultureText::SetData(const TextInfo& info, const FontHook& font) {
    if (object()->rect()) object()->rect()->setAnchoredPosition(originalPos + info.offset);
    const auto& lookUp = *OnGetKeyValue;
    setText(!info.text.empty() ? info.text : lookUp && !info.key.empty() ? lookUp(info.key) : "");
    setFont(info.font ? info.font : font ? font() : nullptr);
}

bool SwitchObjectByLanguage::isChinese() { return GameUtil::IsChinese(); }

ObjectRef SwitchObjectByLanguage::GetTargetLanguageObject(const std::string& name) const {
    const std::string mark = isChinese() ? "zh" : "en";
    if (auto marked = object()->findDeep(name + "@" + mark)) return marked;
    return object()->findDeep(name + "_" + mark);
}

void SwitchObjectByLanguage::onAwake() {
    const bool chinese = isChinese();
    auto walk = [&](auto& self, const engine::Object& parent) -> void {
        for (const auto& child : parent.children()) {
            // A later mark overrides an earlier one.
            const std::pair<const char*, bool> marks[] = {
                {"@en", !chinese}, {"@zh", chinese}, {"_en", !chinese}, {"_zh", chinese}};
            for (const auto& [mark, active] : marks)
                if (child->name().find(mark) != std::string::npos) child->setActive(active);
            self(self, *child);
        }
    };
    walk(walk, *object());
}

void TextMeshProFontAdaptor::onAwake() {
    if (isAutoReplace) RefreshTextMeshPro(-1);
}

void TextMeshProFontAdaptor::RefreshTextMeshPro(int matIndex) {
    const std::string path = LanguageManager::getInstance()->GetFontsNameByLanguage();
    if (path.empty()) return engine::logError("fontPath is empty.");
    if (path == lastPath_ && matIndex == lastMaterial_) return;
    const auto font = engine::load<engine::Font>(path);
    if (!font) return engine::logError("fontPath load fail.");

    const auto label = get<engine::Text>();
    const auto sign = get<engine::WorldText>();
    const Ref<engine::Drawable> drawable = label ? Ref<engine::Drawable>(label) : sign;
    if (!drawable) return;
    const auto before = drawable->sharedMaterial();
    const std::string name = before ? before->name() : "";
    const std::string number =
        matIndex > 0 ? engine::toText(matIndex) : name.substr(name.size() - std::min<size_t>(2, name.size()));
    if (label)
        label->setFont(font);
    else
        sign->style.font = font;
    const auto index = engine::tryParseInt(number);
    if (!index) return;
    const auto material = engine::load<engine::Material>(engine::format("Fonts/{0} {1:D2}.mat", font->name(), *index));
    if (!material) return;
    lastPath_ = path;
    lastMaterial_ = *index;
    drawable->setMaterial(material);
}

}
