#pragma once
#include "engine/audio/source.h"
#include "game/prelude.h"
#include "game/sound/tree/containers.h"

/// The containers that sound themselves, and the clips that they refer to. A clip is never held here: its path is, and
/// it is asked for when a voice starts.
namespace TSLibraryVestaSound {

using Clip = Ref<engine::SoundClip>;
using Source = Ref<engine::AudioSource>;

struct ICanGetClipInfo {
    virtual ~ICanGetClipInfo() = default;
    virtual std::string GetClipName() const = 0;
    virtual float GetClipLength() = 0;  ///< seconds
    virtual Clip GetClip(const Source& source) const = 0;
};
struct ICanGetAllReferenceAudioClip {
    virtual ~ICanGetAllReferenceAudioClip() = default;
    virtual std::vector<std::string> GetAllReferenceAudioClipNameList() const = 0;
};

/// One clip as it was when it was assigned.
struct ReferenceAudioClipItemInfo {
    void Init() { *this = {}; }
    void RefreshInfo(const Clip&) {}  ///< name, length and path are written down by the author's tool only
    std::pair<bool, std::string> IsLoadInResourceFolder() const;  ///< whether it is packaged, and its path then
    Clip GetReferenceClip(const Source& source) const;

    std::string nameStr = "null";
    float clipLength = 0;  ///< the time line relies on it, whatever the clip says
    std::string audioClipFullPath;
    FIELDS(nameStr, clipLength, audioClipFullPath)
};

/// The clips of one container, or of one of its languages. Only the one at `useIndex` plays.
struct ReferenceAudioClipBox {
    Clip GetClip(const Source& source) const { return GetAudioClipByIndex(useIndex, source); }
    Clip GetAudioClip(const Source& source) const { return GetClip(source); }
    std::string GetAudioClipName() const { return GetAudioClipName(useIndex); }
    float GetAudioClipLength() const;
    std::vector<std::string> GetAllReferenceAudioClipNameList() const;
    Clip GetAudioClipByIndex(int index, const Source& source = nullptr) const;
    std::string GetAudioClipName(int index) const;
    bool HasSetAudioClip() const;
    void AddEmpty() { clipInfoList.emplace_back(); }
    void AddAudioClip(const Clip& clip) { clipInfoList.emplace_back().RefreshInfo(clip); }
    void SetAudioClipByIndex(int index, const Clip& clip);
    bool RefreshClipIfSame(const Clip& clip);  ///< whether any entry refers to it
    void RemoveByIndex(int index);
    void SetUseIndex(int index) { useIndex = has(index) ? index : 0; }

    std::vector<ReferenceAudioClipItemInfo> clipInfoList;
    int useIndex = 0;
    FIELDS(clipInfoList, useIndex)

private:
    bool has(int index) const { return index >= 0 && index < int(clipInfoList.size()); }
};

struct ReferenceMultiAudioClipInfo {
    SoundSystemLanguage language = SoundSystemLanguage::English;
    ReferenceAudioClipBox infoBox;
    FIELDS(language, infoBox)
};

/// A box of clips for each language that has any. Without one, a language answers as if it had no clips.
struct ReferenceMultiAudioClipBox {
    using Language = SoundSystemLanguage;
    void Init(Language language) { clipInfoList = {{language, {}}}; }
    std::string GetClipName(Language language) const { return of(language).GetAudioClipName(); }
    float GetClipLength(Language language) const { return of(language).GetAudioClipLength(); }
    Clip GetClip(Language language, const Source& source) const { return of(language).GetClip(source); }
    std::vector<std::string> GetAllReferenceAudioClipNameList(Language language) const {
        return of(language).GetAllReferenceAudioClipNameList();
    }
    Clip GetAudioClipByIndex(Language language, int index) const { return of(language).GetAudioClipByIndex(index); }
    std::string GetAudioClipName(Language language, int index) const { return of(language).GetAudioClipName(index); }
    int GetUseIndex(Language language) const { return of(language).useIndex; }
    bool HasSetAudioClip(Language language) const { return of(language).HasSetAudioClip(); }

    void AddEmptyAudioClip(Language language) { GetOrAdd(language).AddEmpty(); }
    void AddEmptyAudioClip(Language language, const Clip& clip) { GetOrAdd(language).AddAudioClip(clip); }
    void SetAudioClipByIndex(Language language, int index, const Clip& clip);
    void RemoveByIndex(Language language, int index);
    void SetUseIndex(Language language, int index);
    bool RefreshClipIfSame(const Clip& clip);  ///< in every language

    ReferenceAudioClipBox* GetReferenceAudioClipBoxByLanguage(SoundSystemLanguage language);
    ReferenceAudioClipBox& GetOrAdd(SoundSystemLanguage language);

    std::vector<ReferenceMultiAudioClipInfo> clipInfoList;
    FIELDS(clipInfoList)

private:
    const ReferenceAudioClipBox& of(Language language) const;
};

/// One clip for each language, loaded when it is asked for.
struct MultiLanguageConfig : INeedInitSerialize {
    void Init() override { lazyAudioClipList.assign(size_t(RuntimeUtils::GetSoundLanguageCount()), {}); }
    std::vector<ReferenceAudioClipItemInfo> lazyAudioClipList;
};

/// What effects, music and voices share: clips in a box, of which there may be none.
class ClipContainer : public TSSoundConfig, public ICanGetClipInfo, public ICanGetAllReferenceAudioClip {
public:
    std::string GetClipName() const override;
    float GetClipLength() override;
    Clip GetClip(const Source& source) const override;
    std::vector<std::string> GetAllReferenceAudioClipNameList() const override;

    void AddEmptyAudioClip();
    void AddAudioClip(const Clip& clip) { makeBox().AddAudioClip(clip); }
    void SetAudioClipByIndex(int index, const Clip& clip);
    virtual bool RefreshClipIfSame(const Clip& clip);  ///< in every language
    void RemoveByIndex(int index);
    Clip GetAudioClipByIndex(int index) const;
    std::string GetAudioClipName(int index) const;
    int GetUseIndex() const;
    void SetUseIndex(int index);
    bool HasSetAudioClip() const;

protected:
    virtual ReferenceAudioClipBox* box() const = 0;
    virtual ReferenceAudioClipBox& makeBox() = 0;
};

class SoundSfxContainer : public ClipContainer {
public:
    using ContainerBase::Init;
    void Init(ContainerType type) override;
    mutable ReferenceAudioClipBox mReferenceAudioClipBox;
    FIELDS_OF(TSSoundConfig, mReferenceAudioClipBox)

protected:
    ReferenceAudioClipBox* box() const override { return &mReferenceAudioClipBox; }
    ReferenceAudioClipBox& makeBox() override { return mReferenceAudioClipBox; }
};

/// Music: an effect that never ends.
class BGMContainer : public SoundSfxContainer {
public:
    using ContainerBase::Init;
    BGMContainer() { InitBGMLoop(); }
    void Init(ContainerType type) override;
    void InitBGMLoop() { mLoopModeBox.Endless(); }
};

/// Speaks the language of the game, and is silent in one that it has no clips for.
class SoundVoiceContainer : public ClipContainer {
public:
    using ContainerBase::Init;
    void Init(ContainerType type) override;
    bool RefreshClipIfSame(const Clip& clip) override { return mReferenceMultiAudioClipBox.RefreshClipIfSame(clip); }
    mutable ReferenceMultiAudioClipBox mReferenceMultiAudioClipBox;
    FIELDS_OF(TSSoundConfig, mReferenceMultiAudioClipBox)

protected:
    ReferenceAudioClipBox* box() const override;
    ReferenceAudioClipBox& makeBox() override;
};

/// Silence of a set length.
class SoundEmptyContainer : public TSSoundConfig, public ICanGetClipInfo {
public:
    float GetFadeEnter() const override { return 0; }
    float GetFadeOut() const override { return 0; }
    float GetStartNode() const override { return 0; }
    float GetEndBlankLength() const override { return 0; }
    bool GetIsLoop(int&) const override { return false; }
    std::string GetClipName() const override { return "Empty Sound"; }
    float GetClipLength() override { return mEmptyLength = std::max(mEmptyLength, 0.f); }
    Clip GetClip(const Source&) const override { return nullptr; }

    float mEmptyLength = 0;
    FIELDS_OF(TSSoundConfig, mEmptyLength)
};

}
