/*
 * Keeps texts in two languages and picks one by the store channel. `Get` and `Font` first pass
 * through `loadForChannel`, which reads the word file when the language is first needed; language,
 * words and promoted games stay in the one static `state`. The promoted games come from the
 * settings asset and do not depend on the word file.
 */
#include "game/shell/i18n.h"

#include "engine/draw/font.h"
#include "game/services/native/ts_native.h"

namespace zr {

namespace {
struct State {
    engine::OrderedMap<std::string, I18N::WordPair> mWordDic;
    std::optional<engine::SystemLanguage> mCurrentLang;
    engine::SystemLanguage mTargetLang = engine::SystemLanguage::Unknown;
    engine::OrderedMap<std::string, keyValuePair> _promoteGamesDic;
};
engine::Static<State> state;
}

void I18N::AddDataToDic() {
    const auto file = engine::load<engine::TextAsset>("words");
    if (!file) return;
    for (const std::string& row : engine::split(engine::replaceAll(file->text, "\r\n", "\n"), "\n")) {
        const size_t equals = row.find('=');
        if (equals == std::string::npos || row.starts_with('#')) continue;
        // Cuts at the first '=', so "a=b=c" gives the key "a" and the text "b=c". Spaces are not
        // trimmed.
        const std::string key = row.substr(0, equals), value = engine::replaceAll(row.substr(equals + 1), "\\n", "\n");
        const std::vector<std::string> texts = engine::split(value, "|||");
        // Without "|||" the one text serves both languages.
        state->mWordDic.set(key, {key, texts.front(), texts.size() > 1 ? texts[1] : texts.front()});
    }
}

void I18N::loadForChannel() {
    if (state->mCurrentLang == targetLang()) return;
    // Set before the load, so a missing file is not tried again at every call.
    state->mCurrentLang = targetLang();
    AddDataToDic();
}

std::string I18N::Get(const std::string& key) {
    loadForChannel();
    if (const WordPair* word = state->mWordDic.find(key)) return isChinese() ? word->zh : word->en;
    engine::logError("No text for :", key);
    return "";
}

engine::SystemLanguage I18N::targetLang() {
    // An answer of `Unknown` is not final: the channel is asked again next time.
    if (state->mTargetLang == engine::SystemLanguage::Unknown)
        state->mTargetLang = QVChannelUtils::GetLanguageByChannel();
    return state->mTargetLang;
}

Ref<engine::Font> I18N::Font(bool isBold) {
    loadForChannel();
    return engine::load<engine::Font>(isBold ? "Font/SourceHanSansSC-Bold" : "Font/simhei");
}

const engine::OrderedMap<std::string, keyValuePair>& I18N::mPromoteGamesDic() {
    auto& games = state->_promoteGamesDic;
    const auto settings = SettingReader::ScriptableObject();
    // Filled while empty, so a settings asset that was not there is tried again at the next call.
    // Keys are in lower case because `GetRandomPromoteGame` searches them with a lower-case
    // channel name.
    if (games.empty() && settings)
        for (const keyValuePair& game : settings->PromoteGames) games.set(engine::lower(game.key), game);
    return games;
}

std::optional<keyValuePair> I18N::GetRandomPromoteGame() {
    const std::string channel = engine::lower(TSNative::Instance()->GetChannelName());
    std::vector<keyValuePair> fitting;
    // A game fits if its key contains the channel's name anywhere: "abc" finds "my_abc_1".
    for (const auto& [key, game] : mPromoteGamesDic())
        if (key.find(channel) != std::string::npos) fitting.push_back(game);
    if (fitting.empty()) return std::nullopt;
    return fitting[size_t(engine::random().range(0, int(fitting.size())))];
}

}
