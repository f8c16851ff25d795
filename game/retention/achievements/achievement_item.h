#pragma once
#include "game/foundation/scroll_adaptor.h"
#include "game/retention/achievements/achievement.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

/// A row of a list that names its subject by an id.
struct ListItemData : ScrollItemDataBase {
    std::string id;
};

/// One row of the achievements: the cup on its shelf, the stars, the progress and what the next star pays.
class AchievementItem : public ScrollListItem {
public:
    using Picture = Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder>;

    void Refresh() override;
    void ItemShow(Achievement& curData, bool isClaim);  ///< `isClaim`: the last star is new, and is celebrated
    void RefreshItemState();                            ///< claims the star, if one waits
    void onClickGo();                                   ///< leads to a level that brings it on

    Picture cup, awardImg;
    Ref<engine::Text> title, desc, btnText, awardNum, progressText, progressGetText;
    std::vector<Picture> starList;
    ObjectRef getBtn, goBtn, progressBar, gotAllShowObj, aniStar;
    Ref<engine::Image> progressFill;
    AwardItemsState state = AwardItemsState::NotGet;
    FIELDS_OF(engine::Component, cup, title, desc, btnText, starList, awardImg, awardNum, getBtn, goBtn, progressBar,
              gotAllShowObj, aniStar, progressFill, progressText, progressGetText)

protected:
    void onAwake() override;

private:
    Achievement& achievement() const;
    void showState(const Achievement& shown);
    void showCup(int stars);
    void GoldCupParticleShow();
    engine::Routine celebrate(int stars);
    void stopCelebrating();

    engine::RoutineHandle celebration_;
    ObjectRef newCup_;  // grows over the old one
};

}
