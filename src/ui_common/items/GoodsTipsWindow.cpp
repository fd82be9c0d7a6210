#include "ui_common/items/GoodsTipsWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "engine/core/Callback.h"
#include "engine/input/Input.h"
#include "engine/math/Numbers.h"
#include "engine/ui/UiRoot.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace game {

namespace {

constexpr std::string_view sale = TAEvents::NewResChangeReason::ResourcesSell;

engine::Vector2 TapPlace() { return CommonTools::ScreenPosToUIScreenPos(engine::Input::PointerPosition()); }

int PriceOf(const ItemsCfg& item, int count) { return engine::ToInt(std::ceil(item.SalePrice * float(count))); }

}   // namespace

void GoodsTipsPresenter::Open(const ItemsStruct& items, engine::Callback<void()> onSold) {
    _callback = std::move(onSold);
    _cfg = FindRow<ItemsCfg>(items.Id);
    if (!_cfg) return Close();
    _held = items.Num;
    _curCount = std::max(1, _held / 2);
    View().RefreshView(*_cfg);
    OnCountChanged(0);
}

void GoodsTipsPresenter::OnCountChanged(int change) {
    _curCount = std::max(1, std::min(_curCount + change, _held));
    View().SetNumbers(_curCount, PriceOf(*_cfg, _curCount), _curCount > 1, _curCount < _held);
}

void GoodsTipsPresenter::Sell() {
    Close();
    SimDataManager& items = SimDataManager::Ins();
    // There may be fewer by now than when the window opened.
    const int count = std::min(_curCount, items.GetResItemNum(_cfg->ID));
    if (count < 1) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::ResourcesForSale);
    items.ConsumeResItemList({{.Config = _cfg, .Id = _cfg->ID, .Num = count}}, sale);
    items.ChangeResItemNum(GameConfig::ItemId::Gold, PriceOf(*_cfg, count), sale, {.FlyFrom = TapPlace()});
    if (_callback) _callback();
}

void GoodsTipsView::OnCreated() {
    CloseOnClick("btn_mask");
    OnClick("item_desc/btn_can_add", &GoodsTipsPresenter::OnCountChanged, 1);
    OnClick("item_desc/btn_minus", &GoodsTipsPresenter::OnCountChanged, -1);
    OnClick("item_desc/btn_submit", &GoodsTipsPresenter::Sell);
    _body = &Part<engine::UiComponent>("item_desc");
    _body->SetVisible(false);
}

void GoodsTipsView::RefreshView(const ItemsCfg& item) {
    _body->Get("title_top").SetTitle(Text(item.NameKey));
    _body->Get("title_desc").SetTitle(SimTools::GetItemTips(item));
    _body->Get("icon").SetIcon(PathDF::Common + item.Icon);

    const engine::UiRoot& root = engine::UiRoot::Get();
    const engine::Vector2 tap = TapPlace();
    _body->SetPosition(std::clamp(tap.x - 200, 10.0f, root.Width() - _body->Width() - 10),
                       std::clamp(tap.y + 50, 10.0f, root.Height() - _body->Height() - 10));
    _body->SetVisible(true);
}

void GoodsTipsView::SetNumbers(int count, int price, bool canTakeLess, bool canTakeMore) {
    _body->Get("title_quantity").SetTitle(std::to_string(count));
    _body->Get("btn_submit").SetTitle(std::to_string(price));
    _body->GetController("canMinus").SetIndex(!canTakeLess);
    _body->GetController("canAdd").SetIndex(!canTakeMore);
}

}   // namespace game
