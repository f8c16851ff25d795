/*
 * Edits the container tree, the event list and the mixer list as an authoring tool would, and
 * compares the stored result as text. Each test starts with fresh assets from SoundGame and a
 * mixer with a single group. The additions choose names and ids themselves, so the expected
 * strings record three things at once: numbering, depth and storage order. An extra or missing
 * addition therefore changes the ids of those after it.
 */
#include <gtest/gtest.h>

#include <climits>

#include "engine/audio/audio_mixer.h"
#include "tests/game/sound/sound_game.h"

using namespace TSLibraryVestaSound;
using enum ContainerType;

namespace {

/// What an author's tool works on: empty trees and a default mixer.
struct SoundEditing : testing::Test {
    SoundGame game;
    // The references point into game's resources, so game has to be declared before them.
    TreeAsset& tree = *game.resources->mTreeAsset;
    EventListAsset& events = *game.resources->mEventListAsset;
    MixerListAsset& mixers = *game.resources->mMixerListAsset;

    SoundEditing() {
        auto mixer = std::make_unique<engine::AudioMixer>();
        mixer->groups = {{"Master", "", 1}};
        // Registered under the path that the editing code asks for, so that "Master" is there as
        // the default group.
        engine::resources().add(SoundFileUtil::SoundMixerPath(), std::move(mixer));
    }
    /// "name:depth:id" of each element, in the order in which they are stored.
    template <class T>
    static std::string text(const ElementList<T>& list) {
        std::string all;
        for (const auto& element : list)
            all += engine::concat(all.empty() ? "" : " ", element->name(), ":", element->depth(), ":", element->id());
        return all;
    }
};

TEST_F(SoundEditing, ContainersAreStoredInTheOrderOfTheirTree) {
    const auto kitchen = tree.AddContainerInRoot(ActorMixer, "Kitchen");
    const auto music = tree.AddContainerInRoot(BGM, "Loop9");
    const auto pans = tree.AddContainer(kitchen, ContainerType::RandomContainer, "");
    const auto hiss = tree.AddContainer(pans, SoundSFX, "hiss");
    const auto bang = tree.AddContainer(pans, SoundSFX, "hiss0");
    // Names get a number, or the next one if they end in one: "Kitchen" becomes "Kitchen0" and
    // "Loop9" "Loop10". An empty name takes that of the type. Ids follow creation, positions
    // follow the tree, so Loop10 with id 3 stands last.
    EXPECT_EQ(text(tree.treeElements),
              "Audio_Mixer:0:1 Kitchen0:1:2 RandomContainer0:2:4 hiss0:3:5 hiss1:3:6 Loop10:1:3");
    // Names that differ in case alone count as repeated.
    EXPECT_TRUE(tree.IsRepeatName("randomcontainer0"));
    EXPECT_EQ(hiss->referenceContainer->name(), "hiss0");
    EXPECT_TRUE(engine::as<BGMContainer>(music->referenceContainer)->mLoopModeBox.mIsLoop);

    const auto clips = engine::as<SoundSfxContainer>(hiss->referenceContainer);
    clips->AddEmptyAudioClip();
    // The subtree replaces the kitchen by a root at depth -1 and lists both clips below their
    // sound, under new ids 7 and 8.
    clips->AddAudioClip(nullptr);
    EXPECT_EQ(text(tree.GetSubTreeByElement(*kitchen)),
              "root:-1:0 RandomContainer0:0:4 hiss0:1:5 0:2:7 1:2:8 hiss1:1:6");
    ElementList<ContainerTreeElement> copy;
    int counter = 100;
    // Here the kitchen itself is included at depth 0 and the clips are left out. Groups take new
    // ids from the counter, 101 and 102, while sounds keep theirs.
    EXPECT_EQ(text(tree.AddSubTreeByElement(copy, *kitchen, counter)),
              "Kitchen0:0:101 RandomContainer0:1:102 hiss0:2:5 hiss1:2:6");

    // In a list the root is passed over and the rest is deleted; asked for alone, it throws.
    tree.DeleteContainers({tree.RootItem(), bang});
    EXPECT_EQ(text(tree.treeElements), "Audio_Mixer:0:1 Kitchen0:1:2 RandomContainer0:2:4 hiss0:3:5 Loop10:1:3");
    tree.DeleteContainer(kitchen);
    EXPECT_EQ(text(tree.treeElements), "Audio_Mixer:0:1 Loop10:1:3");
    EXPECT_THROW(tree.DeleteContainer(tree.RootItem()), std::logic_error);
}

TEST_F(SoundEditing, NewIdsAreFreeInBothTreesAlsoAfterTheLargest) {
    game.resources->soundAddID = 6;
    mixers.AddMixerElement(nullptr, AudioMixerType::Mixer, "");
    mixers.AddMixerElement(mixers.RootItem(), AudioMixerType::GroupMaster, "Group19");
    // "Group19" turns its last digit 9 into 10 and becomes "Group110", whereas the container tree
    // below counts the whole 19 up to 20.
    EXPECT_EQ(text(mixers.mixerList), "AudioMixer0:0:7 Group110:1:8") << "only the last digit counts for mixers";
    game.resources->soundAddID = INT_MAX - 1;
    EXPECT_EQ(tree.AddContainerInRoot(SoundEmpty, "Group19")->name(), "Group20");
    // At the end of the int range the counter cannot simply go on. The new id is one above the
    // mixers' largest, 8, so both lists are taken into account.
    EXPECT_EQ(tree.treeElements.back()->id(), 9);
    // The number in a name may exceed the int range.
    EXPECT_EQ(tree.AddContainerInRoot(SoundEmpty, "Pan2147483647")->name(), "Pan2147483648");

    const auto folder = events.AddFolderEventInRoot("");
    events.AddSoundEvent(folder, "Ping");
    // Events are numbered by themselves, from 1, whatever ids the containers hold.
    EXPECT_EQ(text(events.soundEventList), "Root:-1:0 EventFolder:0:1 Ping0:1:2");
    EXPECT_TRUE(game.resources->GetSoundEventByName("Ping0"));
}

TEST_F(SoundEditing, ContainersAreHeardThroughTheGroupOfTheirParent) {
    auto group = [](const auto& element) { return element->referenceContainer->GetMixerGroup(); };
    const auto kitchen = tree.AddContainerInRoot(ActorMixer, "");
    EXPECT_EQ(group(kitchen), "Master");
    kitchen->referenceContainer->SetMixerGroup("SFX");
    const auto pan = tree.AddContainer(kitchen, SoundSFX, "");
    // A new child takes over its parent's group when it is added.
    EXPECT_EQ(group(pan), "SFX");

    AudioMixerGroupBox& own = pan->referenceContainer->mSoundSourceConfig->mAudioMixerGroupBox;
    own.mAudioGroup = "VO";
    own.overrideParent = true;
    // With overrideParent set the update leaves "VO" alone; once it is cleared, the next update
    // puts the parent's "SFX" in its place.
    SoundFileUtil::UpdateAudioMixerByParent(*pan, kitchen.get());
    EXPECT_EQ(group(pan), "VO");
    own.overrideParent = false;
    SoundFileUtil::UpdateAudioMixerByParent(*pan, kitchen.get());
    EXPECT_EQ(group(pan), "SFX");
}

}
