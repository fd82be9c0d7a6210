/*
 * Checks that a node from NodePool starts like its original, whatever its last user did to it. Get
 * hands out a parked node or a new copy, Release parks it, and what exceeds the pool's limit is
 * destroyed. References taken during one use must end with it, although the node's address stays
 * the same.
 */
#include "framework/pool/NodePool.h"

#include "engine/core/task/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/tween/NodeTweens.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using namespace engine;
using game::NodePool;

namespace {

class Engine : public Component {};

class NodePoolTest : public testing::Test {
protected:
    // The scales differ, 2 for the ship and 1 for its sail, so a reset that mixed up parent and
    // child would show.
    NodePoolTest() {
        original.SetLocalScale(2);
        original.Add<Engine>();
        Scene::Create("sail", &original);
    }

    Loop loop{Loop::Time::Virtual};
    Node& original = Scene::Create("ship");
    // At most two nodes stay parked. Declared after the loop and the original, so both exist
    // before the pool and outlive it.
    NodePool pool{"parked", nullptr, 2};
};

Task<> CountLater(int* count) {
    co_await Delay(100);
    ++*count;
}

}   // namespace

TEST_F(NodePoolTest, NothingOfOneUseReachesTheNext) {
    Node& ship = pool.Get(original);
    Node& sail = *ship.Child("sail");
    ship.SetShown(true);
    int lateSteps = 0;
    // Work is bound to the node, its component and its child, since each owner has a lifetime of
    // its own that Release has to end.
    for (Life* owner : std::initializer_list<Life*>{&ship, ship.Get<Engine>(), &sail})
        Spawn(*owner, CountLater(&lateSteps));
    TweenPosition(ship, {5, 0, 0}, 0.1f).OnDone([&] { ++lateSteps; });
    TweenScale(sail, 9, 0.1f).OnDone([&] { ++lateSteps; });
    ship.SetLocalScale(7);
    const Ref<Node> oldShip = ship, oldSail = sail;
    const Ref<Engine> oldEngine = ship.Get<Engine>();

    NodePool::Release(ship);
    // The same address comes back, so a plain pointer could not tell the old use from the new one;
    // a Ref can.
    ASSERT_EQ(&pool.Get(original), &ship);
    for (int frame = 0; frame < 5; ++frame) loop.Frame(0.1);

    EXPECT_EQ(lateSteps, 0);
    EXPECT_FALSE(oldShip);
    EXPECT_FALSE(oldEngine);
    // The child is the same object in both uses, so its reference stays valid, though its tasks
    // and tweens were stopped.
    EXPECT_TRUE(oldSail);
    EXPECT_EQ(ship.Position(), Vector3());
    // Neither the 7 set above nor a neutral 1, but the 2 of the original.
    EXPECT_EQ(ship.LocalScale().x, 2);
    EXPECT_EQ(sail.LocalScale().x, 1);
}

TEST_F(NodePoolTest, ReusesTheOldestAndDestroysWhatDoesNotFit) {
    // Three are in use and two may be parked, so the third one released is doomed.
    Node* ships[] = {&pool.Get(original), &pool.Get(original), &pool.Get(original)};
    for (Node* ship : ships) NodePool::Release(*ship);
    ExpectLog("dumplicate free object");
    // The second release is refused with a log line and leaves the count at two.
    EXPECT_FALSE(NodePool::Release(*ships[0]));
    EXPECT_TRUE(ships[2]->IsDoomed());
    EXPECT_EQ(pool.ParkedCount(), 2);
    EXPECT_EQ(&pool.Get(original), ships[0]);
}

TEST_F(NodePoolTest, AttachedObjectsGoBackWithTheirHostAndDestroyedOnesAreForgotten) {
    Node& host = pool.Get(original);
    // The guest hangs inside the host. Releasing the host releases the guest too, or it would turn
    // up in the host's next use.
    const Ref<Node> guest = pool.Get(original, host.Child("sail"));
    NodePool::Release(host);
    EXPECT_FALSE(guest);
    EXPECT_EQ(host.Child("sail")->ChildCount(), 0);

    Scene::DestroyNow(&pool.Get(original));
    Scene::DestroyNow(&host);
    // Nodes destroyed directly, without Release, must not linger in either count.
    EXPECT_EQ(pool.InUseCount(), 0);
    EXPECT_EQ(pool.ParkedCount(), 0);
}
