/*
 * Adds the rewarded-video side to the offer of more time or customers. Each kind of offer has one
 * table entry with its texts, pictures and tracking ids, and `_PassType` picks the entry anew at
 * each step, so it must be set before the popup opens. Some frames after the first one the video
 * side is filled in and its button starts to work. A tap plays the video, and a rewarded end
 * answers the popup through the one-time gate of the base class.
 */
#include "game/level/popups/popup_level_task_lost_ads.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/game_world.h"

namespace zr {

namespace {

const std::string kPictures = "UI/uioutput/common2/ui/common/GetItems";

/// All that differs between the two offers.
struct VideoOffer {
    // The entries are filled by position. These six strings share a type, so two of them in the
    // wrong order would still compile and show the wrong text or picture.
    const char *explanation, *videoText, *background, *picture, *videoPicture, *resource;
    ERewardVideoType video;
    RewardAdPlaceType place;
    AdFromType page;
    EVideoAdImp impression;
    EVideoAdClick click;
};

// ADD_TIME gets the time entry and every other type the customers entry, so a new kind of offer
// would silently show customers. Both entries are static, so the reference stays valid after the
// call.
const VideoOffer& videoOfferOf(BoostType type) {
    static constexpr VideoOffer time{"UI_failed_extratime01",
                                     "UI_failed_extratime02",
                                     "diban02",
                                     "icon01",
                                     "icon02",
                                     "moretime",
                                     ERewardVideoType::CookFailedAddTime,
                                     RewardAdPlace::FailAddTime,
                                     AdFromType::vadtime,
                                     EVideoAdImp::FailAddTime,
                                     EVideoAdClick::FailAddTime};
    static constexpr VideoOffer customers{"UI_failed_extracustomer01",
                                          "UI_failed_extracustomer02",
                                          "diban01",
                                          "icon03",
                                          "icon04",
                                          "morecustomer",
                                          ERewardVideoType::CookFailedAddCustomer,
                                          RewardAdPlace::FailAddCustomer,
                                          AdFromType::vadcustomer,
                                          EVideoAdImp::FailAddCustomer,
                                          EVideoAdClick::FailAddCustomer};
    return type == BoostType::ADD_TIME ? time : customers;
}

}

void PopupLevelTaskLostAds::InitIcon() {
    GameUtil::SetDynImage(Icon->child(0)->child(0), kPictures, videoOfferOf(_PassType).picture);
}

void PopupLevelTaskLostAds::onFirstFrame() { startRoutine(offerVideo()); }

engine::Routine PopupLevelTaskLostAds::offerVideo() {
    // The click handler comes after this wait and after the texts, so a tap on the button cannot
    // start a video from here before its face is drawn.
    for (int frames = 0; frames < 3; ++frames) co_await engine::nextFrame();
    showVideoFace();
    GameUtil::SetIsShowPopupFail(true);
    GameUtil::AddClickButtonEvent(AdBut, [this](auto&...) { ShowVideo(); });
}

void PopupLevelTaskLostAds::showVideoFace() {
    const VideoOffer& offer = videoOfferOf(_PassType);
    ExplainText->setText(GameUtil::GetLocalText(offer.explanation));
    AdDesc->setText(GameUtil::GetLocalText(offer.videoText));
    GameUtil::SetDynImage(LeftBG, kPictures, offer.background);
    GameUtil::SetDynImage(RightBG, kPictures, offer.background);
    GameUtil::SetDynImage(AdIcon->child(0)->child(0), kPictures, offer.videoPicture, false, true);
    // Counts one impression per call, so a second call for the same popup would count it twice.
    AdJustHelper::VideoAdImp(offer.impression);
    DunlinTrackHelper::SendVideoADEvent(offer.page, AdBmState::show_button, "");
}

void PopupLevelTaskLostAds::ShowVideo() {
    // Starting a video is no answer yet: the popup stays undecided while it plays, and an
    // unrewarded end leaves the offer open.
    if (!isUndecided()) return;
    const VideoOffer& offer = videoOfferOf(_PassType);
    AdUtil::getInstance()->ShowRewardedVideo(
        offer.video, [click = offer.click](const std::string&) { AdJustHelper::VideoAdClick(click); },
        [self = Ref(this)](bool rewarded, const std::string& param) {
            // The video can end after the popup is gone; the late result is then dropped.
            if (self) self->WatchAD(rewarded, param);
        });
}

void PopupLevelTaskLostAds::WatchAD(bool rewarded, const std::string&) {
    // Asked again because the popup may have been answered in another way since the video began.
    if (!rewarded || !isUndecided()) return;
    const VideoOffer& offer = videoOfferOf(_PassType);
    // Comes first, to close the gate: a second rewarded result would then stop at the check above
    // and not grant or report twice.
    answer(AdCallback);
    AdControlMan::getInstance()->onRewardedVideoFinishedJsb(offer.place);
    // The boost is reported as one received and one used, because it goes straight into the level.
    DunlinTrackHelper::SendReourceGetEvent(_levelConfig.get(), _PassType, ResourcesFromType::get_vad, 1, "", "video",
                                           nameOf(offer.page));
    DunlinTrackHelper::SendResourceUseEvent(_levelConfig.get(), offer.resource, "use_props_fail", 1, -1);
    BrightmoorHelper::Track(GameWorld::BMgetItem, {10, 1, ownedBoosts(), int(_PassType)});
    reportBoostUse();
}

}
