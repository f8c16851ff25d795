#include "game/worldmap/scenery/island_life.h"

#include "engine/draw/particles.h"
#include "engine/draw/skeleton.h"
#include "game/shell/resources_manager.h"
#include "game/worldmap/island/dynamic_asset.h"

namespace zr {

using engine::Skeleton;
using engine::SkeletonData;

namespace {

template <class T>
void showOnlyNearView(const engine::Object& group) {
    for (const auto& item : group.getAllInChildren<T>(true))
        item->object()->parent()->setActive(isNearView(*item->object(), 0, kSceneryMargin, 100));
}

}

void NPCGenarater::onFirstFrame() { startRoutine(dress(object()->getAllInChildren<Skeleton>())); }

engine::Routine NPCGenarater::dress(std::vector<Ref<Skeleton>> figures) {
    for (const auto& figure : figures) {
        if (figure) LoadDataBtname(figure, figure->object()->parent()->name());
        co_await engine::nextFrame();
    }
}

void NPCGenarater::LoadDataBtname(const Ref<Skeleton>& figure, const std::string& name) {
    const auto onLoaded = [self = Ref(this), figure](const Ref<SkeletonData>& data) {
        if (!self || !figure || !data) return;
        figure->setData(data);
        figure->initialize();
        self->PlayAni(figure);
    };
    for (const DesStruct& entry : description)
        if (entry.name == name) GameUtil::LoadPromise<SkeletonData>(entry.path).then(onLoaded);
}

void NPCGenarater::PlayAni(const Ref<Skeleton>& figure) {
    if (const auto all = figure->animations(); !std::ranges::count(all, ani1))
        for (const std::string& animation : all)
            engine::logError(figure->object()->parent()->name(), "   ++", animation);
    figure->set(0, ani1, false);
    figure->complete.connect(this, [this, figure](const Ref<engine::TrackEntry>& ended) {
        figure->set(0, ended->name == ani1 ? ani2 : ani1, false);
    });
}

void ParticleActive::onLateFrame() { showOnlyNearView<engine::ParticleSystem>(*object()); }

void SkeletonActive::onLateFrame() { showOnlyNearView<Skeleton>(*object()); }

}
