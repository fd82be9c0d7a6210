#pragma once

#include "engine/core/task/Completion.h"
#include "framework/ui/Window.h"

#include <deque>

namespace game {

class SeniorRewardView;
struct HeroCfg;

// Whether a gain is presented: HeroCfg::FirstShow.
enum class SeniorRewardShowType { None, Once, Always };

namespace ShowSeniorRewardTool {

// These take the id of a hero or of his card. Other ids are never presented.
SeniorRewardShowType ShowTypeOf(int id);

// Presents a hero on the whole screen if his row asks for it, or always. Heroes that arrive together follow one
// another. The result completes when the player has closed the window that this call opened, or at once if it opened
// none.
engine::Completion<> ShowSeniorReward(int id, bool isAlwaysShown = false);

}   // namespace ShowSeniorRewardTool

// One hero after the other; the player taps on.
class SeniorRewardPresenter final : public PresenterOf<SeniorRewardView> {
public:
    void Open(int heroId);
    void AddItem(int heroId) { _waiting.push_back(heroId); }
    void OnCloseBtnClick();

private:
    std::deque<int> _waiting;
};

class SeniorRewardView final : public ViewOf<SeniorRewardPresenter> {
public:
    void SetUIConfig() override { SetConfig("SeniorRewardWin", UILayer::SeniorRewardWin, CacheTime::Max); }
    void OnCreated() override;

    void SetView(const HeroCfg& hero);

private:
    void SetSkill(const HeroCfg& hero);
    void SetChips(const HeroCfg& hero);

    engine::UiComponent* _action = nullptr;
};

}   // namespace game
