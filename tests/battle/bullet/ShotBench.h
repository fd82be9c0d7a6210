/*
 * Lets a test describe a shot and its bullet group as JSON fragments, fire them through a
 * CollisionSkill and look at the shots in flight. Gun and Group assemble the text, Make puts a
 * copy into the scene, and Fire or Launch hands the skill to the group and starts the volley.
 * Tests change Row between volleys and expect the next one to obey, so the skill has to keep
 * reading this same row. Shots goes through the global shot root, which lets tests on a plain
 * SkillBench use it too.
 */
#pragma once

#include "../skill/SkillBench.h"
#include "battle/bullet/GlobalShotManager.h"
#include "battle/bullet/NewBulletGroup.h"
#include "battle/bullet/ShotBase.h"
#include "battle/skill/CollisionSkill.h"
#include "engine/scene/Scene.h"
#include "tables/SkillCfg.h"

#include <string>

namespace skill_test {

// Fires hand-written templates from the middle cell, for a pirate's skill that deals 100 damage.
class ShotBench : private Cells, public SkillBench {
public:
    ShotBench() : Hero(Passive()) {
        Row.SkillType = int(ESkillType::Area);
        Row.SkillActionType = Row.TargetType = 1;
        Row.AttRange = 3;
        Row.SkillPosition = SkillPlace::NextSkill;
        // 10000 stands for the full rate, so the attack of 100 set below gives 100 damage a hit.
        Row.AttrDamage = (*this)({17, 3, 10000});
        Set(Hero, AttrType::BasicAtk, 100);
        Row.FilterCondition = (*this)({int(ETargetType::MinHP), 1});
        Skill = std::make_shared<CollisionSkill>(Row, Hero);
        Skill->nextSkillPos = MiddleCell;
    }

    // The bench keeps the template itself; the caller gets a node that belongs to the scene.
    engine::Node& Make(const std::string& json) {
        return engine::Scene::Copy(*_templates.emplace_back(engine::Template::Read(json, "test")));
    }
    // A group with one emitter that points right. Each argument is JSON that is added to that object.
    NewBulletGroup& Group(const std::string& fireBullet, const std::string& pattern = "",
                          const std::string& group = "") {
        // The group fragment follows an existing key and must start with a comma, while the other
        // two fill empty braces and must not.
        return *Make(
                    R"({"Base": "Models/BulletGroup/Shared/Single", "NewBulletGroup": {"FollowTargetDirection": false)" +
                    group + R"(}, "/Pattern": {"SpreadPattern": {)" + pattern +
                    R"(}}, "/Pattern/Emitter/Point": {"FireBullet": {)" + fireBullet + "}}}")
                    .Get<NewBulletGroup>();
    }
    // `shot` is the inside of its template.
    NewBulletGroup& Gun(const std::string& shot, int speed = 6, const std::string& pattern = "") {
        return Group(R"("Shot": {)" + shot + R"(}, "ShotSpeed": )" + std::to_string(speed), pattern);
    }
    // A failed Init leaves only this method, so the calling test runs on without a volley.
    void Fire(NewBulletGroup& group, CombatEntity* target = nullptr) {
        Skill->Target = target;
        Skill->SkillTargets.assign(target ? 1 : 0, target);
        ASSERT_TRUE(group.Init(Skill));
        Spawn(Battle(), NewBulletGroup::DoFire(group, 0));
    }
    // Returns in the frame of the launch.
    engine::Ref<ShotBase> Launch(NewBulletGroup& group, CombatEntity* target = nullptr) {
        Fire(group, target);
        WaitUntil([&] { return group.FlyingShots > 0; }, "the launch");
        // Null when the launched shot is already gone from the root.
        return Shots().empty() ? nullptr : Shots().back();
    }
    static std::vector<ShotBase*> Shots() { return GlobalShotManager::Instance().ShotRoot().AllBelow<ShotBase>(); }
    MonsterEntity& DummyAt(float x, float y = 0, int life = 1000) { return Dummy(MiddleCell + Vector3{x, y, 0}, life); }

    HeroEntity& Hero;
    SkillCfg Row{};
    std::shared_ptr<BaseSkill> Skill;

private:
    std::vector<engine::TemplatePtr> _templates;
};

// Starts with a comma because it is appended to a shot component.
inline const std::string Trigger = R"(, "CircleCollider": {"Radius": 0.1, "IsTrigger": true})";

}   // namespace skill_test
