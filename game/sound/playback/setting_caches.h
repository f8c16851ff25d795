#pragma once
#include "engine/data/preferences.h"
#include "game/sound/tree/tree_assets.h"

/// All that shapes how loud and how high a container sounds, besides what its author wrote.
namespace TSLibraryVestaSound {

/// The player's two switches, for music and for all other sounds; kept between runs.
class DiskGameCache {
public:
    static constexpr const char* prefsName_BGM = "TSSOUNDDISKCACHE_BGM";
    static constexpr const char* prefsName_Other = "TSSOUNDDISKCACHE_OTHER";

    static void MuteBGM() { engine::preferences().setInt(prefsName_BGM, 0); }
    static void UnMuteBGM() { engine::preferences().setInt(prefsName_BGM, 1); }
    static void MuteOther() { engine::preferences().setInt(prefsName_Other, 0); }
    static void UnMuteOther() { engine::preferences().setInt(prefsName_Other, 1); }
    static bool IsBGMMute() { return engine::preferences().getInt(prefsName_BGM, 1) == 0; }
    static bool IsOtherMute() { return engine::preferences().getInt(prefsName_Other, 1) == 0; }
    static bool IsMute(ContainerType type);
};

/// A value that can go back to what it was.
template <class T>
class UndoBasicData {
public:
    void Init(T value) { SetAllValue(value); }
    T GetValue() const { return mVaryValue; }
    void SetVaryValue(T value) { mVaryValue = value; }
    void SetAllValue(T value) { mSrcValue = mVaryValue = value; }
    void ResetValue() { mVaryValue = mSrcValue; }

private:
    T mSrcValue{}, mVaryValue{};
};

/// What actions changed about one container, for this run.
struct TemporaryGameData {
    UndoBasicData<float> volume, pitch;
    std::shared_ptr<AdditionBasicData> volumeAdd, pitchAdd;  ///< the container's own
    bool isMute = false;
};

class TemporaryGameCache : public engine::Tracked {
public:
    TemporaryGameCache();
    bool Contains(int id) const { return mSoundCacheDic.contains(id); }
    void TryRegisterSoundCache(const ContainerTreeElement& element, bool isMute = false);
    void SetIsMute(int id, bool isMute);
    void SetIsMuteAll(bool isMute);
    void SetVolume(int id, float volume);
    void SetPitch(int id, float pitch);
    void ResetVolume(int id);
    void ResetPitch(int id);
    void ResetVolumeAll();
    void ResetPitchAll();
    std::optional<float> GetVolume(int id) const;  ///< none for an unknown container; 0 while muted
    std::optional<float> GetPitch(int id) const;

private:
    void Clear() { mSoundCacheDic.clear(); }
    TemporaryGameData* find(int id);
    std::unordered_map<int, TemporaryGameData> mSoundCacheDic;
};

/// Composes the values of a container with those of all above it.
class GameSaveCache {
public:
    float GetVolume(const ContainerTreeElement* element);
    float GetPitch(const ContainerTreeElement* element);
    std::optional<float> GetVaryPitchTemporary(const ContainerTreeElement& element) const;

    // The player's switches
    void MuteBGM() { DiskGameCache::MuteBGM(); }
    void UnMuteBGM() { DiskGameCache::UnMuteBGM(); }
    void MuteOther() { DiskGameCache::MuteOther(); }
    void UnMuteOther() { DiskGameCache::UnMuteOther(); }
    bool IsBGMMute() const { return DiskGameCache::IsBGMMute(); }
    bool IsOtherMute() const { return DiskGameCache::IsOtherMute(); }

    // For this run
    void MuteVolumeTemporary(const ContainerTreeElement& element);
    void UnMuteVolumeTemporary(const ContainerTreeElement& element) {
        mTemporaryGameCache.SetIsMute(element.id(), false);
    }
    void UnMuteVolumeAllTemporary() { mTemporaryGameCache.SetIsMuteAll(false); }
    void SetVaryVolumeTemporary(const ContainerTreeElement& element, float volume) {
        mTemporaryGameCache.SetVolume(element.id(), volume);
    }
    void SetVaryPitchTemporary(const ContainerTreeElement& element, float pitch) {
        mTemporaryGameCache.SetPitch(element.id(), pitch);
    }
    void ResetVolumeTemporary(const ContainerTreeElement& element) { mTemporaryGameCache.ResetVolume(element.id()); }
    void ResetPitchTemporary(const ContainerTreeElement& element) { mTemporaryGameCache.ResetPitch(element.id()); }
    void RecursionResetVolumeAllTemporary() { mTemporaryGameCache.ResetVolumeAll(); }
    void RecursionResetPitchAllTemporary() { mTemporaryGameCache.ResetPitchAll(); }

private:
    TemporaryGameCache mTemporaryGameCache;
};

}
