#include "game/game.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/level_view.h"
#include "game/worldmap/island/reward_npc.h"
#include "game/worldmap/island/road_mesh_data.h"
#include "game/worldmap/island/round_item.h"
#include "game/worldmap/page/main_scene.h"
#include "game/worldmap/page/sprite_scroll_rect.h"
#include "game/worldmap/popups/extra_job_tip.h"
#include "game/worldmap/popups/frag_round_tip_controller.h"
#include "game/worldmap/popups/unlock_new_map_pop.h"
#include "game/worldmap/scenery/bg_item.h"
#include "game/worldmap/scenery/island_life.h"
#include "game/worldmap/scenery/mesh_data_asset.h"

namespace zr {

void registerWorldMap(engine::Registry& r) {
    r.add<MainScene, PBase>();
    r.add<SpriteScrollRect, engine::Component>();

    r.add<IslandItem, engine::Component>();
    r.add<RoundItem, engine::Component>();
    r.add<LevelItem, engine::Component>();
    r.add<LevelView, engine::Component>();
    r.add<RewardNpc, engine::Component>();
    r.add<RoadMeshData, engine::Asset>();

    r.add<BgItem, engine::Component>();
    r.add<MeshDataAsset, engine::Asset>();
    r.add<NPCGenarater, engine::Component>();
    r.add<ParticleActive, engine::Component>();
    r.add<SkeletonActive, engine::Component>();

    addPopup<ExtraJobTip>(r, "Prefabs/MainScene/ExtraJobTip.prefab");
    addPopup<FragRoundTipController>(r, "Prefabs/FragRoundTip.prefab");
    addPopup<UnlockNewMapPop>(r, "Prefabs/PopupWindows/PopupUnlockNewMap.prefab");
}

}
