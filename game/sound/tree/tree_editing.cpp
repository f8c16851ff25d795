// How authored trees come to be: new ids, names and places. The game only reads; the content tool builds with these.
#include <climits>

#include "game/sound/code_events.h"
#include "game/sound/sound_log.h"
#include "game/sound/tree/clip_references.h"
#include "game/sound/tree/tree_assets.h"

namespace TSLibraryVestaSound {

namespace {
constexpr const char* kRootStays = "不能删除容器的根节点";

// The number is 64 bits wide so that one more than the largest int still fits. The same numbered
// name serves the path and the tree element.
SoundFileUtil::PathAndName RecursionName(int64_t number, const std::string& folder, std::string_view base,
                                         std::string_view ending) {
    const std::string name = engine::concat(base, number);
    return {engine::concat(folder, name, ending), name};
}
// Digits that do not parse, including an empty string, start the numbering at 0; otherwise the
// number goes up by one.
SoundFileUtil::PathAndName numbered(std::string_view base, std::string_view digits, const std::string& folder,
                                    std::string_view ending) {
    const std::optional<int> number = engine::tryParseInt(digits);
    return RecursionName(number ? int64_t(*number) + 1 : 0, folder, base, ending);
}

SoundFileUtil::PathAndName assetPath(const std::string& folder, std::string_view name) {
    // "Step12" splits into "Step" and "12" and gives "Step13.asset", while "Step" gives
    // "Step0.asset". For a name of digits alone the search returns npos, and adding one wraps it
    // to 0, so the whole name is the number.
    size_t end = name.find_last_not_of("0123456789") + 1;
    if (!engine::tryParseInt(name.substr(end)).has_value()) end = name.size();  // no digits, or too many for a number
    return numbered(name.substr(0, end), name.substr(end), folder, ".asset");
}

template <class T>
bool hasName(const ElementList<T>& list, std::string_view name) {
    return std::ranges::any_of(list,
                               [&](auto& element) { return StringExtension::LowerIsEqual(element->name(), name); });
}

/// All below an element, each one level deeper than its parent.
template <class T>
void cloneBelow(const TreeElement& element, int depth, ElementList<T>& list) {
    // Each copy is followed directly by its own descendants, the order in which a flat list with
    // depths describes a tree. The depth passed in is that of the direct children. Every element
    // below must be a T, because the cast result is used without a check.
    for (const auto& child : element.children()) {
        auto copy = std::dynamic_pointer_cast<T>(TreeElementExtension::GetCloneTreeElement(child));
        copy->depth(depth);
        list.push_back(std::move(copy));
        cloneBelow(*child, depth + 1, list);
    }
}

Ref<ContainerBase> newContainer(ContainerType type, const std::string& path) {
    // The pointer argument only tells the generic lambda which type to create; it is null and
    // never dereferenced.
    auto make = [&]<class T>(T*) -> Ref<ContainerBase> { return ScriptableObjectExtension::CreateInstance<T>(path); };
    Ref<ContainerBase> made;
    switch (type) {
        case ContainerType::ActorMixer: made = make(static_cast<MixerContainer*>(nullptr)); break;
        case ContainerType::SwitchContainer: made = make(static_cast<SwitchContainer*>(nullptr)); break;
        case ContainerType::RandomContainer: made = make(static_cast<RandomContainer*>(nullptr)); break;
        case ContainerType::SequenceContainer: made = make(static_cast<SequenceContainer*>(nullptr)); break;
        case ContainerType::BlendContainer: made = make(static_cast<BlendContainer*>(nullptr)); break;
        case ContainerType::SoundSFX: made = make(static_cast<SoundSfxContainer*>(nullptr)); break;
        case ContainerType::SoundVoice: made = make(static_cast<SoundVoiceContainer*>(nullptr)); break;
        case ContainerType::SoundEmpty: made = make(static_cast<SoundEmptyContainer*>(nullptr)); break;
        case ContainerType::BGM: made = make(static_cast<BGMContainer*>(nullptr)); break;
        // These two kinds have no asset of their own, so they leave before Init would be called on
        // a null reference.
        case ContainerType::Root:
        case ContainerType::AudioClipContainer: return nullptr;
    }
    made->Init(type);
    return made;
}
}

const std::vector<DefaultEventData>& SoundFileUtil::defaultEventAssetArray() {
    static const std::vector<DefaultEventData> events{{"MuteBGM.asset", ExecuteSoundType::MuteBGM},
                                                      {"UnMuteBGM.asset", ExecuteSoundType::UnMuteBGM},
                                                      {"MuteOther.asset", ExecuteSoundType::MuteOther},
                                                      {"UnMuteOther.asset", ExecuteSoundType::UnMuteOther}};
    return events;
}

std::string_view SoundFileUtil::GetContainerName(ContainerType type) {
    // The enum value is the index, so the names must stay in the order of ContainerType; inserting
    // a kind in the middle means inserting its name at the same place. Values past the end give an
    // empty name.
    constexpr std::string_view containerNameArray[] = {
        "Root",           "MixerContainer",    "SwitchContainer",     "RandomContainer",     "SequenceContainer",
        "BlendContainer", "SoundSfxContainer", "SoundVoiceContainer", "SoundEmptyContainer", "BGMContainer"};
    return size_t(type) < std::size(containerNameArray) ? containerNameArray[size_t(type)] : "";
}
SoundFileUtil::PathAndName SoundFileUtil::GetContainerPath(ContainerType type, std::string_view name) {
    return assetPath(GetContainerFolder(), name.empty() ? GetContainerName(type) : name);
}
SoundFileUtil::PathAndName SoundFileUtil::GetSoundEventPath(std::string_view name) {
    // An empty name falls back to "SoundEvent", which has no digits and therefore becomes
    // "SoundEvent0".
    return assetPath(GetEventFolder(), name.empty() ? "SoundEvent" : name);
}
SoundFileUtil::PathAndName SoundFileUtil::GetMixerPath(std::string_view name) {
    // The fallback must come before the next step, because back() needs a name that is not empty.
    if (name.empty()) name = "AudioMixer";
    // The comparison yields 0 or 1, so at most the last character is split off. "AudioMixer9"
    // becomes "AudioMixer10", and "AudioMixer10" becomes "AudioMixer11" by way of "AudioMixer1"
    // and "0".
    const size_t end = name.size() - (name.back() >= '0' && name.back() <= '9');  // only one digit counts here
    return numbered(name.substr(0, end), name.substr(end), SoundMixerPath(), ".mixer");
}

// Settles the mixer group of an element that is being placed under a parent. A parent without a
// container counts as the root: there, a group already chosen is kept and an empty one becomes the
// default master group. Under any other parent the parent's group is taken over, unless the
// element has a group and overrideParent is set.
void SoundFileUtil::UpdateAudioMixerByParent(ContainerTreeElement& element, const ContainerTreeElement* parent) {
    if (!element.referenceContainer || !parent) return;
    AudioMixerGroupBox& box = element.referenceContainer->mSoundSourceConfig->mAudioMixerGroupBox;
    const bool underRoot = !parent->referenceContainer;
    if (underRoot && box.mAudioGroup.empty())
        box.mAudioGroup = LoadDefaultMasterGroup();
    else if (!underRoot && (box.mAudioGroup.empty() || !box.overrideParent))
        box.mAudioGroup = parent->referenceContainer->GetMixerGroup();
    box.isNoParentMixer = underRoot;
}

// Ids

int TSSoundResources::GetSoundID() {
    // Counts on until an id is free among both containers and mixer groups, since the two share
    // one full tree. With soundAddID at 6 and ids 7 and 8 in use, the result is 9.
    do { ++soundAddID; } while (!CheckSoundIDValid(soundAddID));
    return soundAddID;
}
int TSSoundResources::GetEventIndex() {
    // Events count separately from containers and mixer groups, so an event may have the same id
    // as a container.
    do { ++eventAddID; } while (!CheckEventIDValid(eventAddID));
    return eventAddID;
}
bool TSSoundResources::CheckSoundIDValid(int id) {
    // This check also moves the counter. At INT_MAX it goes back to resetSoundID and reports the
    // id as taken, so the loop in GetSoundID continues with the number after resetSoundID and the
    // increment never overflows.
    if (id == INT_MAX) {
        soundAddID = resetSoundID;
        return false;
    }
    return !(mTreeAsset && mTreeAsset->GetElementByID(id)) && !(mMixerListAsset && mMixerListAsset->GetElementByID(id));
}
bool TSSoundResources::CheckEventIDValid(int id) {
    if (id == INT_MAX) {
        // Counting restarts at 1 with the default reset value of 0, which leaves 0 to the hidden
        // event root.
        eventAddID = resetEventID;
        return false;
    }
    return !(mEventListAsset && mEventListAsset->GetElementByID(id));
}

// Containers

void TreeAsset::Init() {
    const auto resources = TSSoundResources::instance();
    // Replaces the whole list by a lone root. Its depth is 0, one below the hidden root that the
    // full tree puts above it. When the resources cannot be loaded, the root gets id 1.
    treeElements = {std::make_shared<ContainerTreeElement>(
        nullptr, "Audio_Mixer", 0, resources ? resources->SoundNodeID() : 1, ContainerType::Root)};
}

void TreeAsset::OnDataChangeNeedBroadcast() {
    CodeEventManager::Instance().ExecuteCodeEvent(CodeEventType::OnDataChange_Container);
}
void TreeAsset::RefreshModel() {
    // Edits change the links between elements first, and the flat list lags behind until this
    // call. It must be rebuilt before the broadcast, or listeners that search the list would see
    // the old tree.
    TreeToList();
    OnDataChangeNeedBroadcast();
}

std::shared_ptr<ContainerTreeElement> TreeAsset::AddContainerInRoot(ContainerType type, std::string_view name) {
    return AddContainer(RootItem(), type, name);
}
// Needs a parent that is not null and resources that can be loaded, as both are dereferenced. The
// new element is linked under the parent and gets into the flat list only through RefreshModel.
std::shared_ptr<ContainerTreeElement> TreeAsset::AddContainer(const std::shared_ptr<ContainerTreeElement>& parent,
                                                              ContainerType type, std::string_view name) {
    parent->searchData.isShowAllChildren = true;
    const int id = TSSoundResources::instance()->GetSoundID();
    const auto [path, elementName] = SoundFileUtil::GetContainerPath(type, name);
    const auto element = std::make_shared<ContainerTreeElement>(newContainer(type, path), elementName,
                                                                GetContainerDepth(parent.get()), id, type);
    // Done before the broadcast, so that listeners find the mixer group already settled.
    SoundFileUtil::UpdateAudioMixerByParent(*element, parent.get());
    parent->add(element);
    RefreshModel();
    return element;
}

void TreeAsset::DeleteContainer(const std::shared_ptr<ContainerTreeElement>& element) {
    // Checked before anything changes, so a refused deletion leaves the tree and the list as they
    // were.
    if (element == RootItem()) throw std::logic_error(kRootStays);
    // Only the link to the parent is cut. What lies below the element disappears from the flat
    // list as well, because RefreshModel rebuilds that list from the root.
    if (element->parent()) element->parent()->remove(*element);
    RefreshModel();
}
void TreeAsset::DeleteContainers(const ElementList<ContainerTreeElement>& elements) {
    // Unlike DeleteContainer, a root in the selection is skipped with a warning and the rest is
    // still removed. The list is rebuilt and broadcast once, after the loop, however many elements
    // go.
    for (const auto& element : elements) {
        if (element->depth() <= 0)
            SoundLog::LogWarning("不能删除root,已跳过此操作");
        else if (element->parent())
            element->parent()->remove(*element);
    }
    RefreshModel();
}
void TreeAsset::DeleteAllContainerAssets() {
    Init();
    RefreshModel();
}

bool TreeAsset::IsRepeatName(std::string_view name) const { return hasName(treeElements, name); }
int TreeAsset::GetCurMaxID() const {
    // An empty list gives INT_MIN.
    int largest = INT_MIN;
    for (const auto& element : treeElements) largest = std::max(largest, element->id());
    return largest;
}

ElementList<ContainerTreeElement>& TreeAsset::AddSubTreeByElement(ElementList<ContainerTreeElement>& list,
                                                                  const ContainerTreeElement& element, int& counter) {
    // The counter is raised before use and belongs to the caller, who can go on numbering from it.
    // Starting at 10, the element gets 11 and its first two children get 12 and 13.
    auto add = [&](const TreeElement& from, int depth) {
        auto copy = std::dynamic_pointer_cast<ContainerTreeElement>(from.Clone());
        copy->depth(depth);
        copy->id(++counter);
        list.push_back(std::move(copy));
    };
    add(element, 0);
    for (const auto& child : element.children()) {
        // Each direct child is followed at once by its descendants, keeping parents ahead of their
        // children. cloneBelow sets depths but assigns no new ids.
        add(*child, 1);
        cloneBelow(*child, 2, list);
    }
    return list;
}

ElementList<ContainerTreeElement> TreeAsset::GetSubTreeByElement(const ContainerTreeElement& element) const {
    ElementList<ContainerTreeElement> list{std::make_shared<ContainerTreeElement>("root", -1, 0)};
    // Clip leaves exist only in this list, so their ids start above the largest id in the asset:
    // with 40 as the largest, the first leaf gets 41.
    int nextId = GetCurMaxID() + 1;
    // Held in a std::function so that the lambda can call itself by name. The depth is that of the
    // node being walked, whose children and clip leaves go one level deeper.
    const std::function<void(const ContainerTreeElement&, int)> walk = [&](const ContainerTreeElement& node,
                                                                           int depth) {
        for (const auto& child : node.children()) {
            const auto container = std::dynamic_pointer_cast<ContainerTreeElement>(child);
            // Copies are listed, so setting their depth does not alter the authored elements.
            list.push_back(TreeElementExtension::GetCloneTreeElement(container));
            list.back()->depth(depth + 1);
            walk(*container, depth + 1);
        }
        if (node.hasChildren() || !ContainerTreeElement::IsNormalContainer(node.containerType)) return;
        // The cast gives null both for a missing container and for one that does not offer a clip
        // list; either way no leaves are added.
        const auto* clips = dynamic_cast<const ICanGetAllReferenceAudioClip*>(node.referenceContainer.get());
        const size_t count = clips ? clips->GetAllReferenceAudioClipNameList().size() : 0;
        for (size_t k = 0; k < count; ++k)
            list.push_back(std::make_shared<ContainerTreeElement>(node.referenceContainer, engine::toText(uint64_t(k)),
                                                                  depth + 1, nextId++,
                                                                  ContainerType::AudioClipContainer));
    };
    // Starting at -1 puts the direct children at depth 0 under the hidden root. The element itself
    // is not listed.
    walk(element, -1);
    return list;
}

// Mixers

void MixerListAsset::OnDataChangeNeedBroadcast() {
    CodeEventManager::Instance().ExecuteCodeEvent(CodeEventType::OnDataChange_MixerListAsset);
}

std::shared_ptr<MixerTreeElement> MixerListAsset::AddMixerElement(const std::shared_ptr<MixerTreeElement>& parent,
                                                                  AudioMixerType type, std::string_view name) {
    const auto element =
        std::make_shared<MixerTreeElement>(SoundFileUtil::GetMixerPath(name).second, GetContainerDepth(parent.get()),
                                           TSSoundResources::instance()->SoundNodeID(), type);
    // Without a parent the new element becomes the root and replaces the entire list. This path
    // returns before any broadcast.
    if (!parent) {
        mixerList = {element};
        return element;
    }
    parent->searchData.isShowAllChildren = true;
    parent->add(element);
    // The flat list is brought in line with the new link before listeners are told.
    TreeToList();
    OnDataChangeNeedBroadcast();
    return element;
}
void MixerListAsset::DeleteMixerElement(const std::shared_ptr<MixerTreeElement>& element) {
    if (element == RootItem()) throw std::logic_error(kRootStays);
    // Groups below the removed one leave the list with it, since TreeToList starts from the root.
    if (element->parent()) element->parent()->remove(*element);
    TreeToList();
    OnDataChangeNeedBroadcast();
}
bool MixerListAsset::IsRepeatName(std::string_view name) const { return hasName(mixerList, name); }
ElementList<MixerTreeElement> MixerListAsset::GetSubTreeByElement(const MixerTreeElement& element) const {
    ElementList<MixerTreeElement> list{std::make_shared<MixerTreeElement>("Root", -1, 0, AudioMixerType::Root)};
    // The direct children start at depth 0 because the hidden root in front of them has depth -1.
    cloneBelow(element, 0, list);
    return list;
}

// Events

void EventListAsset::Init() {
    // The root's depth of -1 makes GetEventsDepth return 0 for the topmost folders and events.
    soundEventList = {
        std::make_shared<EventElement>(/*event=*/nullptr, SoundEventType::EventFolder, "Root", /*depth=*/-1, /*id=*/0)};
}

void EventListAsset::OnDataChangeNeedBroadcast() {
    CodeEventManager::Instance().ExecuteCodeEvent(CodeEventType::OnDataChange_EventListAsset);
}

std::shared_ptr<EventElement> EventListAsset::AddFolderEventInRoot(std::string_view name) {
    return AddFolderEvent(RootItem(), name);
}
std::shared_ptr<EventElement> EventListAsset::AddFolderEvent(const std::shared_ptr<EventElement>& parent,
                                                             std::string_view name) {
    parent->searchData.isShowAllChildren = true;
    // A folder has no asset, so its name is used as given, without a number; only an empty name is
    // replaced.
    const auto element = std::make_shared<EventElement>(
        nullptr, SoundEventType::EventFolder, std::string(name.empty() ? "EventFolder" : name),
        GetEventsDepth(parent.get()), TSSoundResources::instance()->GetEventIndex());
    parent->add(element);
    TreeToList();
    OnDataChangeNeedBroadcast();
    return element;
}
std::shared_ptr<EventElement> EventListAsset::AddSoundEvent(const std::shared_ptr<EventElement>& parent,
                                                            std::string_view name) {
    parent->searchData.isShowAllChildren = true;
    const int id = TSSoundResources::instance()->GetEventIndex();
    // The path and the element name come from one call, so the asset and its tree element carry
    // the same number.
    const auto [path, elementName] = SoundFileUtil::GetSoundEventPath(name);
    const auto element =
        std::make_shared<EventElement>(ScriptableObjectExtension::CreateInstance<SoundEvent>(path),
                                       SoundEventType::SoundEvent, elementName, GetEventsDepth(parent.get()), id);
    parent->add(element);
    TreeToList();
    OnDataChangeNeedBroadcast();
    return element;
}
void EventListAsset::AddEventToNoEnterTree(const Ref<SoundEvent>& event) {
    // Adding the same event again does nothing. No change is broadcast here.
    if (std::ranges::find(noEnterTreeList, event) == noEnterTreeList.end()) noEnterTreeList.push_back(event);
}
void EventListAsset::DeleteAllEventAssets() {
    // Init already leaves the list with only its root, so TreeToList is not needed. The default
    // events in noEnterTreeList stay.
    Init();
    OnDataChangeNeedBroadcast();
}
bool EventListAsset::IsRepeatName(std::string_view name) const { return hasName(soundEventList, name); }

}
