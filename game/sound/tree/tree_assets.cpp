/*
 * Finds containers, mixer groups and events in flat lists, and links those lists into trees when
 * they are first needed after loading. Lookups by id, name or asset scan the lists and work
 * without parent and child links. Positions carry meaning: the first element of a list is its
 * root, and the second mixer element is expected to be the master group. Loading sets a flag, and
 * the accessors for the container and event assets do the linking before they return.
 */
#include "game/sound/tree/tree_assets.h"

#include "game/foundation/setting_asset.h"
#include "game/sound/sound_log.h"
#include "game/sound/sound_manager.h"

namespace TSLibraryVestaSound {

namespace {
// Linear search that returns the earliest match, or null when there is none, so of two elements
// with equal values the later one is not found. The property functions dereference each element,
// so a list must hold no null entries.
template <class T, class V, class P>
std::shared_ptr<T> first(const ElementList<T>& list, const V& value, P property) {
    const auto found = std::ranges::find(list, value, property);
    return found == list.end() ? nullptr : *found;
}
template <class T>
std::shared_ptr<T> byId(const ElementList<T>& list, int id) {
    return first(list, id, [](auto& element) { return element->id(); });
}
}

ContainerTreeElement::ContainerTreeElement(const Ref<ContainerBase>& container, std::string name, int depth, int id,
                                           ContainerType type)
    : AudioTreeElement(std::move(name), depth, id), referenceContainer(container), containerType(type) {
    // The default constructor does not set this, which is why Clone, starting from a default-made
    // element, has to copy it explicitly.
    audioTreeType = AudioTreeType::Containers;
}
// The result has the dynamic type ContainerTreeElement, which the tree-copying code relies on when
// it casts clones back. The clone refers to the same container as the original; the container's
// own settings are not duplicated.
std::shared_ptr<TreeElement> ContainerTreeElement::Clone() const {
    auto clone = std::make_shared<ContainerTreeElement>();
    copyTo(*clone);
    clone->audioTreeType = audioTreeType;
    clone->referenceContainer = referenceContainer;
    clone->containerType = containerType;
    return clone;
}
std::shared_ptr<AdditionBasicData> ContainerTreeElement::GetVolumeAdd() const {
    return referenceContainer ? referenceContainer->GetVolumeAdd() : nullptr;
}
std::shared_ptr<AdditionBasicData> ContainerTreeElement::GetPitchAdd() const {
    return referenceContainer ? referenceContainer->GetPitchAdd() : nullptr;
}

MixerTreeElement::MixerTreeElement(std::string name, int depth, int id, AudioMixerType type)
    : AudioTreeElement(std::move(name), depth, id), audioMixerType(type) {
    audioTreeType = AudioTreeType::Mixers;
}
std::shared_ptr<TreeElement> MixerTreeElement::Clone() const {
    auto clone = std::make_shared<MixerTreeElement>();
    copyTo(*clone);
    clone->audioTreeType = audioTreeType;
    clone->audioMixerType = audioMixerType;
    clone->audioMixer = audioMixer;
    return clone;
}

EventElement::EventElement(const Ref<SoundEvent>& event, SoundEventType type, std::string name, int depth, int id)
    : TreeElement(std::move(name), depth, id), referenceEvent(event), soundEventType(type) {}
std::shared_ptr<TreeElement> EventElement::Clone() const {
    auto clone = std::make_shared<EventElement>();
    copyTo(*clone);
    clone->referenceEvent = referenceEvent;
    clone->soundEventType = soundEventType;
    return clone;
}

std::shared_ptr<ContainerTreeElement> TreeAsset::RootItem() const {
    return treeElements.empty() ? nullptr : treeElements[0];
}
std::shared_ptr<ContainerTreeElement> TreeAsset::GetElementByID(int id) const { return byId(treeElements, id); }
std::shared_ptr<ContainerTreeElement> TreeAsset::GetContainerTreeElementByName(std::string_view name) const {
    return first(treeElements, name, [](auto& element) -> std::string_view { return element->name(); });
}
std::shared_ptr<ContainerTreeElement> TreeAsset::GetContainerTreeElementByContainer(
    const Ref<ContainerBase>& container) const {
    return first(treeElements, container, [](auto& element) { return element->referenceContainer; });
}

std::shared_ptr<MixerTreeElement> MixerListAsset::RootItem() const {
    return mixerList.empty() ? nullptr : mixerList[0];
}
std::shared_ptr<MixerTreeElement> MixerListAsset::GetElementByID(int id) const { return byId(mixerList, id); }
// The master group is recognised by its place as well as its name: index 1, depth 1 and exactly
// "Master". Inserting another group ahead of it, or renaming it, makes this log an error and
// return -1.
int MixerListAsset::GetMasterID() const {
    if (mixerList.size() < 2) {
        SoundLog::LogError("获取Master的id失败!");
        return -1;
    }
    const MixerTreeElement& master = *mixerList[1];
    if (master.depth() == 1 && master.name() == "Master") return master.id();
    SoundLog::LogError(
        engine::format("Master的名字或者depth不正确 name:{0}  depth:{1}", master.name(), master.depth()));
    return -1;
}

std::shared_ptr<EventElement> EventListAsset::RootItem() const {
    return soundEventList.empty() ? nullptr : soundEventList[0];
}
std::shared_ptr<EventElement> EventListAsset::GetElementByID(int id) const { return byId(soundEventList, id); }
std::shared_ptr<EventElement> EventListAsset::GetElementBySoundEvent(const Ref<SoundEvent>& event) const {
    return first(soundEventList, event, [](auto& element) { return element->referenceEvent; });
}
// Compares the name of the event asset itself. Null entries are passed over.
Ref<SoundEvent> EventListAsset::GetDefaultSoundEventByName(std::string_view name) const {
    for (const auto& event : noEnterTreeList)
        if (event && event->name() == name) return event;
    return nullptr;
}
Ref<SoundEvent> EventListAsset::GetSoundEventByName(std::string_view name) const {
    // Folders hold no event, so they are skipped even when a folder's own name matches.
    for (const auto& element : soundEventList)
        if (element->referenceEvent && element->referenceEvent->name() == name) return element->referenceEvent;
    return nullptr;
}

Ref<TSSoundResources> TSSoundResources::instance() {
    static engine::Static<Ref<TSSoundResources>> instance;
    // Only a successful load ends the retries; while the reference is null, each call tries to
    // load again.
    if (!*instance) *instance = SoundManager::LoadAsset<TSSoundResources>(GetResPath());
    return *instance;
}

std::string TSSoundResources::GetResPath() {
    const std::string path = SoundFileUtil::GetContainerFolder() + "TSSoundResources";
    const auto setting = zr::SettingReader::ScriptableObject();
    // A bundle is asked for the full path with its ending. Otherwise the path is cut to what
    // follows "Resources/" and has no ending: a folder "Assets/Resources/Audio/" would give
    // "Audio/TSSoundResources". Missing settings count as the second case.
    if (setting && setting->isLoadFromAssetBundle) return path + ".asset";
    constexpr std::string_view kFolder = "Resources/";
    const size_t at = path.find(kFolder);
    return at == std::string::npos ? path : path.substr(at + kFolder.size());
}

Ref<TreeAsset> TSSoundResources::treeAsset() {
    UpdateSerialize();
    return mTreeAsset;
}
Ref<EventListAsset> TSSoundResources::eventListAsset() {
    UpdateSerialize();
    return mEventListAsset;
}
Ref<SoundEvent> TSSoundResources::GetSoundEventByName(std::string_view name) const {
    if (!mEventListAsset) return nullptr;
    // Default events win over an event of the same name in the tree. The member is read directly,
    // so this lookup does not trigger linking.
    const auto standard = mEventListAsset->GetDefaultSoundEventByName(name);
    return standard ? standard : mEventListAsset->GetSoundEventByName(name);
}

ElementList<TreeElement> TSSoundResources::GetAudioFullTreeData() const {
    // The hidden root has depth -1 because the container root, and a mixer root added without a
    // parent, have depth 0 and so become its children. The lists are joined whole, mixers first,
    // which keeps each element behind its own parent.
    ElementList<TreeElement> all{std::make_shared<AudioTreeElement>("Root", -1, 0)};
    if (mMixerListAsset) all.insert(all.end(), mMixerListAsset->mixerList.begin(), mMixerListAsset->mixerList.end());
    if (mTreeAsset) all.insert(all.end(), mTreeAsset->treeElements.begin(), mTreeAsset->treeElements.end());
    return all;
}

void TSSoundResources::InitDefault(const Ref<TreeAsset>& tree, const Ref<EventListAsset>& events,
                                   const Ref<MixerListAsset>& mixers) {
    // Only the references change; isNeedSerialize stays as it was, so this call does not cause the
    // given assets to be linked.
    mTreeAsset = tree;
    mEventListAsset = events;
    mMixerListAsset = mixers;
}

void TSSoundResources::UpdateSerialize() {
    if (!isNeedSerialize) return;
    isNeedSerialize = false;  // a tree that is broken now would be broken again
    // The joined list shares its element objects with the mixer and container assets, so linking
    // it also links what those assets hold. Events are linked separately, since their list already
    // begins with a hidden root of its own.
    fullTree_ = GetAudioFullTreeData();
    TreeElementUtility::ListToTree(fullTree_);
    if (mEventListAsset) TreeElementUtility::ListToTree(mEventListAsset->soundEventList);
}

}
