#pragma once

#include "engine/math/Random.h"
#include "framework/ui/Window.h"

#include <string>

namespace game {
struct XMonsterCfg;
}

namespace game::battle {

class XBossInfoView;

// Announces the coming boss: portraits roll and stop on him, he is explained, and then he flies into the HUD. The
// window stays open with its content hidden, and a tap on the HUD's icon shows it again.
class XBossInfoPresenter final : public PresenterOf<XBossInfoView> {
public:
    void RandomBoss(const XMonsterCfg& boss, int bossWave);
};

class XBossInfoView final : public ViewOf<XBossInfoPresenter> {
public:
    void SetUIConfig() override { SetConfig("X_BossInfo", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnUpdate(float dt) override;

    void SetBossInfo(std::string_view portrait, std::string_view title, std::string_view name, std::string_view text);
    void RandomBoss(std::string portrait, std::string name);
    void ShowBossInfo();

    // The tutorial calls these by name.
    engine::UiObject* GetGuideBoss() const { return &Part("stage/guide_graph"); }
    void OnGuideBoss();

private:
    engine::Task<> Roll(std::string portrait, std::string name);
    engine::Task<> PlayRandomIconAnimation();
    engine::Task<> WaitForReading();
    engine::Task<> FlyToHud(std::string portrait);

    bool _animFinished = false;
    std::string _portrait;   // of the boss it has announced. When he comes back, nothing rolls
    engine::Rng _random = engine::Rng::ForEffects();
};

}   // namespace game::battle
