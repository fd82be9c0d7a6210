#pragma once

#include "engine/core/Completion.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <deque>

namespace game {

struct HeroCfg;

// Whether a gain is presented: HeroCfg::FirstShow.
enum class SeniorRewardShowType { None, Once, Always };

namespace ShowSeniorRewardTool {

// Presents a hero on the whole screen, if his row asks for it and he was not shown before; or always. Those that come
// together follow one another. Other ids are never presented. Over once the player has closed the window that this call
// opened; at once if it opened none.
engine::Completion<> ShowSeniorReward(int id, bool isAlwayShow = false);

}   // namespace ShowSeniorRewardTool

// One hero after the other; the player taps on. Argument: the first one's id.
class SeniorRewardPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void AddItem(int heroId) { _waiting.push_back(heroId); }
    void OnCloseBtnClick();

private:
    std::deque<int> _waiting;
};

class SeniorRewardView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("SeniorRewardWin", UILayer::SeniorRewardWin, CacheTime::Max); }
    void OnCreated() override;
    void OnClosed() override { _canClose = false; }

    void SetView(const HeroCfg& hero);

private:
    void SetSkill(const HeroCfg& hero);
    void SetChips(const HeroCfg& hero);
    engine::Task<> LetClose();   // each hero stays for at least a second

    engine::UiComponent* _action = nullptr;
    engine::Life _card;
    bool _canClose = false;
};

}   // namespace game
