#pragma once

#include "battle/skill/Shooter.h"

#include <string>
#include <string_view>
#include <vector>

namespace game::battle {

class NewBulletGroup;

// Fires the bullet groups of skills. Each owner has one bullet group for each skill and template, which all his casts
// reuse. The groups of owners who are gone are parked for the next owner. BattleManager owns this object.
class ShootManager final : public Shooter {
public:
    ShootManager() = default;
    ~ShootManager() override;

    engine::Task<> Shoot(std::shared_ptr<BaseSkill> skill) override;
    SkillWarning* CreateWarning(const EffectCfg& effect) override;
    void BindEffect(engine::Node& effectObject, std::shared_ptr<BaseSkill> skill) override;

    // Only BulletConfig entries that begin with "N_" are bullet groups.
    static bool CheckNewSkill(BaseSkill& skill);
    // Removes all groups, shots and markers.
    void Clear();
    int GroupCount() const { return int(_groups.size()); }   // parked ones too

private:
    struct Entry {
        int OwnerInsID = 0, SkillID = 0;
        std::string Name;
        engine::Ref<NewBulletGroup> Group;
    };

    NewBulletGroup* GetbulletGroup(const BaseSkill& skill, std::string_view name);
    static NewBulletGroup* CreateBulletGroup(std::string_view path);

    std::vector<Entry> _groups;
};

}   // namespace game::battle
