#include "tools/content/checks/sounds_used.h"

#include <cmath>

#include "engine/core/text.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game/sound/tree/clip_references.h"
#include "game/sound/tree/tree_assets.h"
#include "tools/content/build.h"
#include "tools/content/tables/tables.h"

namespace content {

using engine::Any;
using engine::concat;

namespace {

/// Texts in code that can only be sound events, by what stands before them or how they begin.
void namesInCode(std::string_view line, const std::function<void(std::string)>& found) {
    constexpr std::string_view kBegins[] = {"Common_", "P000Cooking_", "BGM_", "AchievementPanel_", "Kitchen_"};
    for (size_t quote = line.find('"'); quote != std::string_view::npos;) {
        const size_t end = line.find('"', quote + 1);
        if (end == std::string_view::npos) return;
        const std::string_view text = line.substr(quote + 1, end - quote - 1);
        const bool fired = line.substr(0, quote).ends_with("ExecuteEvent(");
        const bool named = std::ranges::any_of(kBegins, [&](auto begin) { return text.starts_with(begin); });
        if (fired || named) found(std::string(text));
        quote = line.find('"', end + 1);
    }
}

void namesInRow(const Any& row, const std::function<void(std::string)>& found) {
    for (const auto& [column, value] : row.map()) {
        if (!column.starts_with("audio") && !column.ends_with("Music")) continue;
        for (const Any& name : value.isList() ? value.list() : Any::List{value})
            if (name.isText() && name != Any("")) found(name.get<std::string>());
    }
}

}

std::map<std::string, std::string> soundsUsed(Build& build) {
    std::map<std::string, std::string> used;
    auto scan = [&](const std::string& folder, std::string_view ending, auto&& names) {
        for (const std::string& file : engine::files::list(folder, true)) {
            if (!file.ends_with(ending) || file.find("/game/sound/") != std::string::npos) continue;
            const std::string text = engine::files::read(file).value_or("");
            int number = 0;
            for (size_t from = 0, end; from < text.size(); from = end + 1) {
                end = std::min(text.find('\n', from), text.size());
                ++number;
                names(std::string_view(text).substr(from, end - from), [&](std::string name) {
                    used.try_emplace(std::move(name), concat(file.substr(folder.rfind('/') + 1), ":", number));
                });
            }
        }
    };
    const std::string code = build.source + "/../game";
    if (engine::files::isFolder(code)) {
        scan(code, ".cpp", namesInCode);
        scan(code, ".h", namesInCode);
    }
    for (const auto& [table, rows] : readTables(build))
        for (const SourceRow& row : rows)
            namesInRow(row.columns, [&](std::string name) { used.try_emplace(std::move(name), row.place); });
    return used;
}

std::set<std::string> soundsNeverNamed(const std::string& source, std::set<std::string> events) {
    if (!engine::files::isFolder(source + "/../game")) return {};
    constexpr std::string_view kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_";
    for (const std::string& folder : {source + "/../game", source})
        for (const std::string& file : engine::files::list(folder, true)) {
            if (file.starts_with(source + "/sounds/")) continue;
            const std::string text = engine::files::read(file).value_or("");
            for (size_t quote = text.find('"'); quote != std::string::npos; quote = text.find('"', quote + 1))
                if (const size_t end = text.find_first_not_of(kLetters, quote + 1);
                    end != std::string::npos && text[end] == '"')
                    events.erase(text.substr(quote + 1, end - quote - 1));
        }
    return events;
}

void checkSounds(Report& report) {
    using namespace TSLibraryVestaSound;
    const auto resources = TSSoundResources::instance();
    if (!resources || !resources->mTreeAsset || !resources->mEventListAsset)
        return report.error("Audio", "the sound trees cannot be read");
    try {
        resources->UpdateSerialize();
    } catch (const std::exception& error) { return report.error("Audio", error.what()); }
    for (const auto& element : resources->mTreeAsset->treeElements) {
        if (element->containerType != ContainerType::Root && !element->referenceContainer)
            report.error(element->name(), "its container cannot be read");
        const auto sound = engine::as<SoundSfxContainer>(element->referenceContainer);
        if (!sound) continue;
        for (const ReferenceAudioClipItemInfo& info : sound->mReferenceAudioClipBox.clipInfoList) {
            const Clip clip = info.GetReferenceClip(nullptr);
            if (!clip)
                report.error(element->name(), concat("there is no clip ", info.audioClipFullPath));
            else if (std::abs(clip->length() - info.clipLength) > 0.001)
                report.error(element->name(),
                             concat("its clip lasts ", float(clip->length()), " s, not ", info.clipLength));
        }
    }
    for (const auto& element : resources->mEventListAsset->soundEventList) {
        if (element->soundEventType == SoundEventType::SoundEvent && !element->referenceEvent)
            report.error(element->name(), "its event cannot be read");
        if (!element->referenceEvent) continue;
        for (const SubSoundEvent& action : element->referenceEvent->elementList)
            if (const int id = action.referenceContainerBox.referenceID;
                id != -1 && !resources->mTreeAsset->GetElementByID(id))
                report.error(element->name(), concat("there is no container ", action.GetContainerName()));
    }
}

}
