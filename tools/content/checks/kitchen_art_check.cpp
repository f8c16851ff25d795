/*
 * Checks that what one kitchen's views look up by name really exists: templates with their parts
 * and components, pictures in the food atlas, and places in the layout. The layout is read first,
 * since later steps look things up in it, and a kitchen without a readable one is not checked
 * further. Then come the room, the foods, the supply areas and the decorations. Each step sets the
 * shared `place_` before it tests anything, and a report names whatever was set last. Templates
 * are copied under one inactive object so that their insides can be searched.
 */
#include "engine/data/json.h"
#include "engine/draw/skeleton.h"
#include "engine/scene/template.h"
#include "engine/ui/collider.h"
#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/general.h"
#include "game/config/tables/kitchen.h"
#include "game/config/tables/world_rows.h"
#include "game/kitchen/views/cooking_anim_controller.h"
#include "game/kitchen/views/cooking_phases_controller.h"
#include "game/kitchen/views/dish_count_controller.h"
#include "game/kitchen/views/kitchen_art.h"
#include "game/kitchen/views/skeleton_controller.h"
#include "game/kitchen/views/tray_controller.h"
#include "game/kitchen/views/zr_area_tool_man.h"
#include "game/tutorials/fte_config.h"
#include "tools/content/tables/tables.h"

namespace content {

namespace {

using engine::concat;
using engine::toText;
using zr::AreaComponentType;

/// The art of one kitchen has what its views look for by name: templates, their parts, pictures and places.
class KitchenArtCheck {
public:
    // Both configurations are kept as plain references, so what ConfigMan loaded must outlive this
    // object, and an id that loads nothing must not get here.
    KitchenArtCheck(Report& report, const std::string& mapId)
        : report_(report),
          id_(mapId),
          data_(*zr::ConfigMan::getInstance()->loadMapDataConfig(mapId)),
          map_(*zr::ConfigMan::getInstance()->loadMapConfig(mapId)) {
        // Done before the first template is copied: the copies stay asleep only because their
        // parent is already inactive when they arrive.
        backstage_->setActive(false);
    }
    // open() leaves its copies under backstage_ and nobody removes them one by one, so they pile
    // up during a run and are cleared here.
    ~KitchenArtCheck() { engine::destroy(backstage_); }

    void run() {
        // With an empty layout_, needPlace() would report one missing place after another, so the
        // single fault from readLayout() has to do.
        if (!readLayout()) return;
        room();
        for (const auto& food : data_.foodConfigs) this->food(*food);
        for (const auto& area : map_.supplyAreas) this->area(*area);
        // The table holds the decorations of other maps too, so rows are picked by map id,
        // compared as text because id_ is one.
        for (const auto* row : zr::DecorationConfigTemplateByte::Lis())
            if (toText(row->mapId) == id_) decoration(*row);
    }

private:
    // Takes its source from place_, so a step must set that before its first test, or the fault is
    // blamed on the row before.
    void wrong(const std::string& text) { report_.error(place_, text); }

    /// A copy that never wakes; null when there is no such template.
    ObjectRef open(const std::string& path) {
        // Nothing is reported here because some callers only probe: area() tries six names, and
        // animationArt() is content with either of two.
        const auto source = engine::load<engine::Template>(path);
        return source ? engine::instantiate(source, backstage_) : nullptr;
    }
    // The result is still null after the report, so callers test it before they look inside.
    ObjectRef needTemplate(const std::string& file) {
        const ObjectRef art = open(zr::KitchenArt::prefabPath(id_, file));
        if (!art) wrong("there is no template prefab/" + file);
        return art;
    }
    // `art` must not be null. The search goes deep, so a part may move within its template but
    // must keep its name.
    void needPart(const ObjectRef& art, const std::string& file, const std::string& part) {
        if (!art->findDeep(part)) wrong(concat(file, " needs a \"", part, "\""));
    }
    // Looks at the root and not at its children. As with needTemplate(), the result can be null
    // after the report.
    template <class T>
    Ref<T> needComponent(const ObjectRef& art, const std::string& file, const char* what) {
        const auto component = art->get<T>();
        if (!component) wrong(concat(file, " needs a ", what, " on its root"));
        return component;
    }
    // Food pictures come from one atlas in the kitchen's folder; for map 3 it is "m3_atlas_food".
    // An empty text from pictureFault() means that the picture was found.
    void needPicture(const std::string& image) {
        const std::string atlas = concat(zr::KitchenArt::folder(id_), "/m", id_, "_atlas_food");
        if (const std::string fault = pictureFault(atlas, zr::KitchenArt::spriteName(image)); !fault.empty())
            wrong(fault);
    }
    // A missing place ends the test before it is read. One that exists may have more than three
    // numbers in a list, but not fewer.
    void needPlace(const zr::ZRToolData::Places& places, const char* what, const std::string& key) {
        const zr::ZRAreaToolData* place = places.find(key);
        if (!place) return wrong(concat("the layout has no ", what, " for ", key));
        if (place->localPosition.size() < 3 || place->localScale.size() < 3)
            wrong(concat("position and scale of the layout's ", what, " for ", key, " need three numbers"));
    }

    // A missing file and a text that fromJson() rejects both give one report and false. Only after
    // true may the other steps use layout_.
    bool readLayout() {
        place_ = zr::ZRAreaToolMan::layoutPath(zr::ConfigMan::getInstance()->mapIslandMap.get(id_), id_);
        const auto file = engine::load<engine::TextAsset>(place_);
        try {
            if (file) layout_ = engine::fromJson<zr::ZRToolData>(file->text);
            if (!file) wrong("a kitchen needs its layout file");
            return bool(file);
        } catch (const engine::DataError& error) {
            wrong(error.what());
            return false;
        }
    }

    void room() {
        // From here place_ serves twice: as the path to open and as the source named in the room's
        // faults.
        place_ = concat(zr::KitchenArt::folder(id_), "/map_", id_, ".prefab");
        const ObjectRef room = open(place_);
        if (!room) return wrong("a kitchen needs the template of its room");
        for (const char* part : {"CustomerParent", "EffectLayer", "DecorationParent", "CustomerRef01", "CustomerRef02",
                                 "CustomerRef03", "CustomerRef04", "CustomerOutRef01", "CustomerOutRef02"})
            needPart(room, "the room", part);
        needPart(room, "the room", layout_.cookerParentName);
        // An empty name for the parent of the progress bars is accepted and skips the test; the
        // name of the cookers' parent, one line up, is looked up in any case.
        if (!layout_.progressParentName.empty()) needPart(room, "the room", layout_.progressParentName);
        // Comes last in this method because lesson() moves place_ on to its own row; a test of the
        // room after it would name the wrong source.
        for (const auto* row : zr::FTEConfigTemplateByte::Lis()) lesson(*row, room);
    }

    /// A lesson may light a part of the room by its name.
    void lesson(const zr::FTEConfigTemplate& row, const ObjectRef& room) {
        // The row has to be unmarshalled before it can be filtered, as the level that tells its
        // map sits inside the parsed event.
        zr::FTEConfig lesson;
        lesson.unmarshal(row);
        // A level id is the map id followed by three digits: 3041 / 1000 is 3 in whole numbers, so
        // that lesson belongs to map 3.
        if (toText(lesson.initEvent->levelId / 1000) != id_) return;
        place_ = placeOf(zr::FTEConfigTemplateByte::kName, row.key);
        for (const auto& step : lesson.stepList)
            for (const auto& display : step->displayList)
                if (display->rectBindEvent && display->rectBindEvent->param1.isText())
                    needPart(room, "the room", display->rectBindEvent->param1.get<std::string>());
    }

    void food(const zr::FoodConfig& food) {
        place_ = placeOf(zr::FoodConfigTemplateByte::kName, food.id);
        for (const auto* images :
             {&food.image, &food.image2, &food.orderImage, &food.ccbOrderImage, &food.tutorialImage,
              &food.transitionImage, &food.hungPointOrderImage, &food.orderPlateImage}) {
            for (const std::string& image : *images) {
                // One list may mix both kinds: an entry ending in ".prefab" is a template and
                // needs its controller, any other is a picture in the atlas.
                if (!image.ends_with(".prefab"))
                    needPicture(image);
                else if (const ObjectRef art = needTemplate(zr::KitchenArt::spriteName(image)))
                    needComponent<zr::SkeletonController>(art, image, "SkeletonController");
            }
        }
        if (!food.cookingCCB.empty() && food.cookingCcbUpgradeId <= 0)
            wrong("\"cookingCcb\" is only shown with the upgrade that chooses among its entries");
        // A "combinePoint" is tested only together with its template; without
        // "orderCombineFoodPrefab" it is not looked at.
        if (food.orderCombineFoodPrefab.empty()) return;
        if (const ObjectRef art = needTemplate(food.orderCombineFoodPrefab); art && !food.combinePoint.empty())
            needPart(art, food.orderCombineFoodPrefab, food.combinePoint);
    }

    void area(const zr::MapSupplyConfig& area) {
        const std::string key = toText(area.areaId);
        const auto components = data_.getAreaConfigs(key);
        place_ = placeOf(zr::MapSupplyConfigTemplateByte::kName, key);
        // An area without components is passed over in silence because KitchenCheck::areas()
        // reports it. The template with the plain name is required; the variants below may be
        // missing.
        if (area.ccbName.empty() || components.empty() || !needTemplate(area.ccbName)) return;
        // The first component decides for the whole area which controller and which layout entries
        // are needed.
        const AreaComponentType type = components.front()->type;
        // Six names are tried. For "stove" they are "stove", "stove-lv1", "stove-lv2",
        // "stove-super", "stove-super-lv1" and "stove-super-lv2". Each one that exists must be
        // complete in itself.
        for (const char* boost : {"", "-super"}) {
            for (const char* level : {"", "-lv1", "-lv2"}) {
                const std::string file = concat(area.ccbName, boost, level);
                const ObjectRef art = open(zr::KitchenArt::prefabPath(id_, file));
                if (!art) continue;
                // The key leaves out the boost, so "stove-lv1" and "stove-super-lv1" in area 12
                // share the place "12-lv1".
                needPlace(layout_.areaInfo, "place", key + level);
                if (type == AreaComponentType::COOK) needPlace(layout_.areaProgressInfo, "bar", key + level);
                // A worker's area is the one kind that may do without a collider.
                if (type != AreaComponentType::ANIM) needComponent<engine::Collider2D>(art, file, "collider");

                if (type == AreaComponentType::COOK) cooker(art, file, area.areaId);
                if (type == AreaComponentType::DISH) stack(art, file, area.areaId);
                if (type == AreaComponentType::TRAY) tray(art, file);
                // The cast rests on the type test just before it: the first component was seen to
                // be an ANIM row.
                if (type == AreaComponentType::ANIM)
                    worker(art, file, static_cast<const zr::AnimComponentConfig&>(*components.front()));
            }
        }
    }

    /// The pictures of a food at all its upgrade levels; none of one that is put together at hang points.
    std::vector<std::string> picturesOf(const std::string& foodId) const {
        // An unknown food gives an empty list, so callers ask for no pictures instead of failing
        // on null.
        const auto food = data_.getFoodById(foodId);
        std::vector<std::string> names = food ? food->image : std::vector<std::string>();
        std::erase_if(names, [](const std::string& name) { return name.ends_with(".prefab"); });
        return names;
    }

    void cooker(const ObjectRef& art, const std::string& file, int areaId) {
        using Display = zr::CookingPhasesController;
        const auto display = needComponent<Display>(art, file, "CookingPhasesController");
        if (!display) return;
        if (!display->workNode) wrong(file + " needs a \"workNode\": without one the idle cooker cannot be tapped");
        // Tells whether a worker serves this cooker. Only then is a spot to stand at demanded, so
        // cookers without a worker can leave it out.
        const auto isVisited = [&](const auto& worker) {
            return std::ranges::count(worker->supplyAreaIds, toText(areaId)) > 0;
        };
        if (!display->AnimNodePosition && std::ranges::any_of(data_.animAreaConfigs, isVisited))
            wrong(file + " needs an \"AnimNodePosition\" for its worker to stand at");
        if (!display->ccbifile.empty()) needTemplate(display->ccbifile);
        // An area can have several cooker rows that share this one template, so its slots must
        // suit the first ingredient of each row's first formula.
        for (const auto& row : data_.getCookComponentsForArea(areaId)) {
            const auto formula = row->phases.empty() ? nullptr : data_.getFormulaById(toText(row->phases[0].formulaId));
            if (!formula || formula->ingredients.empty()) continue;
            if (const auto input = data_.getFoodById(formula->ingredients.front())) animationArt(*display, *input);
            for (const std::string& input : picturesOf(formula->ingredients.front())) {
                for (const auto& sprite : art->getAllInChildren<engine::SpriteRenderer>(true)) {
                    if (!sprite->name().starts_with(Display::REPLACEABLE_NAME)) continue;
                    const std::string slot = sprite->name().substr(Display::REPLACEABLE_NAME.size());  // "1_0_F"
                    // Splits "1_0_F" into "1_0" and the side "_F"; a plain "1_0" has no side. The
                    // cut is made after three characters, so both numbers in a slot's name must be
                    // single digits.
                    const std::string side = slot.ends_with("_F") || slot.ends_with("_B") ? slot.substr(3) : "";
                    // For the picture "#bun" and the slot "1_0_F" this asks for "#bun_1_0_F". A
                    // "specailPosName" takes the place of the side and is not added to it.
                    needPicture(concat(input, "_", slot.substr(0, 3),
                                       display->specailPosName.empty() ? side : display->specailPosName));
                }
            }
        }
    }

    /// What a cooker puts into its first animation slot and its first effect slot when this food goes in.
    void animationArt(const zr::CookingPhasesController& cooker, const zr::FoodConfig& input) {
        // Either name will do: the one made for the first slot, with "_0_0" at its end, or the
        // bare stem.
        const auto need = [&](const std::string& stem) {
            if (!open(stem + "_0_0") && !open(stem)) wrong("there is no template " + stem);
        };
        if (cooker.object()->findDeep("animCCB_0_0")) {
            if (input.cookingCCB.empty())
                wrong(concat("it has a slot \"animCCB_0_0\", but food ", input.id, " no art for it"));
            // All entries are tested, not just the first, because an upgrade chooses among them.
            for (const std::string& name : input.cookingCCB)
                need(zr::KitchenArt::prefabPath(id_, zr::KitchenArt::spriteName(name) + cooker.specailPosName));
        }
        // A food without an effect is fine even where the slot exists, unlike the animation slot
        // above, which must have something to show.
        if (cooker.object()->findDeep("effect_0_0") && !input.cookingEffect.empty())
            need(zr::KitchenArt::kEffectFolder + zr::KitchenArt::spriteName(input.cookingEffect.front()));
    }

    void stack(const ObjectRef& art, const std::string& file, int areaId) {
        using Display = zr::DishCountController;
        needComponent<Display>(art, file, "DishCountController");
        // front() relies on the caller, which has seen that the first component of this area is a
        // stack.
        const int food = data_.getDishComponentsForArea(areaId).front()->supplyMaterial;
        for (const auto& sprite : art->getAllInChildren<engine::SpriteRenderer>(true)) {
            const std::string& name = sprite->name();
            // The pattern for items that stay visible is tried first, then the common one. A
            // sprite that fits neither is passed over.
            const std::string_view prefix = name.starts_with(Display::DishItemAlwaysShowVarNamePattern)
                                                ? Display::DishItemAlwaysShowVarNamePattern
                                                : Display::DishItemVarNamePattern;
            if (!name.starts_with(prefix)) continue;
            // What follows the prefix in the sprite's name goes behind the picture's name: with
            // "_2" left over, "#bun" becomes "#bun_2".
            for (const std::string& picture : picturesOf(toText(food)))
                needPicture(picture + name.substr(prefix.size()));
        }
    }

    void tray(const ObjectRef& art, const std::string& file) {
        needComponent<zr::TrayController>(art, file, "TrayController");
        needPart(art, file, "scaleRoot");
        needPart(art, file, "refPos");
    }

    void worker(const ObjectRef& art, const std::string& file, const zr::AnimComponentConfig& row) {
        const auto display = needComponent<zr::CookingAnimController>(art, file, "CookingAnimController");
        if (!display || !display->ani || !display->ani->data()) return;  // the check of templates tells
        // Three moves are needed in any case; "halfAnim" raises this to five.
        std::vector moves{"aniLevel01", "aniLevel02", "aniLevel03"};
        if (row.halfAnim) moves.insert(moves.end(), {"aniLevel04", "aniLevel05"});
        for (const char* move : moves)
            if (!display->ani->data()->animation(move)) wrong(concat("the figure of ", file, " needs \"", move, "\""));
    }

    void decoration(const zr::DecorationConfigTemplate& row) {
        place_ = placeOf(zr::DecorationConfigTemplateByte::kName, row.key);
        const auto binding = data_.getMapDecorationBindConfig(row.decorationId);
        const std::vector<std::string> sources = zr::bracketList(row.srcList);
        if (sources.empty()) wrong("a decoration needs a source");
        // A decoration that hands on taps needs areas of this map as targets and, below, a
        // collider on its own template to receive the tap. Other bindings need neither.
        if (binding && binding->bindType == zr::MapDecorationBindType::ClickArea)
            for (const std::string& area : binding->bindValue)
                if (data_.getAreaConfigs(area).empty())
                    wrong(concat("it passes taps on to area ", area, ", which is not of this map"));
        for (const std::string& source : sources) {
            // The layout knows a decoration by its source up to the first dot: "plant.prefab" is
            // looked up as "plant". Without a dot the whole name is the key.
            needPlace(layout_.decorationInfo, "place", source.substr(0, source.find('.')));
            const ObjectRef art = needTemplate(source);
            if (art && binding && binding->bindType == zr::MapDecorationBindType::ClickArea)
                needComponent<engine::Collider2D>(art, source, "collider");
        }
    }

    Report& report_;
    const std::string id_;
    const zr::MapDataConfig& data_;
    const zr::MapConfig& map_;
    const ObjectRef backstage_ = engine::create("kitchen art");
    // Empty until readLayout() has succeeded.
    zr::ZRToolData layout_;
    std::string place_;  // of the row or file that is being checked
};

}

// The checker lives for this one call, so its copies are gone before the next map is checked.
void checkKitchenArt(Report& report, const std::string& mapId) { KitchenArtCheck(report, mapId).run(); }

}
