/*
 * Checks pools of scene objects and of plain tracked objects. The manager finds a pool by its
 * name, the pool grows when it runs empty, and an object is accepted back just once and only by
 * the pool it came from. Clearing the manager removes the pools but leaves the objects that are
 * still out in use.
 */
#include "game/foundation/object_pool.h"

#include "tests/support/test_engine.h"

using namespace engine;
using namespace RQObjectPool;

namespace {

TEST(ObjectPool, GrowWhenEmptyAndTakeTheirOwnObjectsBackOnce) {
    TestEngine engine;
    const Ref<Object> spark = create("spark");
    auto pools = ObjectPoolManager::getInstance();
    const Ref<PrefabPool> pool = pools->CreatePrefabPool("clicks", spark, 2, false);
    EXPECT_FALSE(pools->CreatePrefabPool("clicks", spark, 9, false));
    EXPECT_TRUE(engine.hasLogged("clicks has already exist."));

    std::vector<Ref<Object>> out;
    for (int i = 0; i < 3; ++i) out.push_back(pools->AllocationFromPool("clicks"));
    // The pool starts with 2 and the third request doubles it to 4, which leaves one object idle.
    EXPECT_EQ(pool->size(), 4);
    EXPECT_TRUE(out[2] && out[2]->isActive() && out[2] != out[0] && !out[2]->parent());
    out[0]->setLocalScale(7);
    EXPECT_TRUE(pools->RecycleFromPool("clicks", out[0]));
    // Recycling resets the scale, so the 7 does not reach the next user.
    EXPECT_TRUE(!out[0]->isActive() && out[0]->localScale() == Vec3(1, 1, 1) &&
                out[0]->parent()->name() == "Prefab Pool");
    EXPECT_FALSE(pools->RecycleFromPool("clicks", out[0]));
    EXPECT_TRUE(engine.hasLogged("[RQObjectPool]: spark is not exist in spark pool cache."));
    // The prefab itself was never handed out by the pool.
    EXPECT_FALSE(pools->RecycleFromPool("clicks", spark));
    // The object returned last is handed out first, ahead of the idle fourth one.
    EXPECT_EQ(pools->AllocationFromPool("clicks"), out[0]);

    destroyNow(out[0]);  // taken along by its scene
    EXPECT_TRUE(pools->AllocationFromPool("clicks"));

    pools->Clear();
    EXPECT_FALSE(out[1]->get<PrefabPoolObject>()->Pool());
    EXPECT_TRUE(out[1]->isActive());
    EXPECT_FALSE(pools->AllocationFromPool("clicks"));
    EXPECT_TRUE(engine.hasLogged("clicks pool does not exists."));
}

TEST(ObjectPool, TellTheirObjects) {
    TestEngine engine;
    struct Plate : Tracked, IBeforeAllocationHandler, IAfterRecycleHandler {
        int out = 0, back = 0;
        void OnBeforeAllocation(PoolBase&) override { ++out; }
        void OnAfterRecycle(PoolBase&) override { ++back; }
    };
    const auto pool = ObjectPoolManager::getInstance()->CreatePool<Plate>("plates", 0, true);
    const Ref<Plate> plate = pool->Allocation();
    EXPECT_TRUE(plate && pool->size() == 1);
    pool->Recycle(plate);
    // One call of each handler gives 1 * 10 + 1 = 11.
    EXPECT_EQ(plate->out * 10 + plate->back, 11);
}

}
