/*
 * Works out how container nodes play: random additions to volume and pitch, distance limits,
 * whether to loop, and which child comes next. An `Init` that takes a type runs its base first,
 * then resets settings of its own. Source settings sit behind a pointer that may be null, and the
 * getters then fall back to neutral values. Random and sequence groups keep the index of their
 * last pick and take the number of children anew at each call.
 */
#include "game/sound/tree/containers.h"

#include <cmath>

namespace TSLibraryVestaSound {

// Chance here only colours sounds: it must never change how a game goes.
float AdditionBasicData::GetAddition() const {
    // A range whose ends are swapped counts as no addition.
    if (!isRandom || addMax < addMin) return 0;
    // A range this narrow is taken as a fixed value: 0.02 to 0.025 always adds 0.025.
    if (addMax - addMin <= 0.01f) return addMax;
    return engine::decoration().range(addMin, addMax);
}

void SoundSourceConfig::Init() {
    mAudioMixerGroupBox = {};
    // Both additions start switched off, since `isRandom` is false by default; the ranges only
    // matter once it is set.
    volumeAdd = std::make_shared<AdditionBasicData>(DEFAULT_MIN_VOLUME, DEFAULT_MAX_VOLUME, MINVOLUME, MAXVOLUME);
    pitchAdd = std::make_shared<AdditionBasicData>(DEFAULT_MIN_PITCH, DEFAULT_MAX_PITCH, MINPITCH, MAXPITCH);
}

void SoundSourceConfig3D::SetMinDistance(float distance) {
    distance = std::max(distance, MINDISTANCE);
    // The value asked for wins and the other limit gives way: with a range of 1 to 500, a minimum
    // of 600 moves the maximum to 601.
    if (distance > mMaxDistance - MINOFFSET) mMaxDistance = std::max(distance + MINOFFSET, MINDISTANCE + MINOFFSET);
    mMinDistance = distance;
}
void SoundSourceConfig3D::SetMaxDistance(float distance) {
    // The floor of 1.1 leaves room for the smallest minimum, 0.1, with the offset of 1 below it.
    distance = std::max(distance, MINDISTANCE + MINOFFSET);
    if (mMinDistance > distance - MINOFFSET) mMinDistance = std::max(distance - MINOFFSET, MINDISTANCE);
    mMaxDistance = distance;
}

bool LoopModeBox::GetIsLoop(int& counter) const {
    if (!mIsLoop) return false;
    // Counts the pass just finished. With a count of 3 the counter becomes 1, 2, 3 and the answers
    // are true, true, false; a count of 0 or 1 still means one pass.
    ++counter;
    return mLoopsType == LoopsType::Inifinite || (mLoopsType == LoopsType::NoOfLoops && counter < mLoopsCount);
}

void ContainerBase::Init(ContainerType type) {
    // A new object replaces the old settings, so the mixer group and any changed volume or pitch
    // are gone.
    mSoundSourceConfig = std::make_shared<SoundSourceConfig>();
    mContainerType = type;
}

void ContainerBase::SetMixerGroup(std::string group) {
    if (mSoundSourceConfig) mSoundSourceConfig->mAudioMixerGroupBox.mAudioGroup = std::move(group);
}
std::string ContainerBase::GetMixerGroup() const {
    return mSoundSourceConfig ? mSoundSourceConfig->mAudioMixerGroupBox.mAudioGroup : "";
}
bool ContainerBase::GetAudioMixerGroupOverrideParent() const {
    return mSoundSourceConfig && mSoundSourceConfig->mAudioMixerGroupBox.overrideParent;
}

float ContainerBase::GetVolumeNew() const {
    // The sum is not clamped here: a volume of 1 with an addition of 0.05 gives 1.05.
    return mSoundSourceConfig ? mSoundSourceConfig->mVolume + mSoundSourceConfig->GetVolumeAdd() : 1;
}
float ContainerBase::GetPitchNew() const {
    return mSoundSourceConfig ? mSoundSourceConfig->mPitch + mSoundSourceConfig->GetPitchAdd() : 1;
}
std::shared_ptr<AdditionBasicData> ContainerBase::GetVolumeAdd() const {
    return mSoundSourceConfig ? mSoundSourceConfig->volumeAdd : nullptr;
}
std::shared_ptr<AdditionBasicData> ContainerBase::GetPitchAdd() const {
    return mSoundSourceConfig ? mSoundSourceConfig->pitchAdd : nullptr;
}

void RandomContainer::Init(ContainerType type) {
    ContainerBase::Init(type);
    mRandomMode = RandomMode::DisableRepeats;
    mPlayModeType = PlayModeType::Step;
    mLoopModeBox = {};
}

int RandomContainer::NextChild(int count) {
    switch (mRandomMode) {
        case RandomMode::Order: return OrderIndex(count);
        case RandomMode::AllowRepeats: return RandomRepeat(count);
        case RandomMode::DisableRepeats: return RandomNotRepeat(count);
    }
    return 0;
}
int RandomContainer::OrderIndex(int count) {
    // The index starts at -1, so the first pick is child 0. Past the end, or when the list has
    // shrunk below the last pick, it begins again at 0.
    const int next = mCurPlayChildIndex + 1;
    return mCurPlayChildIndex = next >= 0 && next < count ? next : 0;
}
int RandomContainer::RandomRepeat(int count) { return mCurPlayChildIndex = engine::decoration().range(0, count); }
int RandomContainer::RandomNotRepeat(int count) {
    // An only child has to repeat, as there are no others to draw from.
    if (count == 1) return mCurPlayChildIndex = 0;
    const bool known = mCurPlayChildIndex >= 0 && mCurPlayChildIndex < count;
    const int next = engine::decoration().range(0, known ? count - 1 : count);  // among all the others
    // Steps over the last pick: with 4 children and 1 played last, a draw of 0, 1 or 2 becomes 0,
    // 2 or 3.
    return mCurPlayChildIndex = known && next >= mCurPlayChildIndex ? next + 1 : next;
}

void SequenceContainer::Init(ContainerType type) {
    ContainerBase::Init(type);
    mLoopModeBox = {};
}

int SequenceContainer::NextChild(int count) {
    switch (mSequenceMode) {
        case SequenceMode::Order: return OrderIndex(count);
        case SequenceMode::Reverse: return ReverseIndex(count);
    }
    return 0;
}
int SequenceContainer::OrderIndex(int count) {
    const int next = mCurPlayChildIndex + 1;
    return mCurPlayChildIndex = next >= 0 && next < count ? next : 0;
}
int SequenceContainer::ReverseIndex(int count) {
    const int next = mCurPlayChildIndex - 1;
    // From the initial -1 this starts at the last child: 3 children play as 2, 1, 0, 2. An index
    // still beyond a shortened list goes to 0.
    return mCurPlayChildIndex = next < 0 ? count - 1 : next < count ? next : 0;
}

void TSSoundConfig::Init(ContainerType type) {
    ContainerBase::Init(type);
    mSoundConfig = {};
    mSoundSourceConfig3D = {};
    // Looping is switched off here, so a derived type that needs it must set it again afterwards.
    mLoopModeBox = {};
}
float TSSoundConfig::GetMinDistance() const {
    // Without 3D sound the stored distances are kept but not reported.
    return GetIs3DSound() ? mSoundSourceConfig3D.mMinDistance : SoundSourceConfig3D::DEFAULTMIN;
}
float TSSoundConfig::GetMaxDistance() const {
    return GetIs3DSound() ? mSoundSourceConfig3D.mMaxDistance : SoundSourceConfig3D::DEFAULTMAX;
}
float TSSoundConfig::GetSpread() const {
    return GetIs3DSound() ? mSoundSourceConfig3D.mSpread : SoundSourceConfig3D::DEFAULTSPERAD;
}

}
