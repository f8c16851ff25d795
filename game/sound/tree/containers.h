#pragma once
#include "game/sound/sound_utils.h"

namespace TSLibraryVestaSound {

/// What a node of the container tree is, and with it the class of its asset.
enum class ContainerType {
    Root,
    ActorMixer,  ///< a folder: actions on it go to all below it
    SwitchContainer,
    RandomContainer,
    SequenceContainer,
    BlendContainer,
    SoundSFX,
    SoundVoice,
    SoundEmpty,
    BGM,
    AudioClipContainer  ///< stands for one clip in a listing
};
ENGINE_ENUM(ContainerType, Root, ActorMixer, SwitchContainer, RandomContainer, SequenceContainer, BlendContainer,
            SoundSFX, SoundVoice, SoundEmpty, BGM, AudioClipContainer)

enum class PlayModeType { Step, Continue };
ENGINE_ENUM(PlayModeType, Step, Continue)
enum class RandomMode { Order, AllowRepeats, DisableRepeats };
ENGINE_ENUM(RandomMode, Order, AllowRepeats, DisableRepeats)
enum class SequenceMode { Order, Reverse };
ENGINE_ENUM(SequenceMode, Order, Reverse)
enum class LoopsType { Inifinite, NoOfLoops };
ENGINE_ENUM(LoopsType, Inifinite, NoOfLoops)

/// Makes a volume or a pitch a little different each time.
struct AdditionBasicData {
    AdditionBasicData() = default;
    AdditionBasicData(float defaultMin, float defaultMax, float minValue, float maxValue)
        : addMin(defaultMin), addMax(defaultMax), mMinValue(minValue), mMaxValue(maxValue) {}
    float GetAddition() const;

    float addMin = 0, addMax = 0;
    float mMinValue = 0, mMaxValue = 0;  ///< what an author may choose from
    bool isRandom = false;
    FIELDS(addMin, addMax, mMinValue, mMaxValue, isRandom)
};

/// The mixer group that a container is heard through, by name.
struct AudioMixerGroupBox {
    const std::string& AudioGroup() const { return mAudioGroup; }
    void AudioGroup(std::string group) { mAudioGroup = std::move(group); }

    bool isNoParentMixer = false;  ///< the container hangs directly under the root
    bool overrideParent = false;   ///< keeps its own group instead of its parent's
    std::string selfReferenceMixerName;
    std::string mAudioGroup;  ///< "" for the default output
    FIELDS(isNoParentMixer, overrideParent, selfReferenceMixerName, mAudioGroup)
};

struct SoundSourceConfig {
    static constexpr float MAXDELAY = 60, MINVOLUME = 0, MAXVOLUME = 1, MINPITCH = -3, MAXPITCH = 3;
    static constexpr float DEFAULT_VOLUME = 1, DEFAULT_PITCH = 1;
    static constexpr float DEFAULT_MIN_VOLUME = -0.05f, DEFAULT_MAX_VOLUME = 0.05f;
    static constexpr float DEFAULT_MIN_PITCH = -0.05f, DEFAULT_MAX_PITCH = 0.05f;

    SoundSourceConfig() { Init(); }
    void Init();

    float Delay() const { return mDelay; }
    void Delay(float seconds) { mDelay = seconds; }
    float GetBasicVolume() const { return mVolume; }
    float GetBasicPitch() const { return mPitch; }
    void SetBasicVolume(float volume) { mVolume = std::clamp(volume, MINVOLUME, MAXVOLUME); }
    void SetBasicPitch(float pitch) { mPitch = std::clamp(pitch, MINPITCH, MAXPITCH); }
    float GetVolumeAdd() const { return volumeAdd ? volumeAdd->GetAddition() : 0; }
    float GetPitchAdd() const { return pitchAdd ? pitchAdd->GetAddition() : 0; }
    bool IsRandomVolume() const { return volumeAdd && volumeAdd->isRandom; }
    bool IsRandomPitch() const { return pitchAdd && pitchAdd->isRandom; }

    float mDelay = 0;  ///< seconds before it starts, and before each further loop
    float mVolume = DEFAULT_VOLUME;
    float mPitch = DEFAULT_PITCH;
    std::shared_ptr<AdditionBasicData> volumeAdd, pitchAdd;
    AudioMixerGroupBox mAudioMixerGroupBox;
    FIELDS(mDelay, mVolume, mPitch, volumeAdd, pitchAdd, mAudioMixerGroupBox)
};

struct SoundConfig {
    static constexpr float FADEMAX = 2, STARTTIMEMAX = 10, ENDBLANKLENGTH = 10;  ///< for authors; not enforced

    float FadeEnter() const { return mFadeEnter; }
    float FadeOut() const { return mFadeOut; }
    float StartTimeNode() const { return mStartTimeNode; }
    float EndBlankLength() const { return mEndBlankLength; }

    float mFadeEnter = 0, mFadeOut = 0, mStartTimeNode = 0, mEndBlankLength = 0;  ///< seconds
    FIELDS(mFadeEnter, mFadeOut, mStartTimeNode, mEndBlankLength)
};

struct SoundSourceConfig3D {
    static constexpr float MINDISTANCE = 0.1f, MINOFFSET = 1, DEFAULTMIN = 1, DEFAULTMAX = 500, DEFAULTSPERAD = 180;
    float MinDistance() const { return mMinDistance; }
    float MaxDistance() const { return mMaxDistance; }
    float Spread() const { return mSpread; }
    void SetMinDistance(float distance);  ///< both keep the maximum at least 1 above the minimum
    void SetMaxDistance(float distance);

    float mMinDistance = DEFAULTMIN, mMaxDistance = DEFAULTMAX;
    bool mIsSound3D = false;
    float mSpread = DEFAULTSPERAD;
    int mCustomRolloff = 0;  ///< an author's note; the roll-off is always linear
    FIELDS(mMinDistance, mMaxDistance, mIsSound3D, mSpread, mCustomRolloff)
};

struct LoopModeBox {
    /// Asked at the end of each pass; `counter` belongs to who plays and begins at 0. N loops are N passes in all.
    bool GetIsLoop(int& counter) const;
    void Endless() {
        mIsLoop = true;
        mLoopsType = LoopsType::Inifinite;
    }

    bool mIsLoop = false;
    LoopsType mLoopsType = LoopsType::Inifinite;
    int mLoopsCount = 0;
    FIELDS(mIsLoop, mLoopsType, mLoopsCount)
};

/// A node of the container tree. Authored and only read by the game, but for the child that a group picked last.
class ContainerBase : public engine::Asset, public INeedInitSerialize {
public:
    void Init() override {}
    virtual void Init(ContainerType type);  ///< the settings of a fresh container

    float ContainerDelay() const { return mSoundSourceConfig ? mSoundSourceConfig->mDelay : 0; }
    void ContainerDelay(float seconds) {
        if (mSoundSourceConfig) mSoundSourceConfig->Delay(seconds);
    }
    float BasicContainerVolume() const { return mSoundSourceConfig ? mSoundSourceConfig->GetBasicVolume() : 1; }
    float BasicContainerPitch() const { return mSoundSourceConfig ? mSoundSourceConfig->GetBasicPitch() : 1; }
    void SetMixerGroup(std::string group);
    std::string GetMixerGroup() const;
    bool GetAudioMixerGroupOverrideParent() const;

    float GetVolumeNew() const;  ///< with a new random addition at each call
    float GetPitchNew() const;
    std::shared_ptr<AdditionBasicData> GetVolumeAdd() const;
    std::shared_ptr<AdditionBasicData> GetPitchAdd() const;
    bool IsRandomVolume() const { return mSoundSourceConfig && mSoundSourceConfig->IsRandomVolume(); }
    bool IsRandomPitch() const { return mSoundSourceConfig && mSoundSourceConfig->IsRandomPitch(); }

    std::shared_ptr<SoundSourceConfig> mSoundSourceConfig = std::make_shared<SoundSourceConfig>();
    ContainerType mContainerType = ContainerType::Root;
    FIELDS_OF(engine::Asset, mContainerType, mSoundSourceConfig)
};

class MixerContainer : public ContainerBase {};

class SwitchContainer : public ContainerBase {
public:
    PlayModeType mPlayModeType = PlayModeType::Step;
    FIELDS_OF(ContainerBase, mPlayModeType)
};

class BlendContainer : public ContainerBase {
public:
    PlayModeType mPlayModeType = PlayModeType::Step;
    FIELDS_OF(ContainerBase, mPlayModeType)
};

/// Plays one of its children at a time. The child picked last is remembered here, for all events that play it.
class RandomContainer : public ContainerBase {
public:
    using ContainerBase::Init;
    void Init(ContainerType type) override;
    bool GetIsLoop(int& counter) const { return mLoopModeBox.GetIsLoop(counter); }

    RandomMode GetRandomMode() const { return mRandomMode; }
    PlayModeType GetPlayMode() const { return mPlayModeType; }
    int CurPlayChildIndex() const { return mCurPlayChildIndex; }

    int NextChild(int count);  ///< by the random mode
    int OrderIndex(int count);
    int RandomRepeat(int count);
    int RandomNotRepeat(int count);

    RandomMode mRandomMode = RandomMode::DisableRepeats;
    PlayModeType mPlayModeType = PlayModeType::Step;
    LoopModeBox mLoopModeBox;
    int mCurPlayChildIndex = -1;  // never stored
    FIELDS_OF(ContainerBase, mRandomMode, mPlayModeType, mLoopModeBox)
};

class SequenceContainer : public ContainerBase {
public:
    using ContainerBase::Init;
    void Init(ContainerType type) override;
    bool GetIsLoop(int& counter) const { return mLoopModeBox.GetIsLoop(counter); }

    SequenceMode GetSequenceMode() const { return mSequenceMode; }
    PlayModeType GetPlayMode() const { return mPlayModeType; }
    int CurPlayChildIndex() const { return mCurPlayChildIndex; }

    int NextChild(int count);
    int OrderIndex(int count);
    int ReverseIndex(int count);

    SequenceMode mSequenceMode = SequenceMode::Order;
    PlayModeType mPlayModeType = PlayModeType::Step;
    LoopModeBox mLoopModeBox;
    int mCurPlayChildIndex = -1;  // never stored
    FIELDS_OF(ContainerBase, mSequenceMode, mPlayModeType, mLoopModeBox)
};

// What a container with playback settings can tell.
struct ICanGetSoundConfig {};
struct ICanGetSoundSourceConfig3D {};
struct ICanGetLoopModeBox {};

/// Base of the containers that sound themselves.
class TSSoundConfig : public ContainerBase,
                      public ICanGetSoundConfig,
                      public ICanGetSoundSourceConfig3D,
                      public ICanGetLoopModeBox {
public:
    using ContainerBase::Init;
    void Init(ContainerType type) override;

    virtual float GetFadeEnter() const { return mSoundConfig.mFadeEnter; }
    virtual float GetFadeOut() const { return mSoundConfig.mFadeOut; }
    virtual float GetStartNode() const { return mSoundConfig.mStartTimeNode; }
    virtual float GetEndBlankLength() const { return mSoundConfig.mEndBlankLength; }
    bool GetIs3DSound() const { return mSoundSourceConfig3D.mIsSound3D; }
    virtual float GetMinDistance() const;
    virtual void SetMinDistance(float distance) { mSoundSourceConfig3D.SetMinDistance(distance); }
    virtual float GetMaxDistance() const;
    virtual void SetMaxDistance(float distance) { mSoundSourceConfig3D.SetMaxDistance(distance); }
    float GetSpread() const;
    virtual bool GetIsLoop(int& counter) const { return mLoopModeBox.GetIsLoop(counter); }

    SoundConfig mSoundConfig;
    SoundSourceConfig3D mSoundSourceConfig3D;
    LoopModeBox mLoopModeBox;
    FIELDS_OF(ContainerBase, mSoundConfig, mSoundSourceConfig3D, mLoopModeBox)
};

}
