#pragma once

#include "engine/core/task/Task.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace game {
namespace battle {
class CombatEntity;
class MonsterEntity;
}   // namespace battle

// A test bench for skills: `./play --skill-emulator`. It turns the game into a battle without turns or opponent, with
// one pirate and some monsters that stand still. A menu adds and removes monsters, and the skills of the one selected.
class SkillEmulatorStarter final : public engine::Component {
public:
    static SkillEmulatorStarter& Start();   // right after the game has been set up

    void OnFirst() override;
    void OnFrame() override;
    void OnGui() override;

    bool IsReady() const { return bool(_hero); }

    engine::Ref<battle::CombatEntity> CurrentEntity;
    std::string inputSkillIdText, inputMonsterIdText = "5210011";   // ids, separated by commas
    std::string boxText;                                            // the last tip

private:
    engine::Task<> OnInit();
    void CreateHero();
    battle::MonsterEntity& AddMonster(int monsterId, bool isOwn);
    std::vector<battle::MonsterEntity*> Monsters() const;

    void AddSkills();
    void RemoveSkills();
    void ClearSkills();
    void AddAllMonster();
    void RemoveMonster(int monsterId);
    void RemoveAllMonster();

    void Select(battle::CombatEntity* entity);
    void ShowAllEntity();
    void ShowEntitySkill();
    void ShowTips(std::string content);

    engine::Ref<battle::CombatEntity> _hero;
    engine::Ref<battle::MonsterEntity> _turnBlocker;   // no turn begins while a monster is on the field
    std::vector<int> _skillList;                       // added by the menu, to whichever entity
    int _monstersAdded = 0;
    float _tipsShowTime = 0;
    bool _isShowToggles = false;
};

}   // namespace game
