#include "ui_common/items/GoodsTipsWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiRoot.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PathDF.h"
#include "framework/language/LanguageManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"
#include "tables/ItemsCfg.h"
#include "ui_common/tools/UiPlaces.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace game {

namespace {

constexpr std::string_view sale = TAEvents::NewResChangeReason::ResourcesSell;

engine::Vector2 TapPlace() { return CommonTools::ScreenPosToUIScreenPos(engine::Input::PointerPosition()); }

int PriceOf(const ItemsCfg& item, int count) { return int(std::ceil(item.SalePrice * float(count))); }

}   // namespace

void GoodsTipsPresenter::OnOpened(const engine::Args& args) {
    _callback = args.at(0).Get<std::function<void()>>();
    const ItemsStruct items = args.at(1).Get<ItemsStruct>().value_or(ItemsStruct());
    _cfg = TableManager::Ins().GetTableData<ItemsCfg>(items.Id);
    if (!_cfg) return ZaveDedi::UIMgr().HideWindow<GoodsTipsPresenter>();
    _held = items.Num;
    _curCount = std::max(1, _held / 2);
    View<GoodsTipsView>().RefreshView(*_cfg);
    OnCountChanged(0);
}

void GoodsTipsPresenter::OnCountChanged(int change) {
    _curCount = std::max(1, std::min(_curCount + change, _held));
    View<GoodsTipsView>().SetNumbers(_curCount, PriceOf(*_cfg, _curCount), _curCount > 1, _curCount < _held);
}

void GoodsTipsPresenter::Sell() {
    SimDataManager& items = SimDataManager::Ins();
    // There may be fewer by now than when the window opened, and a second tap sells nothing.
    const int count = std::min(std::exchange(_curCount, 0), items.GetResItemNum(_cfg->ID));
    if (count < 1) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::ResourcesForSale);
    items.ConsumeResItemList({{.Config = _cfg, .Id = _cfg->ID, .Num = count}}, sale);
    items.ChangeResItemNum(GameConfig::ItemId::Gold, PriceOf(*_cfg, count), sale, true, TapPlace(), false, true);
    if (_callback) _callback();
}

void GoodsTipsView::OnCreated() {
    const auto close = [] { ZaveDedi::UIMgr().HideWindow<GoodsTipsPresenter>(); };
    const auto change = [this](int by) { return [this, by] { Presenter<GoodsTipsPresenter>().OnCountChanged(by); }; };
    _body = &Content()->Get<engine::UiComponent>("item_desc");
    Content()->Get<engine::Button>("btn_mask").SetClick(close);
    _body->Get<engine::Button>("btn_can_add").SetClick(change(1));
    _body->Get<engine::Button>("btn_minus").SetClick(change(-1));
    _body->Get<engine::Button>("btn_submit").SetClick([this, close] {
        Presenter<GoodsTipsPresenter>().Sell();
        close();
    });
    _body->SetVisible(false);
}

void GoodsTipsView::RefreshView(const ItemsCfg& item) {
    _body->Get("title_top").SetTitle(LanguageManager::Ins().GetString(item.NameKey));
    _body->Get("title_desc").SetTitle(LanguageManager::Ins().GetString(item.TipsKey));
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
