#pragma once

#include "battle/core/BattleDefine.h"
#include "framework/scene/BaseScene.h"

namespace game::battle {

// The battle's scene. It builds the battle while it loads; the fight begins when the map's entry animation ends.
//
//     ZaveDedi::SceneMgr().LoadScene<XScene>({CombatType::Main, levelId});
//     ZaveDedi::SceneMgr().LoadScene<XScene>({CombatType::AutoChess});
class XScene final : public BaseScene {
public:
    void ConfigScene() override;
    engine::Task<> ShowTypeLoading(std::string preSceneName) override;
    void OnEnter() override;
    engine::Task<> OnLoading() override;
    void CloseTypeLoading() override;
    void OnLoadComplete() override;
    void OnExit() override;

private:
    CombatType GetCombatType() const;
    engine::Task<> LoadBattle();

    bool _hasCurtain = false;
    bool _hasFailed = false;
};

}   // namespace game::battle
