/*
 * Plays a container tree as a tree of players. After Initialize, PlayContainer makes a leaf take
 * an audio object from the driver, while a group starts children through the manager's callback.
 * Commands such as pause, mute and volume run down through playerChildrenList. Ends run up:
 * CurPlayOver tells the manager and then the parent, whose group goes on with another child or
 * ends as well. Callbacks that may come late hold their player weakly, so a dropped player is
 * simply skipped.
 */
#include "game/sound/playback/container_players.h"

#include "game/sound/playback/setting_caches.h"
#include "game/sound/sound_log.h"
#include "game/sound/ts_sound_script.h"

namespace TSLibraryVestaSound {

// Must run before any other call, with an element that is not null. The cache is kept as a bare
// pointer and has to outlive the player; a missing referenceContainer only leaves the name empty.
void ContainerPlayerBase::Initialize(const SubEventDataArg& argument, const Container& element,
                                     const ContainerPlayerCallBackArgs& callBacks, GameSaveCache& cache) {
    mSubEventDataInArg = argument;
    mElement = element;
    containerPlayerCallBackArgs = callBacks;
    mGameSaveCache = &cache;
    containerName_ = element->referenceContainer ? element->referenceContainer->name() : "";
}

// Only marks the player; sounds and groups override this to stop what is running.
void ContainerPlayerBase::StopContainer(const SubEventDataArg&) { mIsStop = true; }

void ContainerPlayerBase::CurPlayOver() {
    // Stopping can reach this twice, once through the last child and once directly; the end is
    // reported the first time only.
    if (std::exchange(isOver_, true)) return;
    // The manager drops its reference in the next call, which may be the last one, and the parent
    // callback is still to come.
    const Player alive = shared_from_this();
    containerPlayerCallBackArgs.containerPlayerOverCallManagerCallBack(*this);
    if (const auto& parent = containerPlayerCallBackArgs.playOverCallParentCllBack) parent(*this);
}

void ContainerPlayerBase::OnChildrenPlayerOverCallBack(ContainerPlayerBase& child) {
    // With A and B running, the end of A leaves B and nothing follows; the end of B empties the
    // list and moves the group on. A child that is not listed changes nothing.
    const size_t gone = std::erase_if(playerChildrenList, [&](const Player& known) { return known.get() == &child; });
    if (gone && playerChildrenList.empty()) CurPlayerAllChildrenOver();
}

Player ContainerPlayerBase::startChild(const Container& child) {
    // The child is listed only after this call returns. One that ends during it is therefore
    // ignored by OnChildrenPlayerOverCallBack, and the caller has to act on the null result.
    Player player = containerPlayerCallBackArgs.recursionCreatePlayerCallBack(
        mSubEventDataInArg, belongSoundEventName, child, [self = weak_from_this()](ContainerPlayerBase& ended) {
            if (const Player group = self.lock()) group->OnChildrenPlayerOverCallBack(ended);
        });
    if (player) AddChildren(player);
    return player;
}

void ContainerPlayerBase::PauseContainer(const SubEventDataArg& argument) {
    isPause_ = true;
    if (mAudioObject) mAudioObject->Pause(argument);
    for (const Player& child : playerChildrenList) child->PauseContainer(argument);
}
void ContainerPlayerBase::ResumeContainer(const SubEventDataArg& argument) {
    isPause_ = false;
    // Each player resumes at the volume the cache gives for its own element, not at one handed
    // down.
    if (mAudioObject) mAudioObject->Resume(argument, mGameSaveCache->GetVolume(mElement.get()));
    for (const Player& child : playerChildrenList) child->ResumeContainer(argument);
}
void ContainerPlayerBase::MuteContainer(const SubEventDataArg& argument) {
    if (mAudioObject) mAudioObject->Mute(argument);
    for (const Player& child : playerChildrenList) child->MuteContainer(argument);
}
void ContainerPlayerBase::UnMuteContainer(const SubEventDataArg& argument) {
    // A source that was not muted is left alone, so its volume is not reset by the way.
    if (mAudioObject && mAudioObject->IsMute())
        mAudioObject->UnMute(argument, mGameSaveCache->GetVolume(mElement.get()));
    for (const Player& child : playerChildrenList) child->UnMuteContainer(argument);
}
void ContainerPlayerBase::MuteSoundByType(const SubEventDataArg& argument, ContainerType type) {
    // A match reaches everything below it, whatever its type; the search goes on downwards in
    // either case.
    if (mElement->containerType == type) MuteContainer(argument);
    for (const Player& child : playerChildrenList) child->MuteSoundByType(argument, type);
}
void ContainerPlayerBase::UnMuteSoundByType(const SubEventDataArg& argument, ContainerType type) {
    if (mElement->containerType == type) UnMuteContainer(argument);
    for (const Player& child : playerChildrenList) child->UnMuteSoundByType(argument, type);
}
void ContainerPlayerBase::SetVolumeContainer(const SubEventDataArg& argument) {
    if (mAudioObject && mAudioObject->IsMute()) return;
    if (mAudioObject) mAudioObject->SetVolume(argument);
    for (const Player& child : playerChildrenList) child->SetVolumeContainer(argument);
}
void ContainerPlayerBase::ResetVolumeContainer(const SubEventDataArg& argument) {
    if (mAudioObject && mAudioObject->IsMute()) return;
    SubEventDataArg composed = argument;
    composed.setData = mGameSaveCache->GetVolume(mElement.get());
    if (mAudioObject) mAudioObject->ResetVolume(composed);
    for (const Player& child : playerChildrenList) child->SetVolumeContainer(composed);
}
void ContainerPlayerBase::SetPitchContainer(const SubEventDataArg& argument) {
    if (mAudioObject) mAudioObject->SetPitch(argument);
    for (const Player& child : playerChildrenList) child->SetPitchContainer(argument);
}
void ContainerPlayerBase::ResetPitchContainer(const SubEventDataArg& argument) {
    SubEventDataArg own = argument;
    // Children get the untouched argument, because each puts in the pitch of its own element.
    own.setData = mElement->GetPitch();
    if (mAudioObject) mAudioObject->ResetPitch(own);
    for (const Player& child : playerChildrenList) child->ResetPitchContainer(argument);
}
void ContainerPlayerBase::StopContainerLoop() {
    mIsStop = true;
    if (mAudioObject) mAudioObject->BreakLoop();
}

float SoundContainerPlayer::ContainerPlayerTimeLength() const {
    return mAudioObject ? mAudioObject->GetAudioPlayLengthRemain() : 0;
}

void SoundContainerPlayer::PlayContainer() {
    const auto container = engine::as<TSSoundConfig>(mElement->referenceContainer);
    const auto driver = TSSoundScript::Instance();
    // With nothing to play or no driver the player ends at once, so a waiting group is not held
    // up.
    if (!container || !driver) return CurPlayOver();
    const Place foreign = parentOfSound();
    // Without a place for the event the sound hangs under the driver, and then it does not end
    // with a foreign parent.
    mAudioObject = driver->SpawnAudioObject(foreign ? foreign : Place(driver->object()), bool(foreign));
    mAudioObject->SetAudioObjectInfo(
        mElement, container,
        [self = weak_from_this()] {
            if (const Player player = self.lock()) static_cast<SoundContainerPlayer&>(*player).OnAudioPlayOver();
        },
        *mGameSaveCache);
    // Has to precede Play, which hands this argument to the fade.
    mAudioObject->SetSubEventFadeInfo(mSubEventDataInArg);
    mAudioObject->Play();
}
// Does not end the player itself: the audio object reports back once it is released, after the
// fade.
void SoundContainerPlayer::StopContainer(const SubEventDataArg& argument) {
    mIsStop = true;
    if (mAudioObject) mAudioObject->FadeStop(argument.timeLength);
}
void SoundContainerPlayer::OnUpdate(float step) {
    if (mAudioObject) mAudioObject->OnUpdate(step);
}

void OtherContainerPlayer::PlayContainer() {
    // Only the first call waits. With a delay of 2 the first child starts after 2 seconds, and the
    // later children, started through CurPlayerAllChildrenOver, follow directly.
    const float delay = mIsOtherContainerPlayDelay || !mElement->referenceContainer
                            ? 0
                            : mElement->referenceContainer->ContainerDelay();
    mIsOtherContainerPlayDelay = true;
    const auto driver = TSSoundScript::Instance();
    if (delay <= 0 || !driver) return PlayChildContainer();
    mDelayTask = driver->AddDelayTime(mElement->id(), delay, [self = weak_from_this()] {
        if (const Player player = self.lock()) static_cast<OtherContainerPlayer&>(*player).PlayChildContainer();
    });
}

void OtherContainerPlayer::PlayChildContainer() {
    // The wait is over, so a later stop must not try to remove its task.
    mDelayTask = nullptr;
    const Container child = GetAChild(*mElement);
    // Each id is noted once, since a group may choose the same child again before the round is
    // complete.
    if (child && std::ranges::find(mPlayedChildIDList, child->id()) == mPlayedChildIDList.end())
        mPlayedChildIDList.push_back(child->id());
    // A child that cannot be chosen or started ends the whole group, rather than leaving it
    // waiting for an end that never comes.
    if (!child || !startChild(child)) CurPlayOver();
}

void OtherContainerPlayer::StopContainer(const SubEventDataArg& argument) {
    mIsStop = true;
    if (const auto driver = TSSoundScript::Instance(); driver && mDelayTask) driver->RemoveDelayTime(mDelayTask);
    mDelayTask = nullptr;
    // A child that ends while being stopped removes itself from playerChildrenList, so the loop
    // walks a copy.
    const std::vector<Player> running = playerChildrenList;
    for (const Player& child : running | std::views::reverse) child->StopContainer(argument);
    // Otherwise the last child to end closes the group: mIsStop makes goesOn refuse another one.
    if (playerChildrenList.empty()) CurPlayOver();  // stopped before its first child
}

void OtherContainerPlayer::CurPlayerAllChildrenOver() {
    if (mElement->referenceContainer && IsContinuePlay(*mElement->referenceContainer))
        PlayContainer();
    else
        CurPlayOver();
}

bool OtherContainerPlayer::goesOn(PlayModeType mode, const LoopModeBox& loop) {
    if (mIsStop || mode == PlayModeType::Step) return false;
    // With children 1, 2 and 3, having played 1 and 2 goes on; once 3 is over the round is
    // complete and the loop settings decide.
    const bool allPlayed = std::ranges::all_of(mElement->children(), [&](auto& child) {
        return std::ranges::find(mPlayedChildIDList, child->id()) != mPlayedChildIDList.end();
    });
    if (!allPlayed) return true;
    // Emptied before the loop is asked, so a new round counts every child afresh.
    mPlayedChildIDList.clear();
    return loop.GetIsLoop(mLoopsCount);
}

namespace {
/// The group's own choice among its children; the asset remembers it.
template <class Group>
Container pick(const ContainerTreeElement& element, std::string_view notOfThisKind) {
    // A null result from here on makes PlayChildContainer end the group.
    if (!element.hasChildren()) return nullptr;
    if (!element.referenceContainer) {
        SoundLog::LogError("element引用的Asset为null");
        return nullptr;
    }
    auto* group = dynamic_cast<Group*>(element.referenceContainer.get());
    if (!group) {
        if (!notOfThisKind.empty()) SoundLog::LogError(notOfThisKind);
        return nullptr;
    }
    // The result is used as an index unchecked, so NextChild must stay below the count it is
    // given: 0, 1 or 2 for three children.
    const int chosen = group->NextChild(int(element.children().size()));
    return std::dynamic_pointer_cast<ContainerTreeElement>(element.children()[chosen]);
}
}

bool RandomContainerPlayer::IsContinuePlay(ContainerBase& container) {
    const auto* group = dynamic_cast<RandomContainer*>(&container);
    // A container of another kind counts as finished.
    return group && goesOn(group->mPlayModeType, group->mLoopModeBox);
}
Container RandomContainerPlayer::GetAChild(const ContainerTreeElement& element) {
    return pick<RandomContainer>(element, "");
}
bool SequenceContainerPlayer::IsContinuePlay(ContainerBase& container) {
    const auto* group = dynamic_cast<SequenceContainer*>(&container);
    return group && goesOn(group->mPlayModeType, group->mLoopModeBox);
}
Container SequenceContainerPlayer::GetAChild(const ContainerTreeElement& element) {
    return pick<SequenceContainer>(element, "referenceContainer转换为SequenceElement失败");
}

void BlendContainerPlayer::PlayContainer() {
    for (const auto& child : mElement->children())
        if (const auto container = std::dynamic_pointer_cast<ContainerTreeElement>(child)) startChild(container);
    // A child that ended at once was never listed; the group ends here only if none is left
    // running, otherwise with its last child.
    if (playerChildrenList.empty()) CurPlayOver();
}

}
