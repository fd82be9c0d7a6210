#include "features/system/settings/FacebookWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "engine/app/App.h"
#include "features/system/settings/SettingsWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"

namespace game {

namespace {

constexpr int rewardDiamonds = GameConfig::Community::FacebookAward;

}   // namespace

void FacebookPresenter::OnOpened() { View().SetAwardLab(!SimDataManager::Ins().HasSkipFacebook()); }

void FacebookPresenter::Skip(engine::Vector2 position) {
    SimDataManager& items = SimDataManager::Ins();
    if (!items.HasSkipFacebook()) {
        View().SetAwardLab(false);
        items.ChangeResItemNum(GameConfig::ItemId::Diamond, rewardDiamonds,
                               TAEvents::NewResChangeReason::ShareFacebookReward,
                               {.FlyFrom = position, .IsShowSeniorReward = true});
        items.SetSkipFacebook();
        RefreshSettingsRedDots();
    }
    engine::App::OpenUrl(LinkOf(SharePage::Community));
}

void FacebookView::OnCreated() {
    CloseOnClick("action/btn_close");
    Part("action/lab_award").SetTitle(std::to_string(rewardDiamonds));
    OnClick("action/btn_submit", [this] { Presenter().Skip(Part("action/lab_award").ToRoot()); });
}

void FacebookView::SetAwardLab(bool isShown) { Part("action/lab_award").SetVisible(isShown); }

}   // namespace game
