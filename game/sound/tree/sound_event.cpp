/*
 * Carries each action of a sound event from its authored settings to a callback that performs it,
 * at once or after a delay. An action holds its container by id, and the id is looked up again at
 * each use, so code here must be ready for a null container. The stored name and type are a
 * snapshot taken when the reference was last refreshed.
 */
#include "game/sound/tree/sound_event.h"

#include "game/sound/playback/delay_tasks.h"
#include "game/sound/sound_log.h"
#include "game/sound/tree/tree_assets.h"
#include "game/sound/ts_sound_script.h"

namespace TSLibraryVestaSound {

void ReferenceContainerBox::RefreshReferenceContainerBox(const Container& element) {
    // Clearing comes first so that a null element leaves id -1, an empty name and type Root.
    // RefreshInfo passes in its own lookup, so an id that no longer resolves is wiped here.
    ClearReferenceContainerBox();
    if (!element) return;
    referenceID = element->id();
    referenceName = element->name();
    containerType = element->containerType;
}

Container ReferenceContainerBox::GetContainerTreeElement() const {
    return referenceID == -1 ? nullptr : RunTimeReferenceContainerManager::Instance().GetElementByID(referenceID);
}

SubSoundEvent::SubSoundEvent(ExecuteSoundType action, const Container& element) : executeSoundType(action) {
    SetReferenceBox(element);
}

bool SubSoundEvent::IsProbability() const {
    // The comparison is strict: with mProbability at 30, a roll of 29 hits and a roll of 30 does
    // not.
    const bool hit = engine::decoration().range(0, 100) < mProbability;
    SoundLog::Log(hit ? "概率触发" : "概率不触发");
    return hit;
}

void SubSoundEvent::ExecuteSubEvent(const std::string& eventName, const Place& transform,
                                    const Execute& callback) const {
    const SubEventDataArg argument{CurveEase::Linear, mFade, mSetData};
    // A zero or negative delay runs the callback inside this call. The container is passed on even
    // when its lookup gave null.
    if (mSubEventDelay <= 0) return callback(argument, *this, eventName, containerTreeElement(), transform);
    const auto driver = TSSoundScript::Instance();
    if (!driver) return;
    // The lambda keeps its own copies because the caller's references may be gone when the delay
    // ends. The fade and target value are fixed now, but the container is looked up only when the
    // callback runs.
    driver->AddDelayTime(referenceContainerBox.referenceID, mSubEventDelay,
                         [self = *this, argument, eventName, transform, callback] {
                             callback(argument, self, eventName, self.containerTreeElement(), transform);
                         });
}

bool SubSoundEvent::IsIgnore(const ContainerTreeElement& element) const {
    // Matches by id, one level deep: a grandchild of an ignored container is not spared. Entries
    // whose container cannot be found are skipped.
    return std::ranges::any_of(mIgnoreList, [&](const IgnoreContainerElement& entry) {
        const Container spared = entry.containerTreeElement();
        if (!spared) return false;
        return spared->id() == element.id() ||
               std::ranges::any_of(spared->children(), [&](auto& child) { return child->id() == element.id(); });
    });
}

bool SubSoundEvent::OnContainerDelete(int id) {
    if (referenceContainerBox.referenceID != id) return false;
    referenceContainerBox.ClearReferenceContainerBox();
    return true;
}

std::string SoundEvent::GetSubEventListFormat() const {
    std::string all;
    for (const SubSoundEvent& action : elementList)
        if (action.enableSelf)
            all += engine::concat("\n", enumNames(&action.executeSoundType).nameOf(int(action.executeSoundType)), " : ",
                                  action.GetContainerName());
    return all.empty() ? "\nnull" : all;
}

void SoundEvent::OnContainerDelete(int id) {
    for (SubSoundEvent& action : elementList) action.OnContainerDelete(id);
}
void SoundEvent::RefreshInfo() {
    for (SubSoundEvent& action : elementList) action.RefreshInfo();
}

}
