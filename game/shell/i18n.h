#pragma once
#include "engine/host/host.h"
#include "game/foundation/setting_asset.h"
#include "game/prelude.h"

namespace engine {
class Font;
}

namespace zr {

/// A small table of texts in English and Chinese, for panels that speak the language of the store the game came from
/// and not the player's. Read from the packaged file "words": lines "key=English|||Chinese".
class I18N {
public:
    struct WordPair {
        std::string key, en, zh;
    };

    static std::string Get(const std::string& key);  ///< "" for an unknown key
    static bool isChinese() { return targetLang() == engine::SystemLanguage::Chinese; }
    static engine::SystemLanguage targetLang();
    static Ref<engine::Font> Font(bool isBold);
    static void AddDataToDic();

    // Games that the store's players are shown
    static const engine::OrderedMap<std::string, keyValuePair>& mPromoteGamesDic();
    static std::optional<keyValuePair> GetRandomPromoteGame();

private:
    static void loadForChannel();
};

}
