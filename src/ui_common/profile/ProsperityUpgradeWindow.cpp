#include "ui_common/profile/ProsperityUpgradeWindow.h"

#include "data/analytics/TAEvents.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/List.h"
#include "engine/ui/Transition.h"
#include "framework/ZaveDedi.h"
#include "framework/language/LanguageManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"
#include "tables/PlayerExpCfg.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/rewards/RewardTools.h"

namespace game {

void PayLevels(int oldLevel, int newLevel, bool isShown) {
    RewardMap rewards;
    for (int level = oldLevel + 1; level <= newLevel; ++level) {
        const auto* row = TableManager::Ins().GetTableData<PlayerExpCfg>(level);
        if (!row) continue;
        for (const auto& reward : row->Reward) AddIntDic(rewards, reward[0], reward[1]);
    }
    RewardTools::ReceiveCommonItemDict(rewards, TAEvents::NewResChangeReason::ProsperityUpgrade);
    if (isShown) ZaveDedi::UIMgr().ShowWindow<ProsperityUpgradePresenter>({newLevel, rewards});
}

void ProsperityUpgradePresenter::OnOpened(const engine::Args& args) {
    View<ProsperityUpgradeView>().SetView(args.at(0).Get<int>().value_or(1),
                                          args.at(1).Get<RewardMap>().value_or(RewardMap()));
    SoundManager::Ins().PlayEft(SoundNameDefine::CityLevelUp);
}

void ProsperityUpgradePresenter::OnClosed() {
    if (auto* city = ZaveDedi::UIMgr().GetWindow<CityPresenter>()) city->RefreshAllBtn();
}

void ProsperityUpgradeView::OnCreated() {
    Content()->Get<engine::Button>("btn_mask").SetClick([this] {
        if (_isOpen) ZaveDedi::UIMgr().HideWindow<ProsperityUpgradePresenter>();
    });
}

void ProsperityUpgradeView::SetView(int level, const RewardMap& rewards) {
    auto& panel = Content()->Get<engine::UiComponent>("ActMain");
    const std::string title = LanguageManager::Ins().GetString("PROSPERITY_LEVEL_UP_SUCCESS");
    panel.Get("text_title").SetTitle(engine::Format(title, level));
    panel.Get("text_level").SetTitle(std::to_string(level));
    auto& list = panel.Get<engine::List>("list_reward");
    list.ReturnAll();
    for (const auto& [id, count] : rewards)
        RewardTools::SetRewardLabel(list.TakeItem(), RewardTools::GetRewardShowById(id, count), true);
    _isOpen = false;
    panel.GetTransition("open").Play([this] { _isOpen = true; });
}

}   // namespace game
