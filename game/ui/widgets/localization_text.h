#pragma once
#include "game/prelude.h"

namespace engine {
class Text;
class WorldText;
}

namespace zr {

/// Templates hold text keys; this puts the player's language in their place, for all texts below its object. Numbers
/// stay, and what is no key becomes empty: keep it away from labels that code fills.
class UILocalizationText : public engine::Component {
public:
    std::vector<Ref<engine::Text>> uiview;

protected:
    void onFirstFrame() override;
};

/// The same for texts in the world.
class LocalizationText : public engine::Component {
public:
    std::vector<Ref<engine::WorldText>> uiview;

protected:
    void onFirstFrame() override;
};

}
