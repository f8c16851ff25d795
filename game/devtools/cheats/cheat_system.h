#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

enum class BoostType;

/// The cheat panel: a scrolling list of buttons that put the game into the state that a tester needs.
class CheatSystem : public PopupWindow::PopupWindowBase {
public:
    static constexpr int kUpToTheKey = -1;  ///< as a progress: the stars of each slot up to the one with its key

    /// Wins `progress` stars of every slot up to this display number, and goes to its island. The round is that of the
    /// last of these slots, unless the player is further already.
    static void Unlock2Level(int displayid, int progress);
    /// The same in this round, also when the player was further. Later slots keep their stars.
    static void Unlock2Level(int displayid, int progress, int round);
    static void UnloclBoost(BoostType type);  ///< until the next start; the five that it gives stay
    static engine::Routine LoadMain();

    void AddCheat(const std::string& name, Callback action);
    bool LeaveCommonui() const override { return false; }
    bool isAddWindow() const override { return false; }

    ObjectRef baseItem;  ///< copied for each row: a button with an image and a text
    ObjectRef scrollContent;
    FIELDS_OF(PopupWindowBase, baseItem, scrollContent)

protected:
    void onAwake() override;

private:
    void addJumps();
    void addBalances();
    void addFeatures();
    void addSpeeds();
    void addRestaurants();
    void addKitchenLevels();
    void addApplication();
    void destroyButton();
    void close() { Hide(); }
};

}
