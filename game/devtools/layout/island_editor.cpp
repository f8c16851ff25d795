/*
 * Previews an island's slots by putting a numbered face on them, and can move the second island's
 * slots to stored places. The faces made are kept in views, which the star preview and the
 * deletion work from, so faces have to be generated before stars can be shown.
 */
#include "game/devtools/layout/island_editor.h"

#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/level_view.h"
#include "game/worldmap/island/road_mesh_data.h"

namespace zr {

namespace {
constexpr int kFirstSlotOfSecondIsland = 121;
}

void IsLandEditor::fields(engine::Fields& f) {
    Component::fields(f);
    f("levels", levels)("levelTemplate", levelTemplate)("views", views)("starCount", starCount);
    f("asset", asset)("_islandItem", _islandItem);
}

void IsLandEditor::GenerateLevels() {
    DeleteAllLevel();
    _islandItem = get<IslandItem>();
    for (const Ref<LevelItem>& slot : _islandItem->levels) {
        const auto number = engine::tryParseInt(slot->object()->name());
        // Slots are recognised by a name that is a number; others get no face.
        if (!number) continue;
        const ObjectRef face = engine::instantiate(levelTemplate, slot->object());
        face->setLocalPosition({});
        face->setLocalScale(0.7f);
        const auto view = face->get<LevelView>();
        engine::logError(view ? "level view: " : "no level view: ", face->path());
        if (!view) continue;
        view->SetNumber(*number);
        views.push_back(face);
    }
}

void IsLandEditor::DeleteAllLevel() {
    // The list is emptied before the faces are destroyed, so views does not keep references to
    // them.
    for (const ObjectRef& face : std::exchange(views, {}))
        if (face) engine::destroyNow(face);
}

void IsLandEditor::Setstart() {
    for (const ObjectRef& face : views)
        if (face) face->get<LevelView>()->SetStar(starCount);
}

void IsLandEditor::SetPositioin() {
    if (!asset || !levels) return;
    int number = kFirstSlotOfSecondIsland;
    // The number goes up even when no slot has that name, so the fourth place belongs to slot 124
    // whether or not 121 to 123 exist.
    for (const engine::Vec3 place : asset->ItemLocalPos)
        if (const ObjectRef slot = levels->find(engine::toText(number++))) slot->setLocalPosition(place);
}

}
