#pragma once
#include "game/foundation/util/game_util.h"
#include "game/prelude.h"

namespace zr {

/// The controller of a page; each page scene holds exactly one. An override of a step runs the base's first. The life
/// of a page:
///
///   SuperAwake        managers, save record and HUD are there
///   SuperStart        first frame; the loading screen still covers the page
///   OnFinishLoading   the loading screen is gone
///   SuperDestroy      the scene ends
class PBase : public engine::Component {
public:
    static inline engine::Static<PageNumber> s_curRunGameNumber{[] { return PageNumber::P000; }};  ///< made last
    static bool isMainPage() { return *s_curRunGameNumber == PageNumber::P000; }
    static bool isKitchenPage() { return *s_curRunGameNumber == PageNumber::P001; }
    static inline engine::Static<PageNumber> s_lastGameNumber;             ///< ended last
    static const engine::OrderedMap<PageNumber, std::string>& gamename();  ///< the pages' scenes
    static inline engine::Static<ObjectRef> EventSystem;                   ///< kept: an inactive one is not found
    static inline engine::Static<bool> s_bBackGameEnbale;  ///< the back key counts, and losing focus is a pause
    static inline engine::Static<int> playingTime;         ///< seconds, over all runs

    ObjectRef GameUI, PopupUI, GameView;
    float savePlayerFrefsTime = 0, saveTotalGamePlayTime = 0;  ///< seconds

    /// For animations, guides and page switches. Nothing of the interface hears a pointer while it is off.
    static void SetSceneTouchEnable(bool isEnable);
    static bool IsSceneTouchEable();

    virtual PageNumber GetPageNum() const = 0;
    virtual PageNumber getStartGameNumber() const { return GetPageNum(); }
    std::string GetPageName(PageNumber page) const { return gamename().get(page); }
    std::string QueryCurrentPage() const;  ///< "P000"
    bool ShowBlockAccount();               ///< tells a banned player on the main page; false: there is nothing to tell

    engine::Routine InitBm();  ///< analytics for a page that is started by itself, without asking for consent

    virtual void SuperAwake();
    virtual void SuperStart();
    virtual void OnFinishLoading();
    virtual void SuperDestroy();
    virtual void startGame() { engine::logInfo("--->startGame"); }

    FIELDS_OF(engine::Component, GameUI, PopupUI, GameView)

protected:
    void onAwake() override;
    void onFirstFrame() override;
    void onLateFrame() override;
    void onFocus(bool gained) override;
    void onQuit() override;
    void onDestroy() override;

private:
    void OnBackGameEnable(std::optional<bool> enable);
    void OnNotifyGetFree(const std::string&, int, const std::string&) {}
    void startManagers();
    void resetDailyCounters();
    void CalculateTime();
    void OnIsLoadingCheck();
    void onBackKey();
    bool m_bPauseGame = false;
};

}
