#include "features/shop/market/ShopBoxDetailWindow.h"

#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "ui_common/hero/HeroLabel.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/tools/SimTools.h"

namespace game {

void ShopBoxDetailPresenter::Open(TreasureBoxType type) { View().ShowBoxPool(ShopManager::Ins().GetBoxPools(type)); }

void ShopBoxDetailView::OnCreated() {
    CloseOnClick("action/btn_close");
    CloseOnClick("btn_mask");
}

void ShopBoxDetailView::ShowBoxPool(const std::vector<BoxPoolShow>& pools) {
    auto& groups = Part<engine::List>("action/list_box_pool");
    groups.ReturnAll();
    for (const BoxPoolShow& pool : pools) FillGroup(pool, groups.TakeItem());
    groups.Scroll()->SetY(0);
}

void ShopBoxDetailView::FillGroup(const BoxPoolShow& pool, engine::UiComponent& group) {
    group.GetController("state").SetIndex(!pool.IsS);
    group.GetController("name_color").SetIndex(pool.Quality - 1);
    group.Get("text_name").SetTitle(Text(SimTools::GetQualityKey(pool.Quality)));

    auto& heroes = group.Get<engine::List>("loader_list");
    heroes.ReturnAll();
    for (const HeroCfg* hero : pool.ShowList) {
        auto& item = heroes.TakeItem();
        auto& card = item.Get<engine::UiComponent>("comp");
        HeroItemShow show = HeroTool::HeroConfig2HeroItemShow(*hero);
        show.State = EHeroShowState::Normal;
        show.Level = 1;
        HeroTool::SetHeroLabelV2(card, show, [id = hero->ID] { PopUpTools::ShowPopUp(id, false); });
        card.Get("pb").SetVisible(false);
        card.Get("text_pb").SetVisible(false);
        item.SetTitle(Text(hero->HeroName));
    }
    heroes.FitToRows();
    group.SetHeight(heroes.Y() + heroes.Height());
}

}   // namespace game
