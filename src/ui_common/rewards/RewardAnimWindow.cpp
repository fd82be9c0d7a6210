#include "ui_common/rewards/RewardAnimWindow.h"

#include "data/player/PlayerExp.h"
#include "engine/core/PerRun.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/core/task/Wait.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/ui/UiTweens.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/tools/UiPlaces.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace game {

namespace {

namespace Timing = GameConfig::AddResAnim;
using engine::Vector2;

constexpr int mostIcons = 10;
constexpr float defaultScale = 2, secondsInWarehouse = 2;

// These end where the caller says, if it names a place.
constexpr std::array ownTargets = {GameConfig::ItemId::SevenDayActivity, GameConfig::ItemId::CarnivalItems,
                                   GameConfig::ItemId::RichActivity, GameConfig::ItemId::RichDice,
                                   GameConfig::ItemId::ActivityExp};

engine::PerRun<engine::OrderedMap<int, std::function<std::optional<Vector2>()>>> ownPlaces;

struct Target {
    bool HasPlace = true;   // without one nothing flies
    Vector2 Place = {};
    bool IsWarehouse = false;
};

Target TargetOf(const engine::UiObject* icon) {
    return icon ? Target{.Place = CommonTools::GetGObjCenter(*icon)} : Target{.HasPlace = false};
}

// Returns the item's current target on the screen. Windows change, so it is looked up for each flight.
Target FindTarget(const AnimStruct& anim) {
    const bool hasEnd = anim.EndPos != Vector2();
    if (hasEnd && std::ranges::find(ownTargets, anim.Id) != ownTargets.end()) return {.Place = anim.EndPos};
    if (const auto* find = ownPlaces->Find(anim.Id)) {
        const std::optional<Vector2> place = (*find)();
        return {.HasPlace = place.has_value(), .Place = place.value_or(Vector2())};
    }
    const UIManager& windows = ZaveDedi::UIMgr();
    auto* city = windows.GetWindow<CityPresenter>();
    const bool isGold = anim.Id == GameConfig::ItemId::Gold, isDiamond = anim.Id == GameConfig::ItemId::Diamond;
    if (isGold || isDiamond || anim.Id == PlayerExp::ItemId()) {
        if (!city) return {.HasPlace = false};
        auto& view = city->View();
        if (isGold) return TargetOf(view.ResBar().GoldBtn().Child("icon"));
        if (isDiamond) return TargetOf(view.ResBar().DiamondBtn().Child("icon"));
        return TargetOf(view.Content()->Child("com_avator"));
    }
    if (city && windows.IsOnlyCityView()) return {.Place = city->GetBtnFlyPos("Bag")};
    return {.IsWarehouse = true};
}

// Points around the centre, the first one to its right.
Vector2 PointAround(Vector2 centre, int place, int count) {
    const float radius = (1 - engine::SharedRandom().Range(0.0f, Timing::Fluctuation)) * Timing::Radius * 100;
    const float angle = 2 * std::numbers::pi_v<float> * float(place) / float(count);
    return centre + Vector2{std::cos(angle), std::sin(angle)} * radius;
}

}   // namespace

void ShowRewardFlight(AnimStruct animData) {
    UIManager& windows = ZaveDedi::UIMgr();
    auto* window = windows.GetWindow<RewardAnimPresenter>();
    (window ? *window : windows.ShowWindow<RewardAnimPresenter>()).ShowAnim(std::move(animData));
}

void RegisterFlightTarget(int itemId, std::function<std::optional<Vector2>()> place) {
    ownPlaces->Set(itemId, std::move(place));
}

void RewardAnimPresenter::ShowAnim(AnimStruct animData) {
    auto& view = View();
    const Target target = FindTarget(animData);
    const auto* item = FindRow<ItemsCfg>(animData.Id);
    if (!target.HasPlace || !item) {
        if (animData.callback) animData.callback();
        return;
    }
    animData.Icon = item->Icon;
    animData.IsFlyWarehouse = target.IsWarehouse;
    animData.EndPos = target.IsWarehouse ? view.WarehousePos() : target.Place;
    Spawn(_life, view.ShowAnim(std::move(animData)));
}

void RewardAnimView::OnCreated() {
    _warehouse = &Part("img_warehouse");
    _warehouse->SetVisible(false);
}

Vector2 RewardAnimView::WarehousePos() const {
    return CommonTools::GetGObjCenter(*_warehouse) - _warehouse->Shift();   // where it comes to rest
}

engine::Loader& RewardAnimView::TakeIcon(const AnimStruct& animData) {
    if (_idle.empty()) {
        engine::Loader& made = Content()->Add(engine::MakeUi<engine::Loader>());
        made.SetSize(Timing::IconSize.x, Timing::IconSize.y);
        made.SetPivot(0.5f, 0.5f, true);
        made.SetTouchable(false);
        made.SetVisible(false);
        _idle.push_back(&made);
    }
    engine::Loader& icon = *_idle.back();
    _idle.pop_back();
    icon.SetIcon(PathDF::Common + animData.Icon);
    icon.SetPosition(animData.StartPos);
    icon.SetScale(animData.ScaleValue > 0 ? animData.ScaleValue : defaultScale);
    return icon;
}

engine::Task<> RewardAnimView::ShowAnim(AnimStruct animData) {
    if (animData.IsFlyWarehouse) ShowWarehouse();
    std::vector<engine::Loader*> icons;
    const int count = animData.IsUpSpring ? std::clamp(animData.Num, 0, mostIcons) : 1;
    for (int i = 0; i < count; ++i) icons.push_back(&TakeIcon(animData));
    if (animData.IsUpSpring)
        co_await Burst(icons, animData.StartPos);
    else
        icons[0]->SetVisible(true);

    for (engine::Loader* icon : icons) {
        TweenPosition(*icon, animData.EndPos, Timing::FlyTime).Unscaled();
        TweenScale(*icon, 1, Timing::FlyTime).Ease(engine::EaseType::QuartIn).Unscaled();
        co_await engine::DelayReal(Timing::FlayInterval);
    }
    co_await engine::DelayReal(Timing::FlyTime * 1000);
    SoundManager::Ins().PlaySkill("Stowed");
    for (engine::Loader* icon : icons) {
        icon->SetVisible(false);
        _idle.push_back(icon);
    }
    if (animData.callback) animData.callback();
}

// Scatters the icons in two hops, starting one frame apart. The first hop goes higher than they end.
engine::Task<> RewardAnimView::Burst(std::vector<engine::Loader*> icons, Vector2 centre) {
    for (size_t i = 0; i < icons.size(); ++i) {
        const Vector2 end = PointAround(centre, int(i), int(icons.size()));
        const Vector2 way = end - centre, hop = {centre.x + way.x / 3, end.y + way.y / 3};
        icons[i]->SetVisible(true);
        engine::TweenSequence(
            {TweenPosition(*icons[i], hop, 0.1f).Unscaled(), TweenPosition(*icons[i], end, 0.5f).Unscaled()});
        co_await engine::NextFrame();
    }
    co_await engine::DelayReal(Timing::Delay);
}

void RewardAnimView::ShowWarehouse() {
    if (_warehouseTime < 0) {   // hidden, or just leaving
        Content()->GetTransition("go").Stop();
        _warehouse->SetVisible(true);
        Content()->GetTransition("come").Play();
    }
    _warehouseTime = 0;
}

void RewardAnimView::OnUpdate(float dt) {
    if (engine::Input::PointerWentDown()) ShowTap();
    if (_warehouseTime < 0) return;
    _warehouseTime += dt;
    if (_warehouseTime <= secondsInWarehouse) return;
    _warehouseTime = -1;
    Content()->GetTransition("go").Play([this] { _warehouse->SetVisible(false); });
}

void RewardAnimView::ShowTap() {
    Part("clickEffect").SetPosition(CommonTools::ScreenPosToUIScreenPos(engine::Input::PointerPosition()));
    Content()->GetTransition("click").Play();
}

}   // namespace game
