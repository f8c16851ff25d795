/*
 * Reads the frame as it stands and turns what looks wrong into lines of text that start with an
 * object's path or name the guide. screenFaults runs over the drawn things for texts, pictures and
 * the notch, then checks an open guide, and last hands the touch areas to checkButton, unless a
 * loading screen lies above them. Placement is compared in design pixels, which placeOf yields,
 * while minimum sizes are compared in canvas units. Flashes keeps its own memory from frame to
 * frame and relies on drawable ids. The two queries for buttons in reach use the same touch areas
 * as the button check.
 */
#include "tests/playtest/screen_check.h"

#include <regex>
#include <set>

#include "engine/draw/glyphs.h"
#include "engine/draw/screen.h"
#include "engine/draw/visible.h"
#include "engine/draw/world_text.h"
#include "engine/ui/scroll_view.h"
#include "game/config/config.h"
#include "game/config/tables/general.h"
#include "game/config/tables/world_rows.h"
#include "game/foundation/input/pointer_listener.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/hud/popup_level_target.h"
#include "game/level/page/order_frame_controller.h"
#include "game/shell/container/safe_area_ugui.h"
#include "game/shell/language_manager.h"
#include "game/shell/loading_scene.h"
#include "game/tutorials/guide/guide_layout.h"
#include "game/tutorials/guide/guide_light.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/popup/popup_window_base.h"
#include "game/worldmap/scenery/bg_item.h"
#include "tests/support/level/test_guide.h"

namespace playtest {

namespace {

using namespace engine;
using Faults = std::vector<std::string>;
using PopupWindow::PopupWindowBase;

// In canvas units, of which a screen is 1080 high
constexpr float kSmallestButton = 88;  // a fingertip
constexpr float kSmallestWords = 24;   // 16 pixels in a window 720 high; labels shrink no further
constexpr float kNotch = 100;          // from either end of a long phone

Rect wholeScreen() { return {0, 0, float(screen().width), float(screen().height)}; }

// Takes two opposite corners in either order, so that width and height never turn negative: (5, 1)
// and (2, 7) give x 2, y 1, width 3, height 6.
Rect around(Vec2 a, Vec2 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

// The graphic wins if both are set. Without a graphic the renderer is dereferenced unasked, so a
// thing must have one of the two.
const Drawable& drawableOf(const Seen& thing) {
    return thing.graphic ? static_cast<const Drawable&>(*thing.graphic) : *thing.renderer;
}

/// In design pixels.
Rect placeOf(const Seen& thing) {
    const Matrix toScreen = thing.overlay ? overlayToScreen() : worldToScreen().value_or(Matrix());
    const Object& object = *drawableOf(thing).object();
    // What has no UI rectangle becomes a point. Its center still serves isInSight, but its size of
    // zero says nothing about how large it looks; pictureOf is there for that.
    if (!object.rect()) return {toScreen.point(object.position()).x, toScreen.point(object.position()).y, 0, 0};
    // Corners 0 and 2 lie opposite each other, so two points are enough for an upright rectangle.
    const auto corners = object.rect()->worldCorners();
    return around(toScreen.point(corners[0]).xy(), toScreen.point(corners[2]).xy());
}

/// Canvas units of one of its own. A popup that still opens counts as open.
float scaleOf(const Seen& thing) {
    const Object& object = *drawableOf(thing).object();
    // The root canvas is divided out, so only the scaling between it and the object remains: an
    // object whose up is 0.005 long on a canvas with 0.01 has a scale of 0.5. Without a canvas the
    // world scale is taken as it is.
    const float canvas = thing.canvas ? thing.canvas->root()->object()->toWorld().up.length() : 1;
    return object.toWorld().up.length() / canvas;
}

// Only the middle decides: a thing that pokes into the screen or into its clip by less than half
// is passed over. The two alphas multiply, so a colour of 0.2 in a group of 0.2 comes to 0.04 and
// counts as unseen.
bool isInSight(const Seen& thing) {
    const Drawable& drawable = drawableOf(thing);
    const Matrix& space = drawable.object()->toWorld();
    const Vec2 middle = placeOf(thing).center();
    return thing.alpha * drawable.color().a > 0.05f && space.right.length() > 1e-5f && space.up.length() > 1e-5f &&
           wholeScreen().contains(middle) && (!thing.clip || thing.clip->contains(middle));
}

void addWords(std::set<std::string>& words, const std::string& text) {
    // Tags and a written-out \n are matched first so that their letters are not taken for words:
    // "<b>Play</b>\nNow" gives "play" and "now", not "nNow". Only plain letters count, so an
    // umlaut splits a word; known and shown texts are split alike, which keeps them comparable.
    static const std::regex wordOrTag(R"(<[^>]*>|\\n|[A-Za-z]{3,})");
    for (std::sregex_iterator match(text.begin(), text.end(), wordOrTag), end; match != end; ++match)
        if (match->str()[0] != '<' && match->str()[0] != '\\') words.insert(lower(match->str()));
}

/// A word on a German screen that no German text holds: somebody wrote it into a template or into code. Names are the
/// same everywhere, and the tester's tools speak English.
std::string untranslatedWord(const std::string& text) {
    // An empty result means that there is nothing to complain about, which is also the answer for
    // each other language.
    if (zr::currentLanguage() != SystemLanguage::German || zr::Config::isOpenCheatSystem()) return "";
    // Collected at the first German text and kept until the program ends, as going through three
    // tables for each text would be slow. Rows that are added later are not noticed.
    static const std::set<std::string> german = [] {
        std::set<std::string> words;
        addWords(words, "English Deutsch Français Español Português");
        for (const auto* row : zr::LocaleTemplateByte::Lis()) addWords(words, row->text);
        for (const auto* row : zr::NotificationConfigTemplateByte::Lis()) addWords(words, row->Content_German);
        for (const auto* row : zr::MapRewardConfigTemplateByte::Lis()) addWords(words, row->titleText);
        return words;
    }();
    std::set<std::string> shown;
    addWords(shown, text);
    // The set is sorted, so the word reported is the first by alphabet and not the first in the
    // text.
    const auto strange = std::ranges::find_if(shown, [](auto& word) { return !german.contains(word); });
    return strange == shown.end() ? "" : *strange;
}

/// `scale`: canvas units of a unit of its style.
void checkText(const Object& object, const std::string& text, const TextStyle& style, Vec2 box, float scale,
               Faults& faults) {
    if (text.empty()) return;
    const auto fault = [&](auto... what) { faults.push_back(concat(object.path(), ": \"", text, "\" ", what...)); };
    // Finds a placeholder left unfilled, such as "{0" or "%d", and a text that consists of nothing
    // but a name with an underscore, such as "level_title". An underscore within a sentence does
    // not match. The lookup beside it catches keys of any other shape.
    static const std::regex mark(R"(\{\d|%[ds]|^\w+_\w+$)");
    if (std::regex_search(text, mark) || zr::LocaleTemplateByte::Tem({text})) fault("shows a key or a mark");
    if (const std::string word = untranslatedWord(text); !word.empty())
        fault("is not translated: no German text holds \"", word, "\"");

    TextLayout layout;
    layout.update(text, style, box);
    // With a font size of 32 this is 8, so in a box 50 high a text may need 58. The width gets
    // just 1 for rounding.
    const float leading = 0.25f * layout.fontSize();  // the air above and below a line may stand out
    if (layout.size().x > box.x + 1 || layout.size().y > box.y + leading)
        fault("needs ", int(layout.size().x), " x ", int(layout.size().y), ", its box has ", int(box.x), " x ",
              int(box.y));
    else if (layout.cutsAWord())
        fault("is broken inside a word");
    // Uses the size that the layout arrived at, not the one the style asks for. The limit works
    // out at 23.28: a size of 40 at a scale of 0.5 is 20 high and is reported.
    if (const float height = layout.fontSize() * scale; height < kSmallestWords * 0.97f)
        fault("is only ", int(height), " high");

    // A font can consist of several faces, and one that has the letter is enough. Blanks and line
    // breaks need no glyph. The first missing letter ends the check, so a text gets one such fault
    // at most.
    const auto& faces = glyphs().facesOf(style.font);
    for (const char32_t letter : decodeUtf8(text))
        if (letter > ' ' && std::ranges::none_of(faces, [&](const FontFace* face) { return face->has(letter); }))
            return fault("has a letter that its font lacks");
}

void checkPicture(const Drawable& drawable, Faults& faults) {
    const auto* image = dynamic_cast<const Image*>(&drawable);
    const auto* renderer = dynamic_cast<const SpriteRenderer*>(&drawable);
    // Goes on only with an image or a sprite renderer that has no sprite; other drawables, such as
    // a text without a rectangle, end here.
    if (image ? bool(image->sprite()) : !renderer || renderer->sprite()) return;
    // A holder with a name says which picture belongs here, so an empty sprite is a fault whatever
    // the colour. Without a name, only an image in the default colour is reported: a tinted one
    // may be a plain panel, and a renderer without a sprite passes.
    const auto holder = drawable.get<TSLibraryVestaDynamicTexture::DynamicTextureHolder>();
    if (holder && !holder->spriteName().empty())
        faults.push_back(concat(drawable.object()->path(), ": the picture ", holder->spriteName(), " is missing"));
    else if (image && image->color() == Color())
        faults.push_back(concat(drawable.object()->path(), ": a white box without a picture"));
}

// Words come in quotes, so a text cannot be mistaken for a sprite of the same name. For drawables
// other than texts and images the result stays empty, so Flashes never sees them change.
std::string contentOf(const Drawable& drawable) {
    if (const auto* text = dynamic_cast<const Text*>(&drawable)) return concat('"', text->text(), '"');
    if (const auto* text = dynamic_cast<const WorldText*>(&drawable)) return concat('"', text->text(), '"');
    const auto* image = dynamic_cast<const Image*>(&drawable);
    if (!image) return "";
    return image->sprite() ? image->sprite()->name() : "an empty box";
}

/// The object that a tap on this one would click.
ObjectRef buttonOf(ObjectRef object) {
    // Starts with the object itself and climbs, so a label inside a button leads to the button,
    // and of nested ones the innermost wins. Null comes back for null.
    for (; object; object = object->parent())
        for (Component* component : object->components()) {
            const auto* receiver = componentCast<PointerReceiver>(component);
            if (receiver && component->enabled() && receiver->receives(PointerKind::Click)) return object;
        }
    return nullptr;
}

/// Whether anything comes of a tap. A mask has a listener too, but nobody hears it.
bool answersTaps(Component* component) {
    if (!component->enabled()) return false;
    // Controls and listeners are asked before the general case, because for them it is not enough
    // to receive clicks: a control must be able to interact, and a listener needs at least one
    // callback.
    if (const auto* control = componentCast<Control>(component)) return control->canInteract();
    if (const auto* listener = componentCast<zr::PointerListener>(component))
        return listener->OnClick || listener->OnVestaClick || listener->OnDown || listener->OnUp;
    const auto* receiver = componentCast<PointerReceiver>(component);
    return receiver && receiver->receives(PointerKind::Click);
}

// Holds for the frame it was gathered in; once things move, touchAreas has to be called again.
struct TouchArea {
    ObjectRef button;
    Rect place;  ///< around all its graphics that take touches
    float unit;  ///< design pixels of a canvas unit
    // Like the unit, taken from the first graphic found for the button. Later graphics only widen
    // the place.
    bool isClipped;

    // The first hit counts as the one on top. Null means that no UI takes a touch there.
    ObjectRef hitInTheMiddle() const {
        const auto hits = uiAt(place.center());
        return hits.empty() ? nullptr : hits[0];
    }
    /// The island's picture only sparkles.
    bool isInReach() const {
        // The hit is usually a part of the button, such as its label, so it is traced back with
        // buttonOf before the comparison. If nothing is hit this yields null, which equals no
        // button.
        return wholeScreen().contains(place.center()) && !button->get<zr::BgItem>() &&
               std::ranges::any_of(button->components(), answersTaps) && buttonOf(hitInTheMiddle()) == button;
    }
};

/// Of one popup, or of the whole screen.
std::vector<TouchArea> touchAreas(const Ref<PopupWindowBase>& popup = nullptr) {
    std::vector<TouchArea> areas;
    for (const Seen& thing : seenThings()) {
        // The graphic's own colour is not asked, so a pad that is painted clear but takes touches
        // still counts.
        if (!thing.graphic || !thing.graphic->raycast || thing.alpha <= 0) continue;
        const ObjectRef button = buttonOf(thing.graphic->object());
        // Drops graphics that belong to no button and those whose canvas group lets touches
        // through.
        if (!button || !CanvasGroup::blocks(*thing.graphic->object())) continue;
        // The nearest popup above the button has to be the wanted one, so a popup nested in
        // another keeps its buttons to itself.
        if (popup && button->getInParents<PopupWindowBase>() != popup) continue;
        const Rect place = placeOf(thing);
        if (place.width < 1 || place.height < 1) continue;  // scaled away
        // Several graphics of one button grow into one area: x from 0 to 50 and x from 40 to 100
        // become 0 to 100. Without this an icon and its frame would be judged as two buttons.
        if (const auto known = std::ranges::find(areas, button, &TouchArea::button); known != areas.end())
            known->place = known->place.united(place);
        else
            areas.push_back({button, place, thing.canvas->root()->scaleFactor(),
                             thing.clip && !thing.clip->contains(place.center())});
    }
    return areas;
}

// Reaching into the strip at either end is enough: a place that starts at 99 lies under it, one
// that starts at 100 does not. On other devices the answer is false.
bool isUnderNotch(const Rect& place) {
    return zr::SafeAreaUGUI::IsIphoneXSeries() && (place.x < kNotch || place.right() > wholeScreen().width - kNotch);
}

/// A small box around words, such as a counter.
bool isPlate(const Drawable& drawable, const Rect& place) {
    // The limit of a quarter of the screen keeps wide backgrounds out, which may run to the edge.
    // Only direct children are searched for words.
    const auto* image = dynamic_cast<const Image*>(&drawable);
    return image && image->type == Image::Type::Sliced && place.width < wholeScreen().width / 4 &&
           std::ranges::any_of(drawable.object()->children(),
                               [](const ObjectRef& part) { return bool(part->get<Text>()); });
}

/// Where the words themselves are, which may fill only a part of their box.
Rect placeOfWords(const Seen& thing, const Text& text) {
    Rect place = placeOf(thing);
    const Vec2 box = text.object()->rect()->size();
    TextLayout layout;
    layout.update(text.text(), text.style(), box);
    // The layout is measured in units of the box, so its share of the box is applied to the place
    // on the screen: words 50 wide in a box of 200 that covers 400 pixels are 100 wide. The box
    // must have a width, or this divides by zero.
    const float width = layout.size().x / box.x * place.width;
    // The alignments come in rows of three, so the remainder is the column. In the example 300
    // pixels are left over; centered words move by 150, right-aligned ones by all 300. The height
    // stays that of the box, since isUnderNotch looks at x only.
    place.x += (place.width - width) * float(int(text.style().align) % 3) / 2;  // left, middle, right
    place.width = width;
    return place;
}

void checkButton(const TouchArea& area, Faults& faults) {
    const Rect& place = area.place;
    const Rect all = wholeScreen();
    const auto fault = [&](auto... what) { faults.push_back(concat(area.button->path(), ": the button ", what...)); };
    // What fills more than half of the screen has neither its size nor its cover checked, since it
    // is meant to lie behind other things.
    if (place.width * place.height > all.width * all.height / 2) return;  // "tap anywhere"
    // The shorter side decides: 120 pixels at 1.5 pixels a unit are 80 units, which is too small
    // even if the other side is long.
    if (std::min(place.width, place.height) / area.unit < kSmallestButton - 0.5f)
        fault("is only ", int(place.width / area.unit), " x ", int(place.height / area.unit));
    // Scrolled out of its window, so its place says nothing. Its size has been judged above all
    // the same.
    if (area.isClipped) return;

    // What scrolls can be pulled out from under the notch or back onto the screen, so neither is a
    // fault for it.
    const bool scrolls = bool(area.button->getInParents<ScrollView>());
    if (!scrolls && isUnderNotch(place)) fault("lies under the notch");
    // One pixel is allowed for rounding. The return holds for scrolling buttons too, because what
    // covers them means little while they are partly outside.
    if (place.x < -1 || place.y < -1 || place.right() > all.width + 1 || place.top() > all.height + 1) {
        if (!scrolls) fault("is off the screen");
        return;
    }
    const ObjectRef hit = area.hitInTheMiddle();
    if (!hit) return fault("takes no touches");
    if (hit->get<zr::PopupLevelTarget>()) return;  // it shields the page like a popup
    // A scrolling button may slide below something outside its own scroll view. If the thing above
    // it is in the same view, it scrolls along and covers the button for good, so that is
    // reported.
    const bool passesUnder = scrolls && hit->getInParents<ScrollView>() !=
                                            area.button->getInParents<ScrollView>();  // the HUD, as the map moves
    if (buttonOf(hit) != area.button && !passesUnder) fault("is covered by ", hit->path());
}

/// In design pixels, also for what is no UI rectangle.
Rect pictureOf(const Seen& thing) {
    if (!thing.renderer) return placeOf(thing);
    const Rect bounds = thing.renderer->bounds();
    const Matrix toScreen = worldToScreen().value_or(Matrix());
    return around(toScreen.point(bounds.position()).xy(), toScreen.point({bounds.right(), bounds.top()}).xy());
}

/// The opening in a guide's dark layer, in design pixels.
struct Light {
    explicit Light(zr::UserGuidPopup& guide) {
        auto& mask = *guide.unmask;
        const Matrix toScreen = worldToScreen().value_or(Matrix());
        // Vertices 4 to 7 form the inner edge of the mask, of which 4 and 6 are opposite corners.
        // checkGuide reads the same two.
        const auto corner = [&](size_t i) { return toScreen.point(mask.object()->toWorld(mask.Vertices()[i])).xy(); };
        place = around(corner(4), corner(6));
        const float border = mask.UseBorder()
                                 ? mask.Shape()->border.left * mask.Size() * mask.canvas()->root()->scaleFactor()
                                 : place.width;
        // The radius can be no more than half the shorter side. Without a border the width stands
        // in, so this limit always applies: a square opening becomes a circle, and one of 100 x 60
        // gets round ends with a radius of 30.
        radius = std::min({border, place.width / 2, place.height / 2});
    }
    bool contains(Vec2 point) const {
        // The core is the opening shrunk by the radius, and a point is inside if it is no further
        // than the radius from it. For 100 x 60 with a radius of 10 the core reaches 40 and 20
        // from the middle: an offset of (50, 0) is just inside, (48, 28) is 11.3 away and outside.
        const Vec2 core = place.size() / 2 - Vec2(radius, radius), off = point - place.center();
        return Vec2(std::max(std::abs(off.x) - core.x, 0.f), std::max(std::abs(off.y) - core.y, 0.f)).length() <=
               radius;
    }
    float shareOf(const Rect& thing) const {
        // Tests a grid of 21 x 21 points, edges included, so 441 in all; 300 lit ones give 0.68.
        constexpr int kSteps = 20;
        int lit = 0;
        for (int x = 0; x <= kSteps; ++x)
            for (int y = 0; y <= kSteps; ++y)
                lit += contains(thing.position() + thing.size() * Vec2(float(x), float(y)) / kSteps);
        return float(lit) / ((kSteps + 1) * (kSteps + 1));
    }

    Rect place;
    float radius;
};

/// What a light is about lies in its middle and is mostly lit; the rest is the ground below it, or a neighbour.
void checkLight(zr::UserGuidPopup& guide, Faults& faults) {
    const Light light(guide);
    Faults cut;
    Ref<PopupWindowBase> popup = PopupWindowBase::getTopWindow();
    for (const Seen& thing : std::vector(seenThings())) {
        const Drawable& drawable = drawableOf(thing);
        const auto owner = drawable.object()->getInParents<PopupWindowBase>();
        // Relies on the list being ordered from back to front. The popup is forgotten after its
        // first part, or each further part would wipe out the faults found within the popup
        // itself.
        if (owner && owner == popup) {
            cut.clear();  // it hides all that came before
            popup = nullptr;
        }
        const auto* image = dynamic_cast<const Image*>(&drawable);
        const bool isPicture = image || dynamic_cast<const SpriteRenderer*>(&drawable);
        const bool isGlow = drawable.color().a < 0.8f;
        if (!isPicture || isGlow || !isInSight(thing) || owner == &guide) continue;
        const Rect place = pictureOf(thing);
        // A bar is judged even if the middle of the light misses it, and from a smaller share on,
        // as it is long and thin.
        const bool isBar = image && image->type == Image::Type::Filled;
        if (!isBar && !place.contains(light.place.center())) continue;
        const float share = light.shareOf(place);
        // In between lies what the light is about but cuts off: a picture lit to 70 % is reported,
        // one at 50 % passes as ground or neighbour, one at 95 % as fully shown. For a bar the
        // range starts at 50 %.
        if (share > (isBar ? 0.5f : 0.66f) && share < 0.92f)
            cut.push_back(concat("the guide lights only ", int(share * 100), " % of ", drawable.object()->path()));
    }
    faults.insert(faults.end(), cut.begin(), cut.end());
}

/// Who reads a tip looks for what it speaks of.
void checkTipInKitchen(const std::function<Rect(const Rect& world)>& inGuide, const Rect& tip, Faults& faults) {
    const auto check = [&](const Object& thing, const Rect& world) {
        const Rect place = inGuide(world);
        // Measured against the thing and not the tip: if 20 x 50 of a thing of 100 x 50 lie under
        // the tip, the share is 0.2. Up to a tenth is let through.
        if (const float share = zr::overlapArea(tip, place) / (place.width * place.height); share > 0.1f)
            faults.push_back(concat("the guide's tip covers ", int(share * 100), " % of ", thing.path()));
    };
    for (const auto& order : findAll<zr::OrderFrameController>()) check(*order->object(), order->foodFrameSR->bounds());
    const auto board = findFirst<zr::Map>();
    // Without a board the list is empty and only the orders count. Areas that have no view or no
    // pictures are skipped.
    for (const zr::MapSupplyArea* area : board ? board->areas : zr::AreaList()) {
        const ObjectRef tool = zr::ZRAreaView::of(*area)->getViewRect();
        if (const auto pictures = tool ? zr::picturesOf(tool) : std::nullopt) check(*tool, *pictures);
    }
}

void checkGuide(zr::UserGuidPopup& guide, Faults& faults) {
    const Rect all = guide.object()->rect()->rect();
    const ObjectRef ring = guide._newGuideCircle->circle;
    if (ring->isActive()) {
        const auto corners = ring->rect()->worldCorners();
        const Rect place = around(guide.object()->toLocal(corners[0]).xy(), guide.object()->toLocal(corners[2]).xy());
        // A ring fully inside overlaps with its whole area; the missing thousandth absorbs
        // rounding.
        if (zr::overlapArea(all, place) < 0.999f * place.width * place.height)
            faults.push_back("the guide's ring is off the screen");
    }
    if (guide.unmask->isActiveAndEnabled() && guide.clippingLayerEnable()) checkLight(guide, faults);
    const auto inGuide = [&](Vec3 world) { return guide.object()->toLocal(world).xy(); };
    const ObjectRef box = guide.des->find("box");
    if (box->isActive()) {
        const auto corners = box->rect()->worldCorners();
        const Rect tip = around(inGuide(corners[0]), inGuide(corners[2]));
        const auto& mask = guide.unmask->Vertices();
        // The union grows beyond the guide's rectangle exactly when the tip sticks out of it.
        if (all.united(tip) != all) faults.push_back("the guide's tip is off the screen");
        if (zr::overlapArea(tip, around(mask[4], mask[6])) > 0) faults.push_back("the guide's tip covers its target");
        const auto place = [&](const Rect& world) {
            return around(inGuide(world.position()), inGuide(Vec2(world.right(), world.top())));
        };
        // An open popup lies above the kitchen, so what the tip covers there is of no interest.
        if (!PopupWindowBase::getTopWindow()) checkTipInKitchen(place, tip, faults);
    }
    if (!guide.handTip->isActive()) return;
    const ObjectRef hand = guide.handTip->findDeep("hand");
    // The right end of the hand, at the height of its pivot, stands for the whole hand.
    if (!all.contains(inGuide(hand->toWorld({hand->rect()->rect().right(), 0}))))
        faults.push_back("the guide's hand is off the screen");
}

/// Mostly the one that opened last; a help page or a notice may lie above it.
Ref<PopupWindowBase> frontPopup() {
    // Asks what lies in the middle of the screen, since the window that opened last need not be on
    // top. The guide is no answer, as it lies over the popup it explains. Null means that no popup
    // is open, and touchAreas then takes the whole screen.
    const auto hits = uiAt(wholeScreen().center());
    const auto popup = hits.empty() ? nullptr : hits[0]->getInParents<PopupWindowBase>();
    return popup && popup != TestGuide::find() ? popup : PopupWindowBase::getTopWindow();
}

}

std::vector<std::string> screenFaults() {
    Faults faults;
    for (const Seen& thing : std::vector(seenThings())) {
        if (!isInSight(thing)) continue;
        const Drawable& drawable = drawableOf(thing);
        const Object& object = *drawable.object();
        if (const auto* text = dynamic_cast<const Text*>(&drawable); text && object.rect()) {
            checkText(object, text->text(), text->style(), object.rect()->size(), scaleOf(thing), faults);
            // Measures the words and not their box, which may reach under the notch while the
            // words stay clear of it.
            if (!text->text().empty() && !object.getInParents<ScrollView>() && isUnderNotch(placeOfWords(thing, *text)))
                faults.push_back(concat(object.path(), ": \"", text->text(), "\" lies under the notch"));
        } else if (const auto* inWorld = dynamic_cast<const WorldText*>(&drawable))
            checkText(object, inWorld->text(), inWorld->style, inWorld->box * 100, scaleOf(thing), faults);
        else
            checkPicture(drawable, faults);
        if (object.rect() && !object.getInParents<ScrollView>() && isPlate(drawable, placeOf(thing)) &&
            isUnderNotch(placeOf(thing)))
            faults.push_back(concat(object.path(), " lies under the notch"));
    }
    if (const auto guide = TestGuide::find()) checkGuide(*guide, faults);
    if (*zr::LoadingScene::IsLoading) return faults;  // its screen is there to cover the buttons
    if (find("PopupLoginLoading")) return faults;     // a running sign-in covers them too
    // While the guide darkens the screen only its own buttons can be meant; otherwise those of the
    // popup in front, or all if there is none.
    for (const TouchArea& area : touchAreas(TestGuide::isDark() ? TestGuide::find() : frontPopup()))
        checkButton(area, faults);
    return faults;
}

std::vector<std::string> Flashes::look() {
    Faults faults;
    const bool ticked =
        std::exchange(second_, engine::clock().utcMilliseconds / 1000) != second_;  // countdowns change, too
    // Built anew for each frame, so what goes out of sight is forgotten and counts as new when it
    // returns.
    std::map<int, std::optional<std::string>> seen;
    for (const Seen& thing : seenThings()) {
        const Drawable& drawable = drawableOf(thing);
        if (!isInSight(thing) || drawable.get<zr::BgItem>()) continue;  // the island's pictures come as they load
        const auto before = seen_.find(drawable.id());
        // This creates an empty entry, which stands for a thing that has stayed. Only a first
        // appearance fills it, so just the second frame is compared: "key_a" is stored in frame 1,
        // "Play" in frame 2 is a fault, and from frame 3 on changes are free, as counters need
        // them.
        std::optional<std::string>& shown = seen[drawable.id()];
        if (before == seen_.end())
            shown = contentOf(drawable);
        else if (before->second && before->second != contentOf(drawable) && !ticked && !*zr::LoadingScene::IsLoading)
            faults.push_back(
                concat(drawable.object()->path(), ": ", *before->second, " flashes up before ", contentOf(drawable)));
    }
    seen_ = std::move(seen);
    return faults;
}

// The event system is asked first, because without one no touch is delivered and there is nothing
// to gather.
bool isAnyButtonInReach() { return EventSystem::current() && std::ranges::any_of(touchAreas(), &TouchArea::isInReach); }

// The point given is the one whose hit isInReach has just tested, so a tap there lands on the
// button, as long as nothing moves in between.
std::vector<std::pair<ObjectRef, Vec2>> buttonsInReach() {
    std::vector<std::pair<ObjectRef, Vec2>> buttons;
    if (!EventSystem::current()) return buttons;
    for (const TouchArea& area : touchAreas())
        if (area.isInReach()) buttons.emplace_back(area.button, area.place.center());
    return buttons;
}

}
