/*
 * Finds the activities that a level counts for and puts the tag of a single one on the level's
 * popups. The begin popup gathers its candidates here, while the result popup gets them from
 * ActivityMan. Both sort by begin time and then show a tag only if exactly one was found.
 */
#include "game/activities/shared/activity_tags.h"

#include "game/activities/collection/collection2_activity.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"

namespace zr {

namespace {

void fitTablet(const ObjectRef& root) {
    // The shift is relative to the current position, so on a tablet init has to run once per
    // instance: a second run would move the root to 60 left.
    if (GameUtil::IsIpad()) root->setLocalPosition(root->localPosition() - engine::Vec3{30, 0, 0});
}

void sortByBegin(std::vector<activityTagInfo>& tags) {
    // Being stable, the sort keeps activities that begin in the same second in the order they were
    // found.
    std::ranges::stable_sort(tags, {}, [](const activityTagInfo& tag) { return tag.act->getBeginUTCSeconds(); });
}

std::vector<activityTagInfo> tagsBefore(const std::string& levelId) {
    const auto activities = ActivityMan::getInstance();
    std::vector<activityTagInfo> tags;
    if (const auto collection = activities->getOpenCollection2Activity();
        collection && collection->isProgressingById(levelId))
        tags.push_back({.act = collection,
                        .icon = collection->getIslandShowAnimIconName(),
                        .path = collection->getIconPath(),
                        .clickCall = [collection] { collection->showMain(false); },
                        .bgHasText = true});
    // Collection activities are left out, since the open one was handled above by its own test and
    // would otherwise count twice. An activity without an icon or not in progress adds no tag, so
    // it cannot crowd out another.
    for (const auto& activity : activities->getOpenActivitys())
        if (!activity->isCollectionActivity() && activity->isActivityLevelEx(levelId) &&
            !activity->getIconPic().empty() && activity->isProgressing())
            tags.push_back({.act = activity,
                            .icon = activity->getIconPic(),
                            .path = activity->getIconPath(),
                            .clickCall = [activity] { activity->onEntranceControllerClicked(); }});
    return tags;
}

}

void ActivityTagStartController::init(const std::string& levelId) {
    fitTablet(root);
    _levelId = levelId;
    tagIcons = tagsBefore(levelId);
    sortByBegin(tagIcons);
    root->setActive(tagIcons.size() == 1);
    if (tagIcons.size() == 1) show(tagIcons.front());
    // No tag at all is an ordinary case and hides the root silently; two or more hide it too but
    // are logged.
    if (tagIcons.size() > 1) engine::logError("activity nums is wrong!");
}

void ActivityTagStartController::show(const activityTagInfo& tag) {
    GameUtil::SetDynImage(spCommonCollectionIcon, tag.path, tag.icon, true);
    lblCanCollect->object()->setActive(!tag.lbl.empty());
    lblCanCollect->setText(tag.lbl);
    iconBg1->setActive(tag.bgHasText);
    iconNoTextBg1->setActive(!tag.bgHasText);
    if (tag.clickCall) GameUtil::AddClickButtonEvent(btnIcon1, [open = tag.clickCall](auto&...) { open(); });
}

void ActivityTagFinishController::init(const std::string& levelId, bool isSuccess, bool isDelayed) {
    _levelId = levelId;
    _isSuccess = isSuccess;
    delayShow = isDelayed;
    // Needs the fields set above: level and result select the tags, and the delay flag decides
    // whether they show now.
    _onEnter();
    fitTablet(root);
}

void ActivityTagFinishController::_onEnter() {
    // Hidden before the lookup, so a delayed tag stays out of sight until the caller asks for it.
    root->setActive(false);
    tagInfo = ActivityMan::getInstance()->IsActivityLevel(_levelId, _isSuccess);
    sortByBegin(tagInfo);
    if (!delayShow) show();
}

void ActivityTagFinishController::show() {
    root->setActive(tagInfo.size() == 1);
    if (tagInfo.size() != 1) return;
    GameUtil::SetDynImage(spCommonCollectionIcon, tagInfo.front().path, tagInfo.front().icon);
    lblCommonCollected->setText(engine::toText(tagInfo.front().des));
}

}
