#pragma once
#include "game/activities/collection/collection2_activity.h"
#include "game/activities/collection/collection_activity_data.h"

namespace zr {

/// The collection of the calendar: its total reaches milestones, whose rewards are claimed in its popup. It closes
/// early when all are claimed.
class CommonCollectionActivity : public Collection2Activity {
public:
    static constexpr const char* kGuideKey = "IsCollectionGuide";  ///< preference: 1 once the popup was explained
    static constexpr int kForestVariant = 7;                       ///< all others wear the rainbow's look
    static std::shared_ptr<CommonCollectionActivity> find();       ///< the registered one, or null

    CommonCollectionActivity() : CommonCollectionActivity(std::make_unique<CommonCollectionActivityData>()) {}

    const CollectionactivityConfigTemlate* _activityConfig = nullptr;
    std::string dataStorageName = "common_collection";
    std::string targetText;  ///< key of what the player is asked to do

    bool loadLocalConfig(const ActivityDataJson& o) override;
    bool loadLocalConfig2(const ActivityDataJson& o) { return Collection2Activity::loadLocalConfig(o); }
    void onInit() override;
    void onStorageDataReady() override { getData().initDataInStorage(dataStorageName); }
    void setCollectionTarget(int target) override;
    virtual CommonCollectionActivityData& getData() const { return *_collection_data; }

    bool isDisplay() const override { return false; }
    bool isAllLevelPassed() const override { return getData().isRewardAllClaimed(); }
    void addCollectionItemCount(int n) override { getData().addCollectionItemCount(n); }
    /// Marks the milestone at once and lets its reward fly; touch is off until the caller switches it on.
    /// A milestone that cannot be claimed does nothing, and never calls back.
    void claimReward(int index, Callback callback);
    virtual void onRewardClaimed(int index);

    void SetIconShow() override { getData().SetIconShow(); }
    bool checkPopupNotice() const override { return getData().haveUnclaimedReward(); }
    bool autoPopup(Callback callback, const std::string& type) override;
    void showMain(bool visible) override;
    std::string mainTemplate() const;
    std::string getIconPath() const override { return "CommonCollection/UI/Foodrush"; }
    std::string getActivityTargetText() const;
    void resetGuide();
    void onActivityEnd();

protected:
    explicit CommonCollectionActivity(std::unique_ptr<CommonCollectionActivityData> data)
        : _collection_data(std::move(data)) {}

private:
    const std::unique_ptr<CommonCollectionActivityData> _collection_data;
};

}
