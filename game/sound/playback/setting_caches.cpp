/*
 * Works out how loud and how high a container sounds by climbing from it to the top of its tree
 * and multiplying the factors met on the way. Values changed during the run are kept by container
 * id in a map; the first volume or pitch query fills an entry from the container, and setters
 * change only entries that exist. The player's saved switches come first: a muted kind of sound
 * gives volume 0 before the map is looked at.
 */
#include "game/sound/playback/setting_caches.h"

#include "engine/data/preferences.h"
#include "game/sound/code_events.h"
#include "game/sound/sound_log.h"

namespace TSLibraryVestaSound {

namespace {
float addition(const std::shared_ptr<AdditionBasicData>& data) { return data ? data->GetAddition() : 0; }

// A value out of range is logged as a warning but not clamped; the setters still store it.
void note(std::string_view text, int id, float value, float min, float max) {
    const std::string line = engine::concat(text, ": ID  ", id, "  ", value);
    value<min || value> max ? SoundLog::LogWarning(line) : SoundLog::Log(line);
}
}

bool DiskGameCache::IsMute(ContainerType type) {
    if (type == ContainerType::BGM) return IsBGMMute();
    return (type == ContainerType::SoundSFX || type == ContainerType::SoundVoice) && IsOtherMute();
}

TemporaryGameCache::TemporaryGameCache() {
    // Clearing drops changed values and mutes together; the next query registers a container
    // afresh from its own values.
    CodeEventManager::Instance().RegisterEvent(CodeEventType::ClearTempCache, {this, &TemporaryGameCache::Clear});
}

TemporaryGameData* TemporaryGameCache::find(int id) {
    const auto entry = mSoundCacheDic.find(id);
    return entry == mSoundCacheDic.end() ? nullptr : &entry->second;
}

void TemporaryGameCache::TryRegisterSoundCache(const ContainerTreeElement& element, bool isMute) {
    // The first registration wins, as a second one would overwrite changed values. Elements
    // without a container are not stored, so their values are read anew at each query.
    if (!element.referenceContainer || Contains(element.id())) return;
    TemporaryGameData& entry = mSoundCacheDic[element.id()];
    entry.volume.Init(element.GetVolume());
    entry.pitch.Init(element.GetPitch());
    entry.volumeAdd = element.GetVolumeAdd();
    entry.pitchAdd = element.GetPitchAdd();
    entry.isMute = isMute;
}

void TemporaryGameCache::SetIsMute(int id, bool isMute) {
    if (auto* entry = find(id)) entry->isMute = isMute;
}
void TemporaryGameCache::SetIsMuteAll(bool isMute) {
    for (auto& [id, entry] : mSoundCacheDic) entry.isMute = isMute;
}
void TemporaryGameCache::SetVolume(int id, float volume) {
    note("设置运行时缓存volume", id, volume, 0, 1);
    if (auto* entry = find(id)) entry->volume.SetVaryValue(volume);
}
void TemporaryGameCache::SetPitch(int id, float pitch) {
    note("设置运行时缓存pitch", id, pitch, -3, 3);
    if (auto* entry = find(id)) entry->pitch.SetVaryValue(pitch);
}
void TemporaryGameCache::ResetVolume(int id) {
    if (auto* entry = find(id)) entry->volume.ResetValue();
}
void TemporaryGameCache::ResetPitch(int id) {
    if (auto* entry = find(id)) entry->pitch.ResetValue();
}
void TemporaryGameCache::ResetVolumeAll() {
    for (auto& [id, entry] : mSoundCacheDic) entry.volume.ResetValue();
}
void TemporaryGameCache::ResetPitchAll() {
    for (auto& [id, entry] : mSoundCacheDic) entry.pitch.ResetValue();
}
std::optional<float> TemporaryGameCache::GetVolume(int id) const {
    const auto entry = mSoundCacheDic.find(id);
    if (entry == mSoundCacheDic.end()) return std::nullopt;
    // The addition is read at each query and a reset leaves it alone. A volume set to 0.5 with an
    // addition of 0.1 gives 0.6.
    return entry->second.isMute ? 0 : entry->second.volume.GetValue() + addition(entry->second.volumeAdd);
}
std::optional<float> TemporaryGameCache::GetPitch(int id) const {
    const auto entry = mSoundCacheDic.find(id);
    if (entry == mSoundCacheDic.end()) return std::nullopt;
    return entry->second.pitch.GetValue() + addition(entry->second.pitchAdd);
}

// Above the top the factor is a neutral 1. A container at 0.5 under a parent at 0.8 gives 0.4.
float GameSaveCache::GetVolume(const ContainerTreeElement* element) {
    if (!element) return 1;
    if (DiskGameCache::IsMute(element->containerType)) return 0;
    float own = 1;
    // The root adds no volume of its own; the pitch climb makes no such exception.
    if (element->containerType != ContainerType::Root) {
        if (const auto changed = mTemporaryGameCache.GetVolume(element->id())) {
            own = *changed;
        } else {
            mTemporaryGameCache.TryRegisterSoundCache(*element);
            own = element->GetVolume();
        }
    }
    // Silence ends the climb early, since no ancestor could change it.
    return own == 0 ? 0 : own * GetVolume(element->parentContainer());
}

float GameSaveCache::GetPitch(const ContainerTreeElement* element) {
    if (!element) return 1;
    float own = 1;
    if (const auto changed = mTemporaryGameCache.GetPitch(element->id())) {
        own = *changed;
    } else {
        mTemporaryGameCache.TryRegisterSoundCache(*element);
        own = element->GetPitch();
    }
    return own * GetPitch(element->parentContainer());
}

std::optional<float> GameSaveCache::GetVaryPitchTemporary(const ContainerTreeElement& element) const {
    return mTemporaryGameCache.GetPitch(element.id());
}

void GameSaveCache::MuteVolumeTemporary(const ContainerTreeElement& element) {
    mTemporaryGameCache.TryRegisterSoundCache(element, true);
    // Needed for a container already stored, which the registration above leaves untouched.
    mTemporaryGameCache.SetIsMute(element.id(), true);
}

}
