/*
 * Turns the stored path of a clip into a loaded clip, and leads each request on a container to the
 * box that answers it. A container asks its virtual `box()`: an effect has a single one, a voice
 * has one for the current language. The box checks the index and hands over to its entry, which
 * does the loading. Without a box, reads give empty values and changes do nothing, while adding
 * goes through `makeBox()`, which creates what is lacking. No loaded clip is kept here, so each
 * request goes to a loader again.
 */
#include "game/sound/tree/clip_references.h"

#include "game/sound/sound_log.h"
#include "game/sound/sound_manager.h"

namespace TSLibraryVestaSound {

// Cuts after the first "Resources/": "Assets/Resources/Sfx/hit.wav" gives true and "Sfx/hit.wav".
// A path without that folder comes back whole, with false.
std::pair<bool, std::string> ReferenceAudioClipItemInfo::IsLoadInResourceFolder() const {
    constexpr std::string_view kFolder = "Resources/";
    const size_t at = audioClipFullPath.find(kFolder);
    if (at == std::string::npos) return {false, audioClipFullPath};
    return {true, audioClipFullPath.substr(at + kFolder.size())};
}

Clip ReferenceAudioClipItemInfo::GetReferenceClip(const Source& source) const {
    const auto [packaged, path] = IsLoadInResourceFolder();
    Clip clip;
    // A packaged clip is loaded by its path without the ending, so "Sfx/hit.wav" is asked for as
    // "Sfx/hit"; other paths keep theirs. If nothing follows the folder, nothing is loaded and the
    // clip stays null.
    if (!packaged)
        clip = SoundManager::LoadAudioClip(path, source);
    else if (!path.empty())
        clip = engine::load<engine::SoundClip>(path.substr(0, path.rfind('.')));
    if (!clip)
        SoundLog::LogError("关联的AudioClip未加载到 : ", nameStr);
    else
        SoundLog::LogWarning("关联的AudioClip加载到了 : ", nameStr);
    return clip;
}

// An index outside the list gives null before any entry is asked, so no failed load is logged for
// it.
Clip ReferenceAudioClipBox::GetAudioClipByIndex(int index, const Source& source) const {
    return has(index) ? clipInfoList[index].GetReferenceClip(source) : nullptr;
}
std::string ReferenceAudioClipBox::GetAudioClipName(int index) const {
    return has(index) ? clipInfoList[index].nameStr : "";
}
// Read from the stored entry, so asking for the length loads nothing.
float ReferenceAudioClipBox::GetAudioClipLength() const {
    return has(useIndex) ? clipInfoList[useIndex].clipLength : 0;
}
std::vector<std::string> ReferenceAudioClipBox::GetAllReferenceAudioClipNameList() const {
    std::vector<std::string> names;
    for (const auto& clip : clipInfoList) names.push_back(clip.nameStr);
    return names;
}
// Goes by the stored length: an entry just added by `AddEmpty` has length 0 and does not count.
bool ReferenceAudioClipBox::HasSetAudioClip() const {
    return std::ranges::any_of(clipInfoList, [](auto& clip) { return clip.clipLength > 0; });
}
void ReferenceAudioClipBox::SetAudioClipByIndex(int index, const Clip& clip) {
    if (has(index)) clipInfoList[index].RefreshInfo(clip);
}
bool ReferenceAudioClipBox::RefreshClipIfSame(const Clip& clip) {
    bool same = false;
    for (auto& entry : clipInfoList) {
        // Entries hold only paths, so each one is loaded to be compared. The search goes on after
        // a match, because several entries may refer to the same clip.
        if (entry.GetReferenceClip(nullptr) != clip) continue;
        entry.RefreshInfo(clip);
        same = true;
    }
    return same;
}
void ReferenceAudioClipBox::RemoveByIndex(int index) {
    if (!has(index)) return;
    clipInfoList.erase(clipInfoList.begin() + index);
    if (index == useIndex) useIndex = 0;
}

// The pointer leads into `clipInfoList`: adding a language may move the boxes, so don't keep it
// across `GetOrAdd`. If a language is listed twice, the first entry answers.
ReferenceAudioClipBox* ReferenceMultiAudioClipBox::GetReferenceAudioClipBoxByLanguage(SoundSystemLanguage language) {
    const auto info = std::ranges::find(clipInfoList, language, &ReferenceMultiAudioClipInfo::language);
    return info == clipInfoList.end() ? nullptr : &info->infoBox;
}
ReferenceAudioClipBox& ReferenceMultiAudioClipBox::GetOrAdd(SoundSystemLanguage language) {
    if (auto* known = GetReferenceAudioClipBoxByLanguage(language)) return *known;
    clipInfoList.push_back({language, {}});
    return clipInfoList.back().infoBox;
}

// A language without a box gets one shared empty box. Its index 0 lies outside its empty list, so
// the usual range checks yield "", 0 or null.
const ReferenceAudioClipBox& ReferenceMultiAudioClipBox::of(Language language) const {
    static const ReferenceAudioClipBox none;
    const auto info = std::ranges::find(clipInfoList, language, &ReferenceMultiAudioClipInfo::language);
    return info == clipInfoList.end() ? none : info->infoBox;
}
void ReferenceMultiAudioClipBox::SetAudioClipByIndex(Language language, int index, const Clip& clip) {
    if (auto* box = GetReferenceAudioClipBoxByLanguage(language)) box->SetAudioClipByIndex(index, clip);
}
void ReferenceMultiAudioClipBox::RemoveByIndex(Language language, int index) {
    if (auto* box = GetReferenceAudioClipBoxByLanguage(language)) box->RemoveByIndex(index);
}
void ReferenceMultiAudioClipBox::SetUseIndex(Language language, int index) {
    if (auto* box = GetReferenceAudioClipBoxByLanguage(language)) box->SetUseIndex(index);
}
bool ReferenceMultiAudioClipBox::RefreshClipIfSame(const Clip& clip) {
    bool same = false;
    // `|=` still calls the right side after a match, where `||` would skip the remaining
    // languages.
    for (auto& info : clipInfoList) same |= info.infoBox.RefreshClipIfSame(clip);
    return same;
}

std::string ClipContainer::GetClipName() const { return box() ? box()->GetAudioClipName() : ""; }
float ClipContainer::GetClipLength() { return box() ? box()->GetAudioClipLength() : 0; }
Clip ClipContainer::GetClip(const Source& source) const { return box() ? box()->GetClip(source) : nullptr; }
std::vector<std::string> ClipContainer::GetAllReferenceAudioClipNameList() const {
    return box() ? box()->GetAllReferenceAudioClipNameList() : std::vector<std::string>();
}
void ClipContainer::AddEmptyAudioClip() { makeBox().AddEmpty(); }
void ClipContainer::SetAudioClipByIndex(int index, const Clip& clip) {
    if (box()) box()->SetAudioClipByIndex(index, clip);
}
bool ClipContainer::RefreshClipIfSame(const Clip& clip) { return box() && box()->RefreshClipIfSame(clip); }
void ClipContainer::RemoveByIndex(int index) {
    if (box()) box()->RemoveByIndex(index);
}
Clip ClipContainer::GetAudioClipByIndex(int index) const { return box() ? box()->GetAudioClipByIndex(index) : nullptr; }
std::string ClipContainer::GetAudioClipName(int index) const { return box() ? box()->GetAudioClipName(index) : ""; }
int ClipContainer::GetUseIndex() const { return box() ? box()->useIndex : 0; }
void ClipContainer::SetUseIndex(int index) {
    if (box()) box()->SetUseIndex(index);
}
bool ClipContainer::HasSetAudioClip() const { return box() && box()->HasSetAudioClip(); }

void SoundSfxContainer::Init(ContainerType type) {
    ClipContainer::Init(type);
    // Drops all clips and sets the chosen index back to 0.
    mReferenceAudioClipBox = {};
}
void BGMContainer::Init(ContainerType type) {
    SoundSfxContainer::Init(type);
    // Must come after the base `Init`, which resets the loop settings; the other way round, the
    // music would end after one pass.
    InitBGMLoop();
}

void SoundVoiceContainer::Init(ContainerType type) {
    ClipContainer::Init(type);
    // Starts with one empty box, for the current language; further ones appear when a clip is
    // added under another language.
    mReferenceMultiAudioClipBox.Init(RuntimeUtils::GetNowLanguage());
}
// The language is looked up at each call, so a change takes effect with the next request. The box
// stays writable from this const method because the member is mutable.
ReferenceAudioClipBox* SoundVoiceContainer::box() const {
    return mReferenceMultiAudioClipBox.GetReferenceAudioClipBoxByLanguage(RuntimeUtils::GetNowLanguage());
}
ReferenceAudioClipBox& SoundVoiceContainer::makeBox() {
    return mReferenceMultiAudioClipBox.GetOrAdd(RuntimeUtils::GetNowLanguage());
}

}
