/*
 * Builds lasers and hit objects from short JSON templates, sets them off in a bench battle and
 * checks hits, frames and sizes. Range does the common work: At places a monster relative to the
 * muzzle, Fire wraps a shot's JSON in a bullet group and launches it, FireAgain launches that same
 * group once more, and Make builds an object that needs no firing. With the pirate's attack set to
 * Damage, a monster's loss tells how often it was hit. The expected frame counts rest on 60 frames
 * a second.
 */
#include "battle/bullet/Explosion.h"
#include "battle/bullet/NewBulletGroup.h"
#include "battle/bullet/hit/HitObjects.h"
#include "battle/bullet/hit/HitShots.h"
#include "battle/bullet/hit/ThrownBullet.h"
#include "battle/bullet/laser/HeldLasers.h"
#include "battle/bullet/laser/LaserWiring.h"
#include "battle/bullet/laser/LineLasers.h"
#include "battle/bullet/laser/ShotCollision.h"
#include "battle/core/LayerUtility.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/skill/SkillBench.h"
#include "battle/skill/SkillFactory.h"
#include "engine/scene/Scene.h"

#include <fmt/core.h>

// Lasers and hit objects, each with a small template of its own.
namespace skill_test {
namespace {

using engine::Node;
using engine::Scene;
using engine::Vector2;

constexpr int Damage = 10;
// Pieces of JSON without outer braces, to be spliced into the body of a laser component.
const std::string Held = R"("Laser": "Models/BulletGroup/Shots/HeldBeam")";
const std::string Line = R"("MainImg": ["shot_ray@left"], "OriginImg": ["shot_ray"], "TipImg": ["shot_ray"])";

int Hits(const CombatEntity& monster) { return Loss(monster) / Damage; }

// Hoot, whose beam hurts everybody, fires whatever a test gives him.
class Range : public SkillBench {
public:
    // The pirate's own AI is switched off, so the shots come from the tests alone. The skill's row
    // is modified before the skill is generated from it.
    explicit Range(ECamp camp = ECamp::Player) : Pirate(Place(camp, 0, Hoot)) {
        Pirate.SkillComponent->SetAIActive(false);
        Set(Pirate, AttrType::BasicAtk, Damage);
        Pirate.AnimatorComponent->UpdateAnimatorDir(1);
        Battle().Cards().Rows.ModifySkill(Pirate.OwnerInsID, 50402, {.Name = "AttrDamage", .Value = "17;3;10000"});
        Skill = SkillFactory::GenSkill(50402, Pirate);
    }

    // A monster whose hit point is so far from the muzzle. The strongest is the skill's first target.
    MonsterEntity& At(float x, float y = 0, int life = 1000) {
        // The hit point lies 0.1 above the position, hence the subtraction. With y = 0.1 it is the
        // position itself that is level with the muzzle.
        return Dummy(Pirate.AtkPoint() + Vector3{x, y - 0.1f, 0}, life, OtherCamp(Pirate.Camp));
    }
    Node& Make(const std::string& json, Vector3 position = {}) {
        // The templates are kept for as long as the Range lives, not just for the copying.
        Node& object = Scene::Copy(*_templates.emplace_back(engine::Template::Read(json, "test")));
        object.SetPosition(position);
        return object;
    }
    // Returns the shot in the frame in which it has appeared.
    template <class Shot = ShotBase>
    engine::Ref<Shot> Fire(const std::string& shot, float speed, int holdMs = 0) {
        // Doubled braces are fmt's way of writing single ones. Without a hold time the plain
        // bullet emitter is used, with one the expanding emitter. The tag is what Flying later
        // finds the shot by, and the group is kept for FireAgain.
        _group =
            Make(fmt::format(R"({{"Base": "Models/BulletGroup/Shared/Empty",
            "/Pattern": {{"SpreadPattern": {{"EmitterAmount": 1, "ShootDuation": {}}}}},
            "/Pattern/Emitter": {{"Base": "Models/EmitterPrefabs/{}/Emitter",
              "/Point": {{"Fire{}": {{"ShotSpeed": {}, "Shot": {{"Tag": "Tested", {}}}}}}}}}}})",
                             holdMs, holdMs ? "Expanding" : "Bullet", holdMs ? "Expanding" : "Bullet", speed, shot))
                .Get<NewBulletGroup>();
        return FireAgain<Shot>();
    }
    // Chooses the target anew before launching, so monsters that were weakened or killed since the
    // last shot change the aim. Returns null if no shot appears.
    template <class Shot = ShotBase>
    engine::Ref<Shot> FireAgain() {
        Skill->UpdateTarget();
        Skill->Target = Skill->FirstSkillTarget();
        _group->Init(Skill);
        Spawn(Battle(), NewBulletGroup::DoFire(_group, 0));
        return WaitUntil(Flying, "the shot") ? Flying()->template Get<Shot>() : nullptr;
    }
    // Takes the last of the tagged objects, or null if there is none. Callers ask again each time,
    // since a shot may vanish between two frames.
    static Node* Flying() {
        const std::vector<Node*> found = Scene::FindTag("Tested");
        return found.empty() ? nullptr : found.back();
    }
    // Checks before each frame, so a condition that already holds gives 0. One that is not met
    // gives 600, well outside the ranges the tests expect.
    int FramesUntil(const std::function<bool()>& condition) {
        int frames = 0;
        for (; frames < 600 && !condition(); ++frames) Frame();
        return frames;
    }
    int FramesToEnd() {
        return FramesUntil([] { return !Flying(); });
    }

    HeroEntity& Pirate;
    std::shared_ptr<BaseSkill> Skill;

private:
    std::vector<engine::TemplatePtr> _templates;
    engine::Ref<NewBulletGroup> _group;
};

TEST(Lasers, AHeldBeamTicksForksAndMovesOn) {
    Range game;
    // The first is the strongest and so the target. Two forks go to the next strongest, above and
    // below. The one in between is hit because it stands in the beam, and the one behind stays out
    // of it.
    MonsterEntity &first = game.At(2, 0, 3000), &above = game.At(2, 2, 2000), &below = game.At(2, -2, 1500);
    MonsterEntity &between = game.At(1, 0, 500), &aside = game.At(-2, 0, 400);
    game.Fire(R"("ShotHoldLaser": {"OtherAtkCount": 2, "LaserTotalTime": 2.2, )" + Held + "}", 3000);
    game.Step(1.2s);
    for (const MonsterEntity* monster : {&first, &above, &below, &between}) EXPECT_EQ(Hits(*monster), 3);
    EXPECT_EQ(Hits(aside), 0);

    // Out of touch, the forks stop, and the beam needs a full interval to hurt again.
    for (MonsterEntity* monster : {&first, &between}) monster->GetCollider()->SetEnabled(false);
    game.Frame();
    first.GetCollider()->SetEnabled(true);
    game.Step(0.45s);
    EXPECT_EQ(Hits(first), 3);
    EXPECT_EQ(Hits(above), 3);
    game.Step(0.1s);
    EXPECT_EQ(Hits(first), 4);
    // Of the 2.2 s, or 132 frames, 72 + 1 + 27 + 6 = 106 have gone by, which leaves 26.
    EXPECT_NEAR(game.FramesToEnd(), 26, 2);

    game.FireAgain();
    // With the other four dead, the beam has to turn to the one behind. Once that one is released
    // too, nobody is left to aim at and the beam ends at once.
    for (MonsterEntity* monster : {&first, &above, &below, &between}) monster->TakeHurt(nullptr, 9999);
    game.Step(0.6s);
    EXPECT_EQ(Hits(aside), 1);
    game.Entities().ReleaseMonster(&aside);
    EXPECT_LE(game.FramesToEnd(), 1);
}

TEST(Lasers, AStretchedBeamHurtsOnlyItsTargetAndForgetsItAfterwards) {
    Range game;
    MonsterEntity &target = game.At(2, 0.1f, 3000), &between = game.At(1, 0, 2000);
    const auto laser = game.Fire(R"("ShotHoldLaserEffect": {"LaserTotalTime": 1.2, "Laser":
        {"Name": "Beam", "ShotHoldLaserEffectData": {"LaserBody": "Body"}, "/Body": {"Scale": [1, 0.3]}}})",
                                 3000);
    game.Step(0.2s);
    const Node& body = *laser->Object().FindBelow("Body");
    // The body is stretched to the distance of 2 and keeps its height of 0.3 from the template. It
    // runs level, to the target's position; a line to the hit point, 0.1 higher, would be tilted
    // by almost 3 degrees.
    EXPECT_NEAR(body.LocalScale().x, 2, 0.01);
    EXPECT_NEAR(body.LocalScale().y, 0.3, 0.01);
    EXPECT_NEAR(TurnOf(body), 180, 0.1);
    game.FramesToEnd();
    EXPECT_EQ(Hits(target), 3);
    EXPECT_EQ(Hits(between), 0);

    // Now weaker than the one in between, the old target must not be chosen again by the reused
    // shot.
    Set(target, AttrType::HP, 100);
    game.FireAgain();
    game.Step(0.1s);
    EXPECT_EQ(Hits(between), 1);
}

TEST(Lasers, TheOpponentsSweepIsTurnedAround) {
    Range game(ECamp::Opponent);
    // The collider is 3 long and shifted by 1.5, so it reaches from the muzzle to 3 and covers
    // these distances of 2. Starting at 225 degrees, the sweep passes straight down at 270 and
    // ends before it comes to the one ahead.
    MonsterEntity &below = game.At(0, -2), &above = game.At(0, 2), &ahead = game.At(2);
    const auto laser = game.Fire(
        R"("ShotHoldBigLaser": {}, "BoxCollider": {"Size": [3, 0.2], "Offset": [1.5, 0], "IsTrigger": true})", 0);
    EXPECT_NEAR(TurnOf(laser->Object()), 225, 1.1);
    EXPECT_NEAR(game.FramesToEnd(), 90, 1);
    EXPECT_EQ(Hits(below), 1);
    EXPECT_EQ(Hits(above) + Hits(ahead), 0);
}

TEST(Lasers, ARotatingBeamGrowsThenTurnsAndStartsAfreshWhenReused) {
    Range game;
    // The beam needs 2.5 / 2.5 = 1 s to grow and then turns for 1 s at 90 degrees a second, from
    // the one ahead to the one above. The one behind is out of its reach.
    MonsterEntity &ahead = game.At(2.4f), &above = game.At(0, 2, 900), &behind = game.At(-2, 0, 900);
    auto laser = game.Fire(R"("ShotRotateLaser": {"TargetLength": 2.5, "IncreaseSpeed": 2.5, "RotateSpeed": 90,
        "RotateTime": 1}, "BoxCollider": {"Size": 0.2, "IsTrigger": true},
        "/Laser_Front": {"SpriteRenderer": {"DrawnSize": 0.2}}, "/Laser_Mid": {"SpriteRenderer": {"DrawnSize": 0.2}},
        "/Laser_Back": {"SpriteRenderer": {"DrawnSize": 0.2}})",
                           0);
    for (int launch = 1; launch <= 2; ++launch) {
        game.Step(0.5s);
        // After 0.5 s the beam is 1.25 long, short of the monster at 2.4. In the second round this
        // shows that a reused beam grows from nothing again.
        EXPECT_EQ(Hits(ahead), launch - 1);
        EXPECT_FLOAT_EQ(laser->Object().Child("Laser_Front")->LocalPosition().x, 0.1f);
        // Growing and turning take 120 frames together, of which 30 are over.
        EXPECT_NEAR(game.FramesToEnd(), 90, 3);
        EXPECT_EQ(Hits(ahead), launch);
        EXPECT_EQ(Hits(above), launch);
        laser = game.FireAgain();
    }
    EXPECT_EQ(Hits(behind), 0);
}

TEST(Lasers, AnAreaAtTheShooterWaitsUnseen) {
    Range game;
    MonsterEntity& near = game.At(1);
    const auto area = game.Fire(
        R"("ShotLaserSelf": {"DelayTime": 0.5}, "BoxCollider": {"Size": 2, "IsTrigger": true},
           "/Look": {"SpriteRenderer": "shot_beam"})",
        9);
    const auto& look = *area->Object().Child("Look")->Get<engine::SpriteRenderer>();
    EXPECT_FALSE(look.Enabled());
    // The delay of 0.5 s is 30 frames, and the hit follows right after it.
    EXPECT_NEAR(game.FramesUntil([&] { return Hits(near) == 1; }), 31, 2);
    EXPECT_TRUE(look.Enabled());
}

// Notes the frame of each collision that a laser reports, so that the time between reports can be
// measured.
class Listener : public ShotCollision {
public:
    void OnLaserCollision(const CollisionArgs&) override { Frames.push_back(engine::Clock::FrameNumber()); }
    std::vector<int64_t> Frames;
};

TEST(Lasers, ALineLaserStopsAtTheFirstBodyAndEndsWithTheFiring) {
    Range game;
    MonsterEntity &far = game.At(2.4f, 0, 2000), &near = game.At(1.4f);
    const Listener& listener = near.EntityObj->Add<Listener>();
    const auto laser = game.Fire(R"("ShotLaser": {"HitsPerSecond": 10, )" + Line + "}", 6, 1200);
    EXPECT_NEAR(game.FramesUntil([&] { return Hits(near) == 1; }), 9, 1);
    game.Step(0.6s);
    // A scale of 100 is one unit. The body's edge is 0.4 in front of its centre, so the laser ends
    // at 1.4 - 0.4 = 1.
    EXPECT_NEAR(laser->Object().Child("Main")->LocalScale().x, 100, 1);
    EXPECT_EQ(Hits(near), 2);
    EXPECT_EQ(Hits(far), 0);
    ASSERT_GE(listener.Frames.size(), 3u);
    // Collisions are reported 8 frames apart, more often than the skill hurts: the same monster
    // has taken two hits so far.
    EXPECT_EQ(listener.Frames[2] - listener.Frames[0], 16);

    near.GetCollider()->SetEnabled(false);
    game.Step(0.25s);
    // With the near one out of the way, the laser grows on to the far one and ends at 2.4 - 0.4 =
    // 2.
    EXPECT_NEAR(laser->Object().Child("Main")->LocalScale().x, 200, 1);
    // The firing lasts 1.2 s, or 72 frames, of which about 60 are over.
    EXPECT_NEAR(game.FramesToEnd(), 13, 3);
}

TEST(Lasers, AMirroredLineLaserHitsWhereItIsDrawn) {
    Range game;
    MonsterEntity &ahead = game.At(2.4f, 0, 2000), &behind = game.At(-1.4f);
    const auto laser = game.Fire(R"("ShotLaser": {)" + Line + "}", 6, 1000);
    laser->Object().SetLocalScale({-1, 1, 1});
    game.Step(0.4s);
    EXPECT_EQ(Hits(behind), 1);
    EXPECT_EQ(Hits(ahead), 0);
    // The tip lies on the side of the body that faces the shooter, 0.4 from its centre.
    EXPECT_NEAR(laser->Object().Child("Tip")->Position().x, behind.Position().x + 0.4f, 0.05);
}

TEST(Lasers, APacketHurtsOnceOrFliesOffHarmlessly) {
    Range game;
    MonsterEntity& monster = game.At(0, 2.9f);
    const std::string packet = R"("ShotLaser": {"expressionType": "packet", )" + Line + "}";
    Node& object = game.Fire(packet, 10, 100)->Object();
    game.Step(0.3s);
    // The firing has ended after 0.1 s. From then on the laser hangs below an object of its own,
    // which carries it away and must be gone as well when it ends.
    ASSERT_EQ(object.Parent()->Name(), "Packet");
    const Vector3 before = object.Position();
    game.Step(0.5s);
    // At a speed of 10, half a second makes 5 units, straight up towards where the monster was
    // aimed at.
    EXPECT_LT(Distance(object.Position(), before + Vector3{0, 5, 0}), 0.1f);
    EXPECT_LT(game.FramesToEnd(), 150);
    EXPECT_FALSE(Scene::Find("Packet"));
    EXPECT_EQ(Hits(monster), 0);

    const auto laser = game.Fire(packet, 10, 1000);
    // The reference turns empty when the laser is destroyed, so this waits for its end.
    game.FramesUntil([&] { return !laser; });
    EXPECT_EQ(Hits(monster), 1);
}

TEST(Lasers, AFollowingLaserHurtsTheWholeLineUntilItsTargetDies) {
    Range game;
    MonsterEntity &target = game.At(2, 0, 2000), &between = game.At(1), &beyond = game.At(4);
    const auto laser = game.Fire(R"("ShotLaserFollow": {)" + Line + "}", 30, 2000);
    game.Step(0.8s);
    EXPECT_EQ(Hits(target), 2);
    EXPECT_EQ(Hits(between), 2);
    // The line ends at its target: whoever stands before it is hurt as often as the target,
    // whoever stands behind it is not.
    EXPECT_EQ(Hits(beyond), 0);
    target.TakeHurt(nullptr, 9999);
    EXPECT_NEAR(game.FramesUntil([&] { return !laser->Object().Child("Main")->Shown(); }), 8, 2);
}

TEST(Lasers, AMaskedLaserHurtsOnlyThroughAShotCollision) {
    Range game;
    MonsterEntity& monster = game.At(2.4f);
    const auto laser = game.Fire(R"("ShotLaserMask": {"MainImg": ["shot_beam@left"], "MaskingSprite": "shot_ray@left",
        "HitsPerSecond": 2, "UniqueMaskId": 3})",
                                 30, 2000);
    game.Step(0.3s);
    const Node& main = *laser->Object().Child("Main");
    // One child is the mask; the others are the chunks, as many as the screen distance has whole
    // units.
    EXPECT_EQ(main.ChildCount() - 1, int(CalcObject::getMaxScreenDistance()));
    EXPECT_NEAR(main.Child("MainMask")->LocalScale().x, 200, 1);
    EXPECT_EQ(main.Child("Chunk1")->Get<engine::SpriteRenderer>()->SortingOrder, 300);
    EXPECT_EQ(Hits(monster), 0);
    // Until it has this component, the monster isn't hurt by the laser. Afterwards two hits a
    // second make two in the one second that follows.
    monster.EntityObj->Add<ShotCollision>();
    game.Step(1s);
    EXPECT_EQ(Hits(monster), 2);
}

TEST(Lasers, ATargetFlickersAndBreaksAtTheThirdCollision) {
    Range game;
    const engine::Ref<Node> crate = game.Make(R"({"Layer": "Enemy", "BoxCollider": {}, "SpriteRenderer": "shot_keg",
        "ShotCollisionDamage": {"CollisionList": ["PlayerBullet"], "DamageFlicker": true, "DamageColor": "#ff0000"}})");
    // Shot and crate both lie at the origin, so they touch at once. The shot is destroyed after
    // 0.04 s, so that each call makes one collision.
    const auto collide = [&](const std::string& extra) {
        Node& shot = game.Make(R"({"Layer": "PlayerBullet", "BoxCollider": {})" + extra + "}");
        game.Step(0.04s);
        Scene::Destroy(&shot);
    };
    // These two references are good for as long as the crate exists. After the last collision just
    // the crate's own reference may be asked.
    const auto& target = *crate->Get<ShotCollisionDamage>();
    const auto& sprite = *crate->Get<engine::SpriteRenderer>();
    const std::string damager = R"(, "DamagerBody": 4)";
    collide("");
    EXPECT_EQ(target.HP, 10);
    // Each damager takes 4 from the 10, leaving 6, then 2, and the third breaks the crate. The
    // shot without a damager took nothing.
    collide(damager);
    EXPECT_EQ(target.HP, 6);
    int redFrames = 0;
    for (int frame = 0; frame < 20; ++frame, game.Frame()) redFrames += sprite.Tint != engine::White;
    EXPECT_NEAR(redFrames, 5, 1);
    EXPECT_EQ(sprite.Tint, engine::White);
    collide(damager);
    EXPECT_TRUE(crate);
    collide(damager);
    EXPECT_FALSE(crate);
}

const std::string Area = R"("Layer": "PlayerBullet", "CircleCollider": {"Radius": 1, "IsTrigger": true})";

// Switching the collider off and on makes the entity leave and enter again without moving, for
// objects that react to an entry.
void LeaveAndComeBack(Range& game, CombatEntity& entity) {
    entity.GetCollider()->SetEnabled(false);
    game.Step(0.05s);
    entity.GetCollider()->SetEnabled(true);
    game.Step(0.05s);
}

TEST(HitObjects, ABlastHitsEverybodyOnceWhileItIsFresh) {
    Range game;
    MonsterEntity &enemy = game.At(2), &own = game.Dummy(enemy.Position(), 1000, ECamp::Player);
    for (const char* time : {"0", "0.3"}) {
        const std::string blast = "{" + Area + R"(, "ThrownBullet": {"ColliderTime": )" + time + "}}";
        game.Make(blast, enemy.Position()).Get<ThrownBullet>()->Init(game.Skill);
    }
    game.Step(0.05s);
    LeaveAndComeBack(game, enemy);
    game.Step(0.2s);
    // By now 0.05 + 0.1 + 0.2 = 0.35 s have passed, more than the longer collider time of 0.3, so
    // the newcomer must be spared.
    MonsterEntity& late = game.At(2);
    game.Step(0.1s);
    EXPECT_EQ(Hits(enemy), 1);
    EXPECT_EQ(Hits(own), 1);
    EXPECT_EQ(Hits(late), 0);
}

TEST(HitObjects, APulsingAreaHitsTheOtherCampInEachPulse) {
    Range game;
    MonsterEntity &enemy = game.At(2), &own = game.Dummy(enemy.Position(), 1000, ECamp::Player);
    const std::string area = "{" + Area + R"(, "DelayPeriodBullet": {"DelayTime": 0.5, "Times": 3, "Interval": 0.3}})";
    game.Make(area, enemy.Position()).Get<ThrownBullet>()->Init(game.Skill);
    game.Step(0.4s);
    // The looks fall at 0.4, 0.9, 1.4, 1.9 and 2.4 s. The count stays at 3 in the last one because
    // the three pulses are used up.
    for (int hits : {0, 1, 2, 3, 3}) {
        EXPECT_EQ(Hits(enemy), hits);
        game.Step(0.5s);
    }
    EXPECT_EQ(Hits(own), 0);
}

TEST(HitObjects, AMonstersHitObjectsReachPirates) {
    Range game;
    const auto ink = SkillFactory::GenSkill(52601, game.At(3));
    // Removes the buff after looking, so that the next call reports a new hit and not an old one.
    const auto wasInked = [&] {
        game.Step(0.1s);
        const bool hasBuff = game.Pirate.BuffComponent->CountBuffs(52601) > 0;
        game.Pirate.BuffComponent->RemoveBuffByID(52601);
        return hasBuff;
    };
    const Vector3 place = game.Pirate.Position();
    game.Make("{" + Area + R"(, "ThrownBullet": {}})", place).Get<ThrownBullet>()->Init(ink);
    EXPECT_TRUE(wasInked());

    auto& weapon = *game.Make("{" + Area + R"(, "MeleeWeapon": {}})", place).Get<MeleeWeapon>();
    weapon.Object().SetLayer(LayerUtility::EnemyBulletLayer());
    weapon.WeaponSkill = *ink;
    EXPECT_FALSE(wasInked());
    weapon.IsTriggered = true;
    // The pirate already stands inside the weapon's area, so he has to enter it again for the
    // trigger to count.
    LeaveAndComeBack(game, game.Pirate);
    EXPECT_TRUE(wasInked());

    Node& cloud = game.Make(R"({"Particles": {"Burst": 3}, "WuRanBullet": {}})", place);
    // Without a skill the cloud does nothing; it starts to work with Init.
    EXPECT_FALSE(wasInked());
    cloud.Get<WuRanBullet>()->Init(*ink);
    EXPECT_TRUE(wasInked());
}

TEST(HitObjects, AWiringHitsAtEachEntryWhileItIsShown) {
    Range game;
    MonsterEntity& monster = game.At(2);
    auto& wiring = *game.Make(R"({"LaserWiring": {"Target": "End"}, "/End": {},
        "/Laser_Mid": {"Layer": "PlayerBullet", "SpriteRenderer": "shot_beam", "LaserWiringBullet": {},
                       "BoxCollider": {"Size": 0.2, "IsTrigger": true}}})",
                              game.Pirate.AtkPoint())
                        .Get<LaserWiring>();
    wiring.Target = game.Make("{}", game.Pirate.AtkPoint() + Vector3{3, -2, 0});
    game.Step(0.1s);
    EXPECT_EQ(Hits(monster), 0);
    wiring.Show(*game.Skill);
    game.Step(0.5s);
    LeaveAndComeBack(game, monster);
    wiring.Hide();
    LeaveAndComeBack(game, monster);
    // One hit comes from being shown and one from the second entry. The third entry happens after
    // Hide and adds none.
    EXPECT_EQ(Hits(monster), 2);
}

TEST(HitObjects, ARepellerHasItsSizeOnlyAfterItsDelay) {
    Range game;
    Node& object =
        game.Make(R"({"CircleCollider": 1, "CircleRepelTrigger": {"EnableTrigger": true, "DelayTime": 0.2}})");
    const auto& circle = *object.Get<engine::CircleCollider>();
    // At first the collider keeps the radius of its template while it waits. Shown again, it waits
    // with a radius of 0.
    for (float whileWaiting : {1.f, 0.f}) {
        game.Step(0.1s);
        EXPECT_EQ(circle.Radius, whileWaiting);
        game.Step(0.2s);
        EXPECT_EQ(circle.Radius, 3);
        object.SetShown(false);
        object.SetShown(true);
    }
}

TEST(HitObjects, AnElementGivesItsBuffIfItNamesAnAttribute) {
    Range game;
    MonsterEntity& monster = game.At(2);
    // No attribute has the first number, so no buff comes of it. It has to go first, since the
    // buff of the second would still be counted.
    for (int attribute : {99999, int(AttrType::SlowDown)}) {
        game.Make("{" + Area + R"(, "BattleElementTrigger": )" + std::to_string(attribute) + "}", monster.Position());
        game.Step(0.1s);
        EXPECT_EQ(monster.BuffComponent->CountBuffs(BattleElementTrigger::BuffId), attribute == 99999 ? 0 : 1);
    }
}

TEST(HitObjects, AGradualShotGainsWithItsFlightTime) {
    Range game;
    Set(game.Pirate, AttrType::BasicAtk, 100);
    MonsterEntity& monster = game.At(2.5f);
    game.Fire(R"("GradualBullet": {"DmgChangeSpeed": 5000}, "CircleCollider": {"Radius": 0.1, "IsTrigger": true})", 1);
    game.Step(2.2s);
    // Contact comes at 2.5 - 0.4 - 0.1 = 2 units, after 2 s at a speed of 1. A change of 5000 adds
    // half the attack a second, so 100 becomes 200.
    EXPECT_NEAR(Loss(monster), 200, 3);
}

TEST(HitObjects, ATrapIsHarmlessInFlightAndWorksAgainWhenReused) {
    Range game;
    MonsterEntity& monster = game.At(2.4f, 0.1f);
    auto trap = game.Fire(R"("TrapBullet": {"SkillID": 9001}, "CircleCollider": {"IsTrigger": true})", 0);
    const Node* object = &trap->Object();
    for (int launch = 1; launch <= 2; ++launch) {
        game.Step(0.2s);
        // Halfway through its flight of 0.4 s the trap is 0.048 above the straight line to its
        // target.
        EXPECT_NEAR(trap->Object().Position().y - monster.Position().y, 0.5f * 2.4f * 0.2f * 0.2f, 0.02);
        EXPECT_NEAR(game.FramesToEnd(), 14, 2) << "2.4 units at 6 a second";
        game.Step(0.1s);
        EXPECT_EQ(Hits(monster), launch);
        trap = game.FireAgain();
        // The second launch brings back the same object, so anything the first flight left in it
        // would show here.
        EXPECT_EQ(&trap->Object(), object);
    }
    // Lets the launch from the end of the loop land, or its tag would be taken for that of the
    // next trap.
    game.FramesToEnd();

    game.Fire(R"("TrapBullet": {"SkillID": 9001, "ThrowTime": 1}, "CircleCollider": {"IsTrigger": true})", 0);
    // A throw time of 1 s sets the length of the flight, about 60 frames, in place of the 24 that
    // the distance would give.
    EXPECT_NEAR(game.FramesToEnd(), 62, 2);
}

TEST(HitObjects, AnAbsorbedShotCastsItsSkillAtTheScreensEdge) {
    Range game;
    MonsterEntity &target = game.At(2), &atTheEdge = game.At(6.2f);
    game.Fire(R"("ShootAesorb": {"SkillID": 9001}, "CircleCollider": {"IsTrigger": true})", 10);
    game.FramesToEnd();
    game.Step(0.1s);
    // The shot flies through its target without harm. The hit comes from the skill it casts far
    // out, where the second monster stands.
    EXPECT_EQ(Hits(target), 0);
    EXPECT_EQ(Hits(atTheEdge), 1);
}

}   // namespace
}   // namespace skill_test
