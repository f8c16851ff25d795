#pragma once
#include "game/prelude.h"
#include "game/tutorials/guide/user_guid_popup.h"

namespace zr {

/// A guide of its own that darkens everything but what it lights. Places are in canvas units.
///
///     const auto guide = Spotlight{.text = "…"}.onButton(popup->StartBtn);
///     awaitTap(guide, island, [] { … });
struct Spotlight {
    std::string text;  ///< a key; "" for none
    engine::Vec2 textAt;
    std::optional<engine::Vec3> hand;  ///< none: as in the template
    bool flipsHand = false;
    std::optional<float> handAngle;

    // Both answer none when the target is missing or the guide cannot open.
    Ref<UserGuidPopup> onButton(const ObjectRef& button) const;
    Ref<UserGuidPopup> onMarker(const ObjectRef& marker) const;
    /// The same for a marker on the island, which is first brought into view when it lies at an edge or beyond.
    Ref<UserGuidPopup> onIsland(const ObjectRef& marker) const;

private:
    void shape(UserGuidPopup& guide) const;
};

/// After `wait` the player can tap the guide's hole, once, and nothing else. The tap counts while `target` lives.
void awaitTap(const Ref<UserGuidPopup>& guide, const ObjectRef& target, Callback tapped, engine::Seconds wait = 0.2);
void hideGuide(const Ref<UserGuidPopup>& guide, float delay = 0.125f);  ///< if it is still there

/// There is nothing to point at: the player goes on, and the lesson comes again on a later arrival.
void putOffLesson();

// Analytics hear of every spotlight under a number of its own.
void reportGuideShown(int id);
void reportGuideDone(int id);

}
