#pragma once

#include "battle/core/SystemBase.h"

namespace game::battle {

// Sets up the skills' condition logic, and prepares the HUD and the statistics when the fight begins.
class LoadBattleSystem final : public SystemBase {
public:
    engine::Task<> OnLoading() override;
    void OnBeginBattle() override;

private:
    bool CheckShowCaptainLevel() const;
};

}   // namespace game::battle
