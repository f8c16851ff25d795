#pragma once
#include "game/prelude.h"
#include "game/sound/tree/containers.h"
#include "game/sound/tree/sound_event.h"
#include "game/sound/tree/tree_element.h"

namespace TSLibraryVestaSound {

class ContainerTreeElement : public AudioTreeElement {
public:
    ContainerTreeElement() = default;
    ContainerTreeElement(const Ref<ContainerBase>& container, std::string name, int depth, int id, ContainerType type);
    ContainerTreeElement(std::string name, int depth, int id) : AudioTreeElement(std::move(name), depth, id) {}
    std::shared_ptr<TreeElement> Clone() const override;

    float GetVolume() const { return referenceContainer ? referenceContainer->GetVolumeNew() : 1; }
    float GetPitch() const { return referenceContainer ? referenceContainer->GetPitchNew() : 1; }
    std::shared_ptr<AdditionBasicData> GetVolumeAdd() const;  ///< none without a container
    std::shared_ptr<AdditionBasicData> GetPitchAdd() const;
    ContainerTreeElement* parentContainer() const { return dynamic_cast<ContainerTreeElement*>(parent()); }
    /// The kinds that hold clips.
    static bool IsNormalContainer(ContainerType type) {
        return type == ContainerType::SoundSFX || type == ContainerType::SoundVoice || type == ContainerType::BGM;
    }

    Ref<ContainerBase> referenceContainer;
    ContainerType containerType = ContainerType::Root;
    FIELDS_OF(AudioTreeElement, referenceContainer, containerType)
};

enum class AudioMixerType { Root, Mixer, GroupMaster, Group };
ENGINE_ENUM(AudioMixerType, Root, Mixer, GroupMaster, Group)

class MixerTreeElement : public AudioTreeElement {
public:
    MixerTreeElement() = default;
    MixerTreeElement(std::string name, int depth, int id, AudioMixerType type);
    std::shared_ptr<TreeElement> Clone() const override;

    AudioMixerType audioMixerType = AudioMixerType::Root;
    Ref<engine::AudioMixer> audioMixer;
    FIELDS_OF(AudioTreeElement, audioMixerType, audioMixer)
};

enum class SoundEventType { EventFolder, SoundEvent };
ENGINE_ENUM(SoundEventType, EventFolder, SoundEvent)

class EventElement : public TreeElement {
public:
    EventElement() = default;
    EventElement(const Ref<SoundEvent>& event, SoundEventType type, std::string name, int depth, int id);
    std::shared_ptr<TreeElement> Clone() const override;

    Ref<SoundEvent> referenceEvent;  ///< none for a folder
    SoundEventType soundEventType = SoundEventType::EventFolder;
    FIELDS_OF(TreeElement, referenceEvent, soundEventType)
};

/// All containers. The first element is their root, "Audio_Mixer".
class TreeAsset : public engine::Asset, public INeedInitSerialize {
public:
    void Init() override;

    std::shared_ptr<ContainerTreeElement> RootItem() const;
    std::shared_ptr<ContainerTreeElement> GetElementByID(int id) const;
    std::shared_ptr<ContainerTreeElement> GetContainerTreeElementByName(std::string_view name) const;
    std::shared_ptr<ContainerTreeElement> GetContainerTreeElementByContainer(const Ref<ContainerBase>& container) const;
    void ListToTree() { TreeElementUtility::ListToSubTree(treeElements); }
    void SerializeTreeAssetStruct() {
        if (!treeElements.empty()) ListToTree();
    }
    void TreeToList() { TreeElementUtility::TreeToList(RootItem(), treeElements); }
    void RefreshModel();

    // For authors, as the content tool is one
    std::shared_ptr<ContainerTreeElement> AddContainerInRoot(ContainerType type, std::string_view name);
    std::shared_ptr<ContainerTreeElement> AddContainer(const std::shared_ptr<ContainerTreeElement>& parent,
                                                       ContainerType type, std::string_view name);
    void DeleteContainer(const std::shared_ptr<ContainerTreeElement>& element);
    void DeleteContainers(const ElementList<ContainerTreeElement>& elements);
    void DeleteAllContainerAssets();
    bool IsRepeatName(std::string_view name) const;  ///< whatever the letter case
    static int GetContainerDepth(const TreeElement* parent) { return parent ? parent->depth() + 1 : 0; }
    int GetCurMaxID() const;
    /// Appends a copy in which the element and its direct children have new ids after `counter`.
    static ElementList<ContainerTreeElement>& AddSubTreeByElement(ElementList<ContainerTreeElement>& list,
                                                                  const ContainerTreeElement& element, int& counter);
    /// All below the element, with one leaf for each clip, under a hidden root.
    ElementList<ContainerTreeElement> GetSubTreeByElement(const ContainerTreeElement& element) const;
    void OnDataChangeNeedBroadcast();

    ElementList<ContainerTreeElement> treeElements;
    FIELDS_OF(engine::Asset, treeElements)
};

/// The mixer, its master group and the groups below that.
class MixerListAsset : public engine::Asset, public INeedInitSerialize {
public:
    void Init() override {}

    std::shared_ptr<MixerTreeElement> RootItem() const;
    std::shared_ptr<MixerTreeElement> GetElementByID(int id) const;
    int GetMasterID() const;  ///< −1 when the second element is no master group
    void ListToTree() { TreeElementUtility::ListToSubTree(mixerList); }
    void TreeToList() { TreeElementUtility::TreeToList(RootItem(), mixerList); }

    std::shared_ptr<MixerTreeElement> AddMixerElement(const std::shared_ptr<MixerTreeElement>& parent,
                                                      AudioMixerType type, std::string_view name);
    void DeleteMixerElement(const std::shared_ptr<MixerTreeElement>& element);
    bool IsRepeatName(std::string_view name) const;
    static int GetContainerDepth(const TreeElement* parent) { return parent ? parent->depth() + 1 : 0; }
    ElementList<MixerTreeElement> GetSubTreeByElement(const MixerTreeElement& element) const;
    void OnDataChangeNeedBroadcast();

    ElementList<MixerTreeElement> mixerList;
    FIELDS_OF(engine::Asset, mixerList)
};

/// All events. The first element is their hidden root; the default events stand outside the tree and are found first.
class EventListAsset : public engine::Asset, public INeedInitSerialize {
public:
    void Init() override;

    std::shared_ptr<EventElement> RootItem() const;
    std::shared_ptr<EventElement> GetElementByID(int id) const;
    std::shared_ptr<EventElement> GetElementBySoundEvent(const Ref<SoundEvent>& event) const;
    Ref<SoundEvent> GetDefaultSoundEventByName(std::string_view name) const;
    Ref<SoundEvent> GetSoundEventByName(std::string_view name) const;
    ElementList<EventElement> GetEventListClone() const { return TreeElementExtension::GetCloneList(soundEventList); }
    void TreeToList() { TreeElementUtility::TreeToList(RootItem(), soundEventList); }

    std::shared_ptr<EventElement> AddFolderEventInRoot(std::string_view name);
    std::shared_ptr<EventElement> AddFolderEvent(const std::shared_ptr<EventElement>& parent, std::string_view name);
    std::shared_ptr<EventElement> AddSoundEvent(const std::shared_ptr<EventElement>& parent, std::string_view name);
    void AddEventToNoEnterTree(const Ref<SoundEvent>& event);
    void DeleteAllEventAssets();
    bool IsRepeatName(std::string_view name) const;
    static int GetEventsDepth(const TreeElement* parent) { return parent ? parent->depth() + 1 : 0; }
    void OnDataChangeNeedBroadcast();

    ElementList<EventElement> soundEventList;
    std::vector<Ref<SoundEvent>> noEnterTreeList;
    FIELDS_OF(engine::Asset, soundEventList, noEnterTreeList)
};

/// The root of all authored sound data.
class TSSoundResources : public engine::Asset, public INeedInitSerialize {
public:
    static Ref<TSSoundResources> instance();  ///< none when it is not packaged; then asked again each time
    static std::string GetResPath();

    Ref<TreeAsset> treeAsset();  ///< with parents and children
    Ref<EventListAsset> eventListAsset();
    Ref<MixerListAsset> mixerListAsset() const { return mMixerListAsset; }
    Ref<SoundEvent> GetSoundEventByName(std::string_view name) const;  ///< needs no links
    ElementList<TreeElement> GetAudioFullTreeData() const;
    const ElementList<EventElement>& GetEventFullData() const { return mEventListAsset->soundEventList; }
    void InitDefault(const Ref<TreeAsset>& tree, const Ref<EventListAsset>& events, const Ref<MixerListAsset>& mixers);
    void Init() override {}
    void onLoaded() override { isNeedSerialize = true; }
    void UpdateSerialize();
    void OnUpdate() { UpdateSerialize(); }

    int GetSoundID();     ///< the next free id of containers and mixer groups
    int GetEventIndex();  ///< the next free id of events
    int SoundNodeID() { return ++soundAddID; }
    bool CheckSoundIDValid(int id);
    bool CheckEventIDValid(int id);

    Ref<TreeAsset> mTreeAsset;
    Ref<EventListAsset> mEventListAsset;
    Ref<MixerListAsset> mMixerListAsset;
    int soundAddID = 0, eventAddID = 0;      ///< last ids handed out
    int resetSoundID = 6, resetEventID = 0;  ///< where counting begins again behind the largest number
    bool isNeedSerialize = false;            ///< loaded, but without parents and children yet
    FIELDS_OF(engine::Asset, mTreeAsset, mEventListAsset, mMixerListAsset, soundAddID, eventAddID)

private:
    ElementList<TreeElement> fullTree_;  // keeps the hidden root above both trees alive
};

}
