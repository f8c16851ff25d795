/*
 * Holds what a settings panel is built from and puts virtual getters over the looks and texts. The
 * panel asks the getters for fonts, pictures and texts, so a derived config can change an answer
 * without touching the data, while it reads addresses, times, curves and callbacks straight from
 * the fields. The choices about the store go through the other getters, so overriding one of those
 * changes the choice as well.
 */
#pragma once
#include "engine/scene/template.h"
#include "game/prelude.h"
#include "game/ui/widgets/tmp_info.h"

namespace TAMSOR::CommonUI {

/// What a `GameSettingScript` is made of: template, looks, texts, addresses and answers to its buttons.
class GameSettingConfig : public engine::Asset {
public:
    /// A picture for each shape of screen and language.
    struct FixSprites {
        Ref<engine::Sprite> landscape_Cn, landscape_En, portrait_Cn, portrait_En;
        Ref<engine::Sprite> Sprite() const;
        FIELDS(landscape_Cn, landscape_En, portrait_Cn, portrait_En)
    };
    // Texts for one button. A store wins over the purchase, so subscribedTxt shows up just where
    // isStore is false and something has been bought.
    struct StoreBtnTMPInfos {
        TMPInfo storeTxt = key("STORE_NAME"), subscribeTxt = key("SUBSCRIBE"), subscribedTxt = key("SUBSCRIBED");
        const TMPInfo& GetInfo(bool isStore, bool isPurchased) const;
        FIELDS(storeTxt, subscribeTxt, subscribedTxt)
    };

    Ref<engine::Template> prefab;
    // They are not in the field list below, so the game has to set them in code. The panel passes
    // over an empty one when its button is tapped.
    Callback onClickStore, onClickHome, onLogout;  ///< set by the game
    // Besides the text it picks the icon, and the purchased badge shows only while this is true.
    bool isStore = false;                          ///< the store button sells; otherwise it subscribes
    std::string appId;
    std::string privacyUrl, userTermsUrl, forParentsUrl, rateUsUrl, followUrl, contactUrl;
    std::string awardsUrl;  ///< the page that the awards dialog shows
    // Handed to the panel's opening and closing as they are; a closePanelTime left at 0 closes
    // without shrinking.
    Ref<engine::Curve> openPanelCurve, closePanelCurve;
    float openPanelTime = 0, closePanelTime = 0;
    Ref<engine::Font> font;
    Ref<engine::Sprite> musicOn, musicOff, wechatIcon, tiktokIcon, facebookIcon;
    Ref<engine::Sprite> logo;  ///< in place of a store that is switched off
    FixSprites purchasedIcons;
    Ref<engine::Sprite> storeIcon, renewIcon;
    TMPInfo homeBtnTxt = key("HOME_NAME"), musicBtnTxt = key("MUSIC_NAME"), followBtnTxt = key("FOLLOW_US");
    TMPInfo contactUsBtnTxt = key("CONTACT_US");
    StoreBtnTMPInfos storeBtnTxt;
    TMPInfo rateUsBtnTxt = key("RATE_US"), forParentsBtnTxt = key("FOR_PARENTS"), userTermsBtnTxt = key("TERMS_USE");
    TMPInfo privacyBtnTxt = key("PRIVACY_POLICE"), showBtnTxt = key("SHOW_NAME"), logoutBtnTxt = key("LOG_OUT");

    // What the panel asks for; a game may answer otherwise
    virtual Ref<engine::Template> Prefab() const { return prefab; }
    // Feeds both the button text and the badge, so an override keeps the two in step.
    virtual bool IsPurchased() const { return isPurchased_; }
    // Has to be set before the panel's Show, which reads the state there; a panel already open
    // keeps its text and badge.
    virtual void IsPurchased(bool value) { isPurchased_ = value; }
    virtual Ref<engine::Font> Font() const { return font; }
    virtual Ref<engine::Sprite> MusicOn() const { return musicOn; }
    virtual Ref<engine::Sprite> MusicOff() const { return musicOff; }
    virtual Ref<engine::Sprite> WechatIcon() const { return wechatIcon; }
    virtual Ref<engine::Sprite> TikTokIcon() const { return tiktokIcon; }
    virtual Ref<engine::Sprite> FacebookIcon() const { return facebookIcon; }
    virtual Ref<engine::Sprite> FollowBtnIcon() const;
    // Asked for only when the store is off; a working store keeps the background of the template.
    virtual Ref<engine::Sprite> StoreBtnBg() const { return logo; }
    virtual Ref<engine::Sprite> PurchasedIcon() const { return purchasedIcons.Sprite(); }
    virtual Ref<engine::Sprite> StoreIcon() const { return storeIcon; }
    virtual Ref<engine::Sprite> RenewIcon() const { return renewIcon; }
    virtual Ref<engine::Sprite> GetStoreBtnIconImg() const { return isStore ? StoreIcon() : RenewIcon(); }
    // The text getters return references that the panel holds while its Show runs, so an override
    // must return something that lives longer than the call, not a local.
    virtual const TMPInfo& HomeBtnTxt() const { return homeBtnTxt; }
    virtual const TMPInfo& MusicBtnTxt() const { return musicBtnTxt; }
    virtual const TMPInfo& FollowBtnTxt() const { return followBtnTxt; }
    virtual const TMPInfo& ContactUsBtnTxt() const { return contactUsBtnTxt; }
    virtual const StoreBtnTMPInfos& StoreBtnTxt() const { return storeBtnTxt; }
    // With isStore false and IsPurchased() true this gives subscribedTxt; with isStore true it
    // gives storeTxt either way.
    virtual const TMPInfo& GetStoreBtnTxt() const { return StoreBtnTxt().GetInfo(isStore, IsPurchased()); }
    virtual const TMPInfo& RateUsBtnTxt() const { return rateUsBtnTxt; }
    virtual const TMPInfo& ForParentsBtnTxt() const { return forParentsBtnTxt; }
    virtual const TMPInfo& UserTermsBtnTxt() const { return userTermsBtnTxt; }
    virtual const TMPInfo& PrivacyBtnTxt() const { return privacyBtnTxt; }
    virtual const TMPInfo& ShowBtnTxt() const { return showBtnTxt; }
    virtual const TMPInfo& LogoutBtnTxt() const { return logoutBtnTxt; }

    FIELDS_OF(engine::Asset, prefab, isStore, appId, privacyUrl, userTermsUrl, forParentsUrl, rateUsUrl, followUrl,
              contactUrl, awardsUrl, openPanelCurve, closePanelCurve, openPanelTime, closePanelTime, font, musicOn,
              musicOff, wechatIcon, tiktokIcon, facebookIcon, logo, purchasedIcons, storeIcon, renewIcon, homeBtnTxt,
              musicBtnTxt, followBtnTxt, contactUsBtnTxt, storeBtnTxt, rateUsBtnTxt, forParentsBtnTxt, userTermsBtnTxt,
              privacyBtnTxt, showBtnTxt, logoutBtnTxt)

private:
    // Fills in the key alone; the rest of the TMPInfo keeps its defaults.
    static TMPInfo key(const char* i18NKey) {
        TMPInfo info;
        info.i18NKey = i18NKey;
        return info;
    }
    bool isPurchased_ = false;
};

}
