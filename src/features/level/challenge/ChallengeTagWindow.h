#pragma once

#include "framework/define/SystemDefine.h"
#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>

namespace game {

class ChallengeTagView;

enum class ChallengeView { VirusHome = 1, PastWars, FightDay };

// The hub of the side challenges, with a card for the daily challenge and one for past wars. Only tasks open it. It is
// below the tab bar, and a tap on any tab closes it.
class ChallengeTagPresenter final : public PresenterOf<ChallengeTagView> {
public:
    void OnCreated() override;
    void Open(std::optional<ChallengeView> mode);   // opens the mode at once, if there is one
    bool TakesNewArgs() const override { return true; }
    void RefreshTagBtnState();

    void EnterDailyChallenge();
    void EnterPastWars();
};

class ChallengeTagView final : public ViewOf<ChallengeTagPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("ChallengeTagWin", UILayer::BaseWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float) override;

    void SetStates(BtnState daily, BtnState pastWars);
    void SetCounts(int attemptsLeft, int stagesPassed);

private:
    std::optional<ResourcesBar> _resBar;
};

// The hub and its two modes.
void RegisterChallenges();

}   // namespace game
