#include "features/system/settings/FacebookWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/CommunityData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "features/system/settings/SettingsWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"

namespace game {

namespace {

constexpr int rewardDiamonds = GameConfig::Community::FacebookAward;

}   // namespace

void FacebookPresenter::OnOpened() { View().SetAwardLab(GetData<CommunityData>().HasSkipFacebook == 0); }

void FacebookPresenter::Skip(engine::Vector2 position) {
    auto& community = GetData<CommunityData>();
    if (community.HasSkipFacebook == 0) {
        View().SetAwardLab(false);
        SimDataManager::Ins().ChangeResItemNum(GameConfig::ItemId::Diamond, rewardDiamonds,
                                               TAEvents::NewResChangeReason::ShareFacebookReward,
                                               {.FlyFrom = position, .IsShowSeniorReward = true});
        community.SetSkipFacebook();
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
