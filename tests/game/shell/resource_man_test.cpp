/*
 * Drives downloads of islands and maps by hand. The tests set the device's reachability, ask
 * ResourceMan for a resource, and play the downloader's part by passing a result and the
 * resource's root directory to DownloaderMan::onCompleted. Between these steps they read the
 * states, callbacks and events that follow.
 */
#include "game/shell/resource_man.h"

#include "game/state/events/common_event.h"
#include "game/state/events/event_dispatcher.h"
#include "tests/support/test_game.h"

using namespace zr;

namespace {

TEST(ResourceMan, AnIslandStartsAgainAfterAFailureAndCallsBackOnce) {
    TestGame game("Main");
    const auto islands = ResourceMan::getInstance();
    const auto end = [](AssetsCode code) {
        DownloaderMan::getInstance()->onCompleted(code, ResourceMan::getIslandRootDir(1));
    };
    int arrivals = 0;
    // Four taps hand over four callbacks: one while offline, one before the failure and two after
    // it. Just one may run, so arrivals ends at 1.
    const auto tap = [&] { islands->downloadIslandRes(1, [&] { ++arrivals; }); };

    engine::device().reachability = engine::Reachability::NotReachable;
    tap();
    EXPECT_TRUE(islands->canDownloadIslandRes(1));
    engine::device().reachability = engine::Reachability::ReachableViaLocalAreaNetwork;
    tap();
    EXPECT_TRUE(islands->isLoadingIslandRes(1));
    EXPECT_TRUE(islands->isDownloadingMapRes(5)) << "its first map";
    end(AssetsCode::ERROR);
    EXPECT_TRUE(islands->isIslandResFailed(1));
    tap();
    tap();
    end(AssetsCode::SUCCESS);
    EXPECT_TRUE(islands->isIslandResCompleted(1));
    EXPECT_EQ(arrivals, 1);
}

TEST(ResourceMan, OnlyAFailureInTheForegroundIsAnnounced) {
    TestGame game("Main");
    std::vector<std::string> failed;
    subscribe({on<DOWN_LOAD_FAIL>([&](const std::string& root) { failed.push_back(root); })});
    const auto maps = ResourceMan::getInstance();
    maps->downloadMapRes(6);
    maps->requestMap(6, true, true);
    // Map 7 starts as a predownload, and asking for it again must bring it to the foreground, so
    // its timeout is announced while that of map 6 is not.
    maps->predownloadMapRes(7, 0);
    maps->downloadMapRes(7);
    for (const char* root : {"map6", "map7"}) DownloaderMan::getInstance()->onCompleted(AssetsCode::TIMEOUT, root);
    EXPECT_EQ(failed, std::vector<std::string>{"map7"});
    EXPECT_TRUE(maps->canDownloadMapRes(6));
}

}
