#pragma once

#include "engine/core/task/Task.h"
#include "framework/table/CfgArray.h"

#include <string_view>

namespace engine {
class UiComponent;
}

namespace game::battle {

// One captain in the HUD: the panel with his level and summon odds, and the button of his skill.
class HudCaptain {
public:
    HudCaptain(engine::UiComponent& levelPanel, engine::UiComponent& skillButton, bool isPlayer);

    void InitUpLevel();   // shows the panel, at level 1
    void ShowLevelPanel(bool isShow);
    void SetLevel(int lv, bool isLvUp);
    void UpdateUpLvCost(bool isNotFull, bool isEnough, int price);   // only the player's panel has the button

    // `weights` are those of the stars, from one star up.
    void ShowSummonProbability(int captainLevel, CfgArray<int> weights);
    void HideSummonProbability();
    void SummonProbabilityInfoAutoHide();

    void ShowCaptainSkill(bool isShow);
    void InitCaptainSkillInfo(std::string_view headIcon, std::string_view skillIcon);
    // The cool-downs are in turns; a negative `remainCd` hides the button.
    void UpdateCaptainSkillCD(int sumCd, int remainCd, bool canRelease);
    void ShowReleaseEffect();
    void ShowSilenceEffect(bool isShow);
    void ShowFrozenEffect(bool isShow);

private:
    engine::Task<> HideOddsLater();
    engine::Task<> FlashRelease();

    engine::UiComponent& _panel;
    engine::UiComponent& _button;
    bool _isPlayer;
    engine::Task<> _oddsHiding, _releaseFlash;
};

}   // namespace game::battle
