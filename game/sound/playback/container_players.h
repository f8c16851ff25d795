#pragma once
#include "game/sound/playback/audio_object.h"
#include "game/sound/playback/delay_tasks.h"

/// One start of one container. Leaves own an audio object; groups start players for their children. Each tells its end
/// to the manager, which drops it, and to the group that started it, which goes on or ends too.
namespace TSLibraryVestaSound {

class ContainerPlayerBase;
using Player = std::shared_ptr<ContainerPlayerBase>;
using PlayOver = std::function<void(ContainerPlayerBase&)>;

/// Starts and registers the player of a child; none when its kind has no player, or it ended at once.
using RecursionCreatePlayer =
    std::function<Player(const SubEventDataArg&, const std::string& eventName, const Container&, PlayOver)>;

struct ContainerPlayerCallBackArgs {
    PlayOver containerPlayerOverCallManagerCallBack;
    RecursionCreatePlayer recursionCreatePlayerCallBack;
    PlayOver playOverCallParentCllBack;
    std::function<Place(const std::string& eventName)> findTransformCallBack;  ///< where an event's sounds hang
};

class ContainerPlayerBase : public std::enable_shared_from_this<ContainerPlayerBase> {
public:
    virtual ~ContainerPlayerBase() = default;
    virtual void Initialize(const SubEventDataArg& argument, const Container& element,
                            const ContainerPlayerCallBackArgs& callBacks, GameSaveCache& cache);
    virtual float ContainerPlayerTimeLength() const { return 0; }  ///< seconds since its clip began
    virtual void PlayContainer() { CurPlayOver(); }                ///< folders and switches have nothing to play
    virtual void StopContainer(const SubEventDataArg& argument);
    virtual void OnUpdate(float) {}
    virtual void CurPlayerAllChildrenOver() { CurPlayOver(); }

    // Each of these acts on this player and on all that it started.
    void PauseContainer(const SubEventDataArg& argument);
    void ResumeContainer(const SubEventDataArg& argument);
    void MuteContainer(const SubEventDataArg& argument);
    void UnMuteContainer(const SubEventDataArg& argument);
    void MuteSoundByType(const SubEventDataArg& argument, ContainerType type);
    void UnMuteSoundByType(const SubEventDataArg& argument, ContainerType type);
    void SetVolumeContainer(const SubEventDataArg& argument);  ///< what is muted stays as it is
    void ResetVolumeContainer(const SubEventDataArg& argument);
    void SetPitchContainer(const SubEventDataArg& argument);
    void ResetPitchContainer(const SubEventDataArg& argument);

    void StopContainerLoop();  ///< no further loop or child; what plays goes on to its end
    Source GetAudioSource() const { return mAudioObject ? mAudioObject->GetAudioSource() : nullptr; }
    const std::string& ContainerName() const { return containerName_; }
    bool IsPause() const { return isPause_; }
    bool IsStop() const { return mIsStop; }
    bool IsOver() const { return isOver_; }

    std::string belongSoundEventName;

protected:
    void CurPlayOver();
    void AddChildren(const Player& child) { playerChildrenList.push_back(child); }
    void OnChildrenPlayerOverCallBack(ContainerPlayerBase& child);
    Player startChild(const Container& child);

    std::shared_ptr<AudioObject> mAudioObject;
    bool mIsStop = false;
    Container mElement;
    std::vector<Player> playerChildrenList;
    ContainerPlayerCallBackArgs containerPlayerCallBackArgs;
    SubEventDataArg mSubEventDataInArg;
    GameSaveCache* mGameSaveCache = nullptr;

private:
    std::string containerName_;
    bool isPause_ = false, isOver_ = false;
};

class ActorMixerPlayer : public ContainerPlayerBase {};
class SwitchContainerPlayer : public ContainerPlayerBase {};

/// Effects, voices and silence.
class SoundContainerPlayer : public ContainerPlayerBase {
public:
    float ContainerPlayerTimeLength() const override;
    void PlayContainer() override;
    void StopContainer(const SubEventDataArg& argument) override;
    void OnUpdate(float step) override;

protected:
    void OnAudioPlayOver() { CurPlayOver(); }
    virtual Place parentOfSound() const {
        return containerPlayerCallBackArgs.findTransformCallBack(belongSoundEventName);
    }
};
class SoundSFXPlayer : public SoundContainerPlayer {};
class SoundVoicePlayer : public SoundContainerPlayer {};
class SoundEmptyPlayer : public SoundContainerPlayer {};
/// Music never ends with a scene object.
class BGMPlayer : public SoundContainerPlayer {
protected:
    Place parentOfSound() const override { return nullptr; }
};

/// Random and sequence groups: one child after another.
class OtherContainerPlayer : public ContainerPlayerBase {
public:
    void PlayContainer() override;
    void StopContainer(const SubEventDataArg& argument) override;
    void CurPlayerAllChildrenOver() override;

protected:
    virtual bool IsContinuePlay(ContainerBase& container) = 0;
    virtual Container GetAChild(const ContainerTreeElement&) { return nullptr; }
    /// Whether another child follows: until each has played in this round, then as the loop settings say.
    bool goesOn(PlayModeType mode, const LoopModeBox& loop);

private:
    void PlayChildContainer();
    int mLoopsCount = 0;
    bool mIsOtherContainerPlayDelay = false;  ///< the container's own delay is behind it
    std::vector<int> mPlayedChildIDList;
    Task mDelayTask;
};

class RandomContainerPlayer : public OtherContainerPlayer {
protected:
    bool IsContinuePlay(ContainerBase& container) override;
    Container GetAChild(const ContainerTreeElement& element) override;
};
class SequenceContainerPlayer : public OtherContainerPlayer {
protected:
    bool IsContinuePlay(ContainerBase& container) override;
    Container GetAChild(const ContainerTreeElement& element) override;
};
/// All children at once.
class BlendContainerPlayer : public OtherContainerPlayer {
public:
    void PlayContainer() override;

protected:
    bool IsContinuePlay(ContainerBase&) override { return false; }
};

}
