#pragma once

#include "battle/entity/BattleBlock.h"
#include "battle/entity/HeroEntity.h"
#include "framework/ui/Window.h"

namespace game {
struct HeroFightCfg;
}

namespace game::battle {

class PlayerEntity;
class XRoleDetailView;
struct HeroRoll;

// What a tap on one of the player's cells opens: the summon button over an empty cell, or the hero's card with the
// buttons to merge and replace him. It closes when it has done its job, and at a tap anywhere else.
class XRoleDetailPresenter final : public PresenterOf<XRoleDetailView> {
public:
    void Open(HeroEntity* hero, BattleBlock* block);   // shows whoever stands on the cell now, not `hero`
    bool TakesNewArgs() const override { return true; }
    void OnUpdate(float dt) override;
    void OnClosed() override;

    void ClickSummon();
    void OnClickReplace();
    void OnClickMerge();
    void DoGuideSummon();

private:
    PlayerEntity& Player() const;
    // Cards, bosses and merges change cells while the window is open.
    bool IsCellUnchanged() const;
    bool CanMerge() const;
    void RefreshButtons();
    void CreateHero(const HeroRoll& roll);

    BattleBlock* _battleBlock = nullptr;
    engine::Ref<engine::Life> _battleLife;   // the cell exists as long as its battle
    EntityRef _heroEntity;
    bool _isSummonMode = true;
};

class XRoleDetailView final : public ViewOf<XRoleDetailPresenter> {
public:
    // Above the banners and cut-ins, which keep coming while it is open.
    void SetUIConfig() override { SetConfig("X_RoleDetail", UILayer::TagWin, CacheTime::Once); }
    void OnCreated() override;
    void OnClosed() override;
    void OnUpdate(float dt) override;

    // The positions are in the world.
    void ShowSummon(engine::Vector3 cell);
    void ShowHero(HeroEntity& hero);
    void SetSummonPrice(int price, bool isAffordable);
    void SetHeroButtons(bool canMerge, int replacePrice, bool canReplace);

    // The tutorial calls these by name.
    engine::UiObject* GetGuideSummon() const { return &Part("HandleSummon/btn_summon"); }
    void DoGuideSummon();
    engine::UiObject* GetGuideMix() const { return &Part("handleAction/btn_merge"); }
    void DoGuideMix();

private:
    void SetMode(bool isSummon);
    void FillStages(const HeroFightCfg& fight);
    void SetSkillPage(int page, bool isAnimated);
    void MarkStage(int page);
};

}   // namespace game::battle
