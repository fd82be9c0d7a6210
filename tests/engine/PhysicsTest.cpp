/*
 * Drives the physics with a virtual-time loop and reads back what the contact hooks report.
 * Objects built by Make carry a Witness that appends to one shared string, so a test moves or
 * switches colliders, runs a frame with Step and compares the text, order included. Heard reads
 * the same string without a frame, which shows what was reported at once. Point queries, casts,
 * bodies and particles are checked in the same kind of world.
 */
#include "engine/core/Callback.h"
#include "engine/physics/Physics.h"

#include "engine/core/task/Loop.h"
#include "engine/math/Random.h"
#include "engine/physics/Body.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include <set>

using namespace engine;

namespace {

// Notes each contact hook as "self+other" or "self-other"; solid contacts use brackets.
class Witness : public Component {
public:
    // Must be set before the first contact, since Note writes through it.
    std::string* Log = nullptr;
    engine::Callback<void(Collider&)> OnEnter;
    Vector2 Point, Normal;

    void OnTriggerEnter(Collider& other) override {
        // Noted before the callback runs, so whatever the callback sets off appears after this
        // entry.
        Note("+", other);
        if (OnEnter) OnEnter(other);
    }
    void OnTriggerExit(Collider& other) override { Note("-", other); }
    void OnCollisionEnter(const Collision& collision) override {
        Note("[", collision.Other);
        Point = collision.Point;
        Normal = collision.Normal;
    }
    void OnCollisionExit(Collider& other) override { Note("]", other); }

private:
    void Note(const char* sign, const Collider& other) { *Log += Object().Name() + sign + other.Object().Name() + " "; }
};

class PhysicsTest : public testing::Test {
protected:
    // Members are initialised before this body runs, so both layer indices are ready here.
    PhysicsTest() { Physics::SetLayersMeet(bullets, monsters); }

    template <class T>
    T& Make(const char* name, int layer, Vector2 place, bool isTrigger = true) {
        Node& object = Scene::Create(name);
        object.SetLayer(layer);
        object.SetPosition(place.WithZ());
        // The witness has its log before the collider exists, so no contact can find the pointer
        // null.
        object.Add<Witness>().Log = &log;
        T& collider = object.Add<T>();
        collider.IsTrigger = isTrigger;
        return collider;
    }
    // Empties the log as it reads it, so each comparison sees only what is new.
    std::string Heard() { return std::exchange(log, {}); }
    std::string Step() {
        loop.Frame(0.02);
        return Heard();
    }
    static std::string Names(const std::vector<CastHit>& hits) {
        std::string names;
        for (const CastHit& hit : hits) names += hit.Other->Object().Name();
        return names;
    }

    // Declared before the loop so that it outlives it, as the witnesses keep a pointer to it.
    std::string log;
    Loop loop{Loop::Time::Virtual};
    const int bullets = Scene::LayerIndex("PlayerBullet"), monsters = Scene::LayerIndex("Enemy");
};

}   // namespace

TEST_F(PhysicsTest, CollidersFollowTheirObjectAndFindTheClosestPoint) {
    auto& box = Make<BoxCollider>("box", monsters, {10, 0});
    box.Size = {2, 1};
    box.Offset = {1, 0};
    // The offset scales with its sign and the size without: the centre is 10 - 2 = 8 and the width
    // 2 * 2 = 4.
    box.Object().SetLocalScale({-2, 1, 1});   // covers x 6 to 10
    EXPECT_EQ(box.ClosestPoint({0, 3}), (Vector2{6, 0.5f}));
    EXPECT_EQ(box.ClosestPoint({7, 0.25f}), (Vector2{7, 0.25f}));
    // The turn swings the offset downward too, so the box now spans y -4 to 0 around x = 10.
    box.Object().SetAngles({0, 0, 90});
    EXPECT_LT(Distance(box.ClosestPoint({10, -9}), {10, -4}), 1e-4f);

    auto& circle = Make<CircleCollider>("circle", 0, {10, -3});
    circle.Object().SetLocalScale({1, 4, 1});
    // The larger scale, 4, counts even along x: a radius of 0.5 reaches 2 units, to x = 8.
    EXPECT_EQ(circle.ClosestPoint({0, -3}), (Vector2{8, -3}));

    EXPECT_EQ(Physics::CollidersAt({10, -3}), (std::vector<Collider*>{&box, &circle}));
    box.SetEnabled(false);
    box.SetEnabled(true);
    EXPECT_EQ(Physics::CollidersAt({10, -3}), (std::vector<Collider*>{&box, &circle}));   // still oldest first
    // A radius of zero takes the circle out of the query even at its own centre.
    circle.Radius = 0;
    Scene::Destroy(&box.Object());
    EXPECT_TRUE(Physics::CollidersAt({10, -3}).empty());
}

TEST_F(PhysicsTest, AContactBeginsOnceAndEndsOnceOnLayersThatMeet) {
    // A solid box against a trigger still gives trigger hooks on both sides.
    Make<BoxCollider>("m", monsters, {}, false);
    auto& bullet = Make<CircleCollider>("b", bullets, {3, 0});
    Make<CircleCollider>("other", bullets, {3, 0});
    Make<CircleCollider>("hero", Scene::LayerIndex("Hero"), {});
    EXPECT_EQ(Step(), "");
    bullet.Object().SetPosition({0.9f, 0, 0});
    EXPECT_EQ(Step(), "m+b b+m ");
    EXPECT_EQ(Step(), "");
    bullet.Object().SetPosition({0.9f, 0.9f, 0});   // the bounds overlap, the shapes don't
    EXPECT_EQ(Step(), "m-b b-m ");
    // The box corner at (0.5, 0.5) lies 0.57 from the bullet's centre: beyond a radius of 0.5,
    // within one of 1.
    bullet.Radius = 1;
    EXPECT_EQ(Step(), "m+b b+m ");
    bullet.Object().SetLayer(0);
    EXPECT_EQ(Step(), "m-b b-m ");
    EXPECT_EQ(Physics::LayerMask(monsters), 1u << bullets);
}

TEST_F(PhysicsTest, LeavingTheWorldEndsTheContactForTheOtherSideAtOnce) {
    Make<BoxCollider>("m", monsters, {});
    auto& bullet = Make<CircleCollider>("b", bullets, {});
    Step();
    // The exit is reported inside this call, without a frame, and only to the side that stays.
    bullet.Object().SetShown(false);
    EXPECT_EQ(Heard(), "m-b ");
    bullet.Object().SetShown(true);
    EXPECT_EQ(Step(), "m+b b+m ");
    // Going off and on between two frames still ends the old contact and begins a new one.
    bullet.SetEnabled(false);
    bullet.SetEnabled(true);
    EXPECT_EQ(Step(), "m-b m+b b+m ");
    Scene::Destroy(&bullet.Object());
    EXPECT_EQ(Heard(), "m-b ");
    EXPECT_EQ(Step(), "");
    EXPECT_EQ(Physics::ColliderCount(), 1);
}

TEST_F(PhysicsTest, ABulletThatIsReusedOnItsFirstHitMissesTheSecondMonster) {
    Make<BoxCollider>("m", monsters, {});
    Make<BoxCollider>("n", monsters, {});
    Node& bullet = Make<CircleCollider>("b", bullets, {}).Object();
    // The bullet overlaps both monsters. Hiding it inside the first hook ends the contact with m
    // at once and keeps the one with n from being reported, although the bullet is shown again
    // before the hook returns.
    bullet.Get<Witness>()->OnEnter = [&](Collider&) {
        bullet.SetShown(false);
        bullet.SetPosition({50, 0, 0});
        bullet.SetShown(true);
    };
    EXPECT_EQ(Step(), "m+b b+m m-b ");
    EXPECT_EQ(Step(), "");
}

TEST_F(PhysicsTest, TheGridFindsWhatComparingEveryPairFinds) {
    Rng random(7);
    std::vector<Collider*> all;
    std::set<std::pair<Collider*, Collider*>> found, expected;
    for (int i = 0; i < 200; ++i) {
        const int layer = i % 2 ? bullets : monsters;
        // Every fifth collider goes to a far cluster around (9999, -40), the others around (12,
        // 0), so the grid must cope with distant places.
        const Vector2 place = random.InDisc() * 6 + (i % 5 == 0 ? Vector2{9999, -40} : Vector2{12, 0});
        Collider* collider = i % 3 ? static_cast<Collider*>(&Make<BoxCollider>("", layer, place))
                                   : &Make<CircleCollider>("", layer, place);
        collider->Object().SetAngles({0, 0, random.Range(0.f, 360.f)});
        // The first ten may be up to 30 wide, far larger than the rest.
        collider->Object().SetLocalScale({random.Range(0.1f, i < 10 ? 30.f : 2.f), random.Range(0.1f, 2.f), 1});
        collider->Object().Get<Witness>()->OnEnter = [&found, collider](Collider& other) {
            found.emplace(collider, &other);
        };
        all.push_back(collider);
    }
    Step();
    // Visits each pair in both orders, since each side reports through its own hook.
    for (Collider* a : all)
        for (Collider* b : all)
            if (a->Object().Layer() != b->Object().Layer() && Overlap(a->WorldShape(), b->WorldShape()))
                expected.emplace(a, b);
    // Guards against a comparison of two nearly empty sets.
    EXPECT_GT(expected.size(), 200u);
    EXPECT_EQ(found, expected);

    // Each of them ends exactly once, for the side that stays or for both.
    size_t ends = expected.size();
    random.Shuffle(all);
    // These exits are logged at once and stay in the log until the Step below returns them with
    // the rest.
    for (size_t i = 0; i < 50; ++i) all[i]->SetEnabled(false);
    // A collider that is turned off hears nothing, so its entry goes when the partner stays.
    for (const auto& [a, b] : expected) ends -= !a->Enabled() && b->Enabled();
    // When both are turned off, the first to go is still heard by the second, so one of their two
    // entries remains; a < b subtracts once per pair.
    for (const auto& [a, b] : expected) ends -= !a->Enabled() && !b->Enabled() && a < b;
    // Shapes without size overlap nothing, which ends the remaining contacts in the next step.
    for (Collider* collider : all) collider->Object().SetLocalScale(0);
    EXPECT_EQ(size_t(std::ranges::count(Step(), '-')), ends);
}

TEST_F(PhysicsTest, CastsReportHitsByDistance) {
    Make<CircleCollider>("c", monsters, {6, 0.8f});
    Make<BoxCollider>("b", monsters, {3, 0}).Object().SetAngles({0, 0, 45});
    Make<BoxCollider>("a", monsters, {0.2f, 0});
    Make<BoxCollider>("x", 0, {2, 0});
    const LayerBits mask = Physics::LayerMask(bullets);

    // The direction need not have length 1, and a negative length still reaches b ahead. The ray
    // starts inside a, hence its distance of 0.
    const auto ray = Physics::RayCastAll({}, {2, 0}, -10, mask);
    ASSERT_EQ(Names(ray), "ab");
    EXPECT_EQ(ray[0].Distance, 0);
    EXPECT_NEAR(ray[1].Point.x, 3 - std::sqrt(0.5f), 1e-4);
    EXPECT_EQ(Names(Physics::RayCastAll({}, {1, 0}, 2, mask)), "a");

    const auto box = Physics::BoxCastAll({}, {1, 1}, 0, {1, 0}, 10, mask);
    ASSERT_EQ(Names(box), "abc");
    // The box top is 0.3 below the circle's centre, so they meet sqrt(0.25 - 0.09) = 0.4 before x
    // = 6; the box's own half width takes off another 0.5.
    EXPECT_NEAR(box[2].Distance, 6 - 0.4f - 0.5f, 1e-4);   // its corner meets the circle
    EXPECT_LT(Distance(box[2].Point, {5.6f, 0.5f}), 1e-3f);
    EXPECT_EQ(Physics::BoxCast({9, 0.8f}, {0.1f, 0.1f}, 0, {-1, 0}, 20, mask)->Other->Object().Name(), "c");
    EXPECT_FALSE(Physics::BoxCast({9, 0}, {1, 1}, 0, {1, 0}, 20, mask));
}

TEST_F(PhysicsTest, ABodyFallsAndBouncesOffWhatHasNoBody) {
    auto& floor = Make<BoxCollider>("floor", monsters, {0, -1}, false);
    floor.Size = {20, 1};
    auto& ball = Make<CircleCollider>("ball", bullets, {0, 0.5f}, false);
    ball.Bounciness = 0.5f;
    Body& body = ball.Object().Add<Body>();
    body.Gravity = {0, -1};
    body.Mass = 2;
    // Divided by the mass of 2 this gives a sideways speed of 1, which the bounce keeps.
    body.AddImpulse({2, 0});
    std::string heard;
    int steps = 0;
    // The limit makes a missed contact fail the test instead of looping forever.
    for (; heard.empty() && steps < 100; ++steps) heard = Step();
    EXPECT_NEAR(steps, 50, 1);   // half a unit takes a second
    EXPECT_EQ(heard, "floor[ball ball[floor ");
    // One second of gravity 1 gives a downward speed of 1, and a bounciness of 0.5 returns half of
    // it.
    EXPECT_LT(Distance(body.Velocity, {1, 0.5f}), 0.03f);
    // Each side's normal points from the other toward itself.
    EXPECT_EQ(ball.Object().Get<Witness>()->Normal, (Vector2{0, 1}));
    EXPECT_EQ(floor.Object().Get<Witness>()->Normal, (Vector2{0, -1}));
    EXPECT_LT(Distance(ball.Object().Get<Witness>()->Point, {1, -0.5f}), 0.03f);
    EXPECT_EQ(Step(), "floor]ball ball]floor ");
    EXPECT_EQ(floor.Object().Position(), (Vector3{0, -1, 0}));
}

TEST_F(PhysicsTest, ParticlesTouchTriggers) {
    auto& trigger = Make<BoxCollider>("trigger", monsters, {2, 0});
    Make<BoxCollider>("solid", monsters, {2, 0}, false);
    Particles& spray = Scene::Create("spray").Add<Particles>();
    spray.Burst = 3;
    spray.Direction = spray.Spread = 0;
    spray.StartSpeed = 10;
    spray.Restart();
    EXPECT_TRUE(spray.Touched().empty());
    loop.Frame(0.1);
    loop.Frame(0.1);
    // A speed of 10 covers 2 units in two frames of 0.1 s, into both boxes. Only the trigger is
    // listed, and once, though three particles fly the same way.
    EXPECT_EQ(spray.Touched(), std::vector<Collider*>{&trigger});
}
