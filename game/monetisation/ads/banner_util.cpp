#include "game/monetisation/ads/banner_util.h"

#include "game/foundation/util/data_manager.h"
#include "game/foundation/util/extensions.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/native/ts_native.h"
#include "game/ui/widgets/anchors.h"

namespace zr {

using engine::Vec2;

namespace {

constexpr const char* kRestingPlace = "AnchorOriginalPosition";
constexpr const char* kMakingWay = "BannerMakingWay";

bool faces(UGUIAnchor::Side side, BannerAdsPosition edge) {
    using enum UGUIAnchor::Side;
    if (edge == BannerAdsPosition::Top) return side == TopLeft || side == Top || side == TopRight;
    return side == BottomLeft || side == Bottom || side == BottomRight;
}

std::vector<ObjectRef> anchoredTo(BannerAdsPosition edge, std::initializer_list<const char*> roots) {
    std::vector<ObjectRef> found;
    for (const char* name : roots)
        if (const ObjectRef root = engine::find(name))
            for (const auto& anchor : root->getAllInChildren<UGUIAnchor>(true))
                if (faces(anchor->side, edge)) found.push_back(anchor->object());
    return found;
}

std::optional<Vec2> findRestingPlace(const ObjectRef& object) {
    const engine::Any saved = DataManagerShortcuts::GetUserData(object, kRestingPlace);
    const Vec2* place = saved.peek<Vec2>();
    return place ? std::optional(*place) : std::nullopt;
}

engine::Tween makeWay(const ObjectRef& object, BannerAdsPosition edge, float height) {
    const Vec2 rest = findRestingPlace(object).value_or(object->rect()->anchoredPosition());
    DataManagerShortcuts::SaveUserData(object, kRestingPlace, rest);
    float shift = edge == BannerAdsPosition::Top ? rest.y - height : height - rest.y;
    if (const auto notch = object->get<UGUIAnchorFitNotchScreen>()) shift += notch->mOffset.y;
    return engine::anchorTo(object, {rest.x, rest.y + shift}, 0.1).id(kMakingWay);
}

void requestBanner(BannerAdsPosition edge) {
    if (TSNative::Instance()->IsAdsRemoved()) return;
    const int y = edge == BannerAdsPosition::Top ? BannerUtil::ADPOS_Y_TOP : BannerUtil::ADPOS_Y_BOTTOM;
    TSNative::Instance()->ShowBanner("", BannerUtil::ADSIZE_BANNER_AUTO, BannerUtil::ADPOS_X_CENTER, y);
}

}

void BannerUtil::ShowBanner(BannerAdsPosition AdsPos, bool) {
    if (TSNative::Instance()->IsAdsRemoved()) return;
    mLastAdsPos = AdsPos;
    const float height = std::max(AdUtil::getInstance()->GetAdsRealSize().y, BANNER_DEFAULT_HIGH);
    const std::vector<ObjectRef> anchored = anchoredTo(AdsPos, {"GameUI", "PopupUI", "PopupUI_S"});
    if (anchored.empty()) return requestBanner(AdsPos);
    for (const ObjectRef& object : anchored) {
        engine::Tween move = makeWay(object, AdsPos, height);
        if (object == anchored.front()) move.onComplete([AdsPos] { requestBanner(AdsPos); });
    }
}

void BannerUtil::HideBanner() {
    engine::killTweens(kMakingWay);  // or a banner that was just asked for would come after all
    Extensions::HideGracefully(Extensions::FindGameObject(engine::find("PopupUI"), "BannerMask"));
    TSNative::Instance()->HideBanner();
    for (const ObjectRef& object : anchoredTo(mLastAdsPos, {"GameUI", "PopupUI"}))
        if (const auto rest = findRestingPlace(object)) object->rect()->setAnchoredPosition(*rest);
}

void BannerUtil::HideBannerAdH5() { TSNative::Instance()->HideFeedList(); }

void BannerMask::RefreshBannerHigh(float adsHeight) {
    if (bannermask) bannermask->rect()->setSizeDelta({0, adsHeight});
    if (!bannermaskBg) return;
    bannermaskBg->setNativeSize();
    const float height = bannermaskBg->object()->rect()->size().y;
    if (height > 0) bannermaskBg->object()->setLocalScale(adsHeight / height);
}

}
