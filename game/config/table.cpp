#include "game/config/table.h"

#include "engine/core/faults.h"
#include "engine/data/json.h"
#include "engine/data/nrbf.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"

namespace zr {

namespace detail {

std::string_view languageKey() { return GameUtil::languageKey(); }

bool readRows(const std::string& path, std::string_view className, void* rows, const engine::FieldType& listType,
              size_t& seen) {
    if (path.empty()) {
        engine::logError("Error Empty Path");
        return false;
    }
    const Ref<engine::TextAsset> file = engine::load<engine::TextAsset>(path);
    if (!file) {
        engine::logFault(path, " not be FOUND!");
        return false;
    }
    const size_t content = std::hash<std::string>()(file->text);
    const bool isNew = content != seen;
    bool read = false;
    try {
        if (isNew) engine::readTable(file->text, className, rows, listType);
        read = isNew;
        seen = content;
    } catch (const engine::DataError& error) {
        engine::logFault(path, " format not RIGHT!");
        engine::logInfo(path, ": ", error.what());
    }
    engine::resources().unload(file);
    return read;
}

std::string joinKey(std::initializer_list<std::string_view> parts) {
    return engine::joinTexts(std::vector<std::string>(parts.begin(), parts.end()), ":");
}

bool beginsWith(std::string_view rowKey, std::string_view parts) {
    return rowKey.starts_with(parts) && (rowKey.size() == parts.size() || rowKey[parts.size()] == ':');
}

}

std::vector<std::string> bracketList(const std::string& text) {
    return Extensions::SplitEx(GameUtil::MidStrEx(text, "[", "]"), ',');
}

int intOf(std::string_view text) { return text.empty() ? 0 : engine::parseInt(text); }

}
