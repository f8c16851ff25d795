/*
 * Checks the sound tree and the rules by which containers choose what to play. Flat lists of
 * depths are turned into trees and back, or refused with a message that names the fault.
 * Containers are then played through SoundGame, where the last character of a clip's name tells
 * which child was picked. Distances and voice languages are checked directly on their objects,
 * without firing an event.
 */
#include "game/sound/tree/containers.h"

#include <gtest/gtest.h>

#include "tests/game/sound/sound_game.h"

using namespace TSLibraryVestaSound;

namespace {
// The depths alone shape the tree: names are n0, n1 and so on by position, and all ids are 1.
ElementList<AudioTreeElement> listOf(std::vector<int> depths) {
    ElementList<AudioTreeElement> list;
    for (const int depth : depths)
        list.push_back(std::make_shared<AudioTreeElement>(engine::concat("n", uint64_t(list.size())), depth, 1));
    return list;
}
}

TEST(SoundTree, BecomesATreeAndAListAgain) {
    // Below the root n0 hang n1 and n5. n1 holds n2 and n4, n3 lies below n2, and n6 below n5.
    auto list = listOf({-1, 0, 1, 2, 1, 0, 1});
    const auto root = TreeElementUtility::ListToTree(list);
    ASSERT_EQ(root->children().size(), 2u);
    EXPECT_EQ(root->children()[0]->children().size(), 2u);
    EXPECT_EQ(list[3]->parent(), list[2].get());
    EXPECT_FALSE(list[3]->hasChildren());
    // The copy shares its elements with the list, so equality afterwards means the same objects in
    // the same order, not lookalikes.
    const auto before = list;
    TreeElementUtility::TreeToList(root, list);
    EXPECT_EQ(list, before);
}

TEST(SoundTree, RefusesBrokenDepths) {
    // A whole tree must begin at depth -1, while a part may begin at 0. In both, a depth may grow
    // by at most one per step, as 0 to 2 shows, and no later element may return to -1.
    struct {
        std::vector<int> depths;
        std::string whole, part;  // the fault as a whole tree and as a part of one; "" is fine
    } cases[] = {{{}, "count is 0", "count is 0"},
                 {{0, 1}, "Depth is: 0", ""},
                 {{-1, 1}, "Index 0 has depth -1 while index 1 has depth 1", "Index 0 has depth"},
                 {{-1, 0, 2}, "Index 1 has depth 0 while index 2 has depth 2", "Index 1 has depth"},
                 {{-1, 0, -1}, "index 2", "index 2"},
                 {{-1, 0, 1, 0}, "", ""}};
    for (const auto& c : cases) {
        const auto list = listOf(c.depths);
        auto fault = [&](auto build) -> std::string {
            try {
                build(list);
            } catch (const std::invalid_argument& error) { return error.what(); }
            return "";
        };
        TestEngine engine;
        const std::string whole = fault([](auto& l) { TreeElementUtility::ListToTree(l); });
        const std::string part = fault([](auto& l) { TreeElementUtility::ListToSubTree(l); });
        // Comparing the empty states matters because find("") succeeds in any string: without it
        // an unexpected fault would pass where none is foreseen.
        EXPECT_TRUE(whole.empty() == c.whole.empty() && whole.find(c.whole) != std::string::npos) << whole;
        EXPECT_TRUE(part.empty() == c.part.empty() && part.find(c.part) != std::string::npos) << part;
    }
}

TEST(SoundContainers, PickTheirChildrenByTheirMode) {
    SoundGame game;
    const auto random = game.add<RandomContainer>("random", ContainerType::RandomContainer);
    const auto sequence = game.add<SequenceContainer>("sequence", ContainerType::SequenceContainer);
    for (const std::string group : {"random", "sequence"})
        for (const std::string child : {"0", "1", "2"}) game.sound(group + child, 0.1f, game.element(group));
    game.event("Random", ExecuteSoundType::Play, "random");
    game.event("RandomToo", ExecuteSoundType::Play, "random");
    game.event("Sequence", ExecuteSoundType::Play, "sequence");

    auto plays = [&](std::vector<std::string> events) {
        std::string picked;
        for (const std::string& event : events) {
            game.fire(event);
            game.engine.step();
            // A clip is named after its sound, so "sequence2" adds a "2".
            picked += game.clips(event).at(0).back();
            // The clips last 0.1 s, so each sound is over before the next event fires.
            game.advance(0.2);
        }
        return picked;
    };
    EXPECT_EQ(plays({"Sequence", "Sequence", "Sequence", "Sequence"}), "0120");
    sequence->mSequenceMode = SequenceMode::Reverse;
    // Child 0 played last, so going backwards wraps round to 2.
    EXPECT_EQ(plays({"Sequence", "Sequence", "Sequence"}), "210");
    random->mRandomMode = RandomMode::Order;
    EXPECT_EQ(plays({"Random", "RandomToo", "Random"}), "012") << "two events go on in one order";
    random->mRandomMode = RandomMode::DisableRepeats;
    std::string many = plays(std::vector<std::string>(40, "Random"));
    EXPECT_EQ(std::ranges::adjacent_find(many), many.end()) << many;
    // Forty picks among three children give each about 13, so a bound of 5 leaves ample room for
    // chance.
    for (const char child : {'0', '1', '2'}) EXPECT_GT(std::ranges::count(many, child), 5) << many;
    random->mRandomMode = RandomMode::AllowRepeats;
    many = plays(std::vector<std::string>(40, "Random"));
    // With even, independent picks, 39 neighbouring pairs all differ with a chance of (2/3)^39,
    // about one in seven million.
    EXPECT_NE(std::ranges::adjacent_find(many), many.end()) << many;
    EXPECT_EQ(game.players(), 0u);
}

TEST(SoundContainers, KeepDistancesAndValuesInBounds) {
    SoundSourceConfig3D distances;
    distances.SetMinDistance(600);
    EXPECT_EQ(distances.mMaxDistance, 601);
    // The maximum stays at least 1 above the minimum, which itself does not sink below 0.1. Asking
    // for 0.5 therefore pulls the minimum from 600 down to 0.1 and leaves the maximum at 1.1.
    distances.SetMaxDistance(0.5);
    EXPECT_FLOAT_EQ(distances.mMaxDistance, 1.1f);
    EXPECT_FLOAT_EQ(distances.mMinDistance, 0.1f);
}

TEST(SoundVoice, SpeaksOnlyTheLanguagesThatItHas) {
    SoundGame game;
    const auto voice = game.add<SoundVoiceContainer>("voice", ContainerType::SoundVoice);
    // A French clip must not stand in for the English one that is wanted here: the length stays 0
    // until English gets a clip of its own.
    voice->mReferenceMultiAudioClipBox.clipInfoList = {{SoundSystemLanguage::French, {{{"bonjour", 1, "x.wav"}}, 0}}};
    EXPECT_EQ(voice->GetClipLength(), 0);
    voice->mReferenceMultiAudioClipBox.GetOrAdd(SoundSystemLanguage::English).clipInfoList = {{"hello", 2, "y.wav"}};
    EXPECT_EQ(voice->GetClipLength(), 2);
    EXPECT_EQ(voice->GetClipName(), "hello");
}
