#pragma once
#include "game/prelude.h"
#include "game/sound/tree/containers.h"

namespace TSLibraryVestaSound {

class TreeElement;
class ContainerTreeElement;
using Container = std::shared_ptr<ContainerTreeElement>;
using Place = ObjectRef;

enum class ExecuteSoundType {
    Play,
    Stop,
    StopAll,
    Pause,
    PauseAll,
    Resume,
    ResumeAll,
    Break,  ///< no further loop; what plays goes on to its end
    SetVolume,
    ResetVolume,
    ResetVolumeAll,
    SetPitch,
    ResetPitch,
    ResetPitchAll,
    Mute,
    UnMute,
    UnMuteAll,
    MuteBGM,  ///< this and the following ones are the player's own switches, kept between runs
    UnMuteBGM,
    MuteOther,
    UnMuteOther
};
ENGINE_ENUM(ExecuteSoundType, Play, Stop, StopAll, Pause, PauseAll, Resume, ResumeAll, Break, SetVolume, ResetVolume,
            ResetVolumeAll, SetPitch, ResetPitch, ResetPitchAll, Mute, UnMute, UnMuteAll, MuteBGM, UnMuteBGM, MuteOther,
            UnMuteOther)

/// How an action is carried out: the shape and length of its ramp, and the volume or pitch it leads to.
struct SubEventDataArg {
    CurveEase ease = CurveEase::Linear;
    float timeLength = 0, setData = 0;
};

/// Leads from an event to a container, by its id; the rest is for the log.
struct ReferenceContainerBox {
    void ClearReferenceContainerBox() { *this = {}; }
    void RefreshReferenceContainerBox(const Container& element);
    Container GetContainerTreeElement() const;
    void RefreshInfo() { RefreshReferenceContainerBox(GetContainerTreeElement()); }

    int referenceID = -1;
    std::string referenceName;
    ContainerType containerType = ContainerType::Root;
    FIELDS(referenceID, referenceName, containerType)
};

/// A `Play` is refused within `mutexLength` seconds after this container began.
struct MutexContainerElement {
    Container containerTreeElement() const { return referenceContainerBox.GetContainerTreeElement(); }
    ReferenceContainerBox referenceContainerBox;
    float mutexLength = 0;
    FIELDS(referenceContainerBox, mutexLength)
};

/// A `Stop` leaves this container and its direct children alone.
struct IgnoreContainerElement {
    Container containerTreeElement() const { return referenceContainerBox.GetContainerTreeElement(); }
    ReferenceContainerBox referenceContainerBox;
    FIELDS(referenceContainerBox)
};

/// One action on one container.
class SubSoundEvent {
public:
    using Execute = std::function<void(const SubEventDataArg&, const SubSoundEvent&, const std::string& eventName,
                                       const Container&, const Place&)>;

    SubSoundEvent() = default;
    SubSoundEvent(ExecuteSoundType action, const Container& element);

    Container containerTreeElement() const { return referenceContainerBox.GetContainerTreeElement(); }
    bool EnableSelf() const { return enableSelf; }
    std::vector<MutexContainerElement>& MutexList() { return mMutexList; }
    std::vector<IgnoreContainerElement>& IgnoreList() { return mIgnoreList; }
    bool IsProbability() const;  ///< one roll
    void ExecuteSubEvent(const std::string& eventName, const Place& transform, const Execute& callback) const;
    bool IsIgnore(const ContainerTreeElement& element) const;
    const std::string& GetContainerName() const { return referenceContainerBox.referenceName; }
    void SetReferenceBox(const Container& element) { referenceContainerBox.RefreshReferenceContainerBox(element); }
    void ClearReferenceBox() { referenceContainerBox = {}; }
    bool OnContainerDelete(int id);
    void RefreshInfo() { referenceContainerBox.RefreshInfo(); }

    bool enableSelf = true;
    ExecuteSoundType executeSoundType = ExecuteSoundType::Play;
    ReferenceContainerBox referenceContainerBox;
    float mSubEventDelay = 0;  ///< seconds before the action
    float mFade = 0;           ///< seconds of its ramp
    float mSetData = 0;
    int mProbability = 100;  ///< percent; only a `Play` rolls
    std::vector<MutexContainerElement> mMutexList;
    std::vector<IgnoreContainerElement> mIgnoreList;
    FIELDS(enableSelf, executeSoundType, referenceContainerBox, mSubEventDelay, mFade, mSetData, mProbability,
           mMutexList, mIgnoreList)
};

/// What the game fires by name: actions in their order. The asset's name is the event's.
class SoundEvent : public engine::Asset, public INeedInitSerialize {
public:
    void Init() override { elementList.clear(); }
    std::string GetSubEventListFormat() const;  ///< for the log
    void OnContainerDelete(int id);
    void RefreshInfo();

    std::vector<SubSoundEvent> elementList;
    FIELDS_OF(engine::Asset, elementList)
};

}
