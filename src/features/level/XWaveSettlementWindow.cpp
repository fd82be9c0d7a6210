#include "features/level/XWaveSettlementWindow.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/flow/UISystem.h"
#include "data/DataManager.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/UiTweens.h"
#include "framework/ui/WindowKit.h"

namespace game {

using engine::List;
using engine::Task;
using engine::UiComponent;

namespace {

constexpr std::string_view trophies = "action/list_trophy", lives = "action/list_hp";
constexpr double pauseMs = 500;

void FillSlots(List& list, int slots, int filled) {
    list.ReturnAll();
    for (int slot = 0; slot < slots; ++slot) list.TakeItem().Get("loader_icon").SetAlpha(slot < filled ? 1 : 0);
}

engine::CancelToken BattleToken() { return battle::TokenOf(battle::CancelTokenType::Battlefield); }

}   // namespace

void XWaveSettlementPresenter::Open(std::optional<bool> isWin, std::optional<int> totalWave,
                                    std::optional<int> winWave) {
    View().Part("action/win_anim").SetVisible(false);
    if (!isWin || !totalWave || !winWave) return engine::Log(engine::LogLevel::Error, "波次结算场次参数错误!");
    View().SetView(*isWin, *totalWave, *winWave);
}

void XWaveSettlementPresenter::Next() {
    Close();
    if (battle::MainBattle* battle = battle::GameManager::Battle()) battle->UI().ShowRandomBox();
}

void XWaveSettlementView::SetView(bool isWin, int totalWave, int winWave) {
    const int allLives = DataManager::GlobalInt("PVPDefaultTimes"), livesLeft = allLives + winWave - totalWave;
    FillSlots(Part<List>(trophies), DataManager::GlobalInt("PVPWinningTimes"), isWin ? winWave - 1 : winWave);
    FillSlots(Part<List>(lives), allLives, isWin ? livesLeft : livesLeft + 1);
    Spawn(_openLife, isWin ? WinTrophy(winWave - 1) : LoseLife(livesLeft));
}

Task<> XWaveSettlementView::WinTrophy(int slot) {
    constexpr float flightSeconds = 0.5f, landedScale = 0.35f;
    const engine::CancelToken token = BattleToken();
    co_await engine::DelayReal(pauseMs, token);
    UiComponent* item = Slot(trophies, slot);
    if (!item) co_return;

    auto& trophy = Part<UiComponent>("action/win_anim");
    trophy.SetVisible(true);
    SoundManager::Ins().Play("TrophyGain");
    co_await trophy.GetTransition("anim").Play();

    engine::UiObject& icon = item->Get("loader_icon");
    const engine::Vector2 place = Part("action").FromRoot(icon.ToRoot({10, 10}));
    TweenScale(trophy, landedScale, flightSeconds).Unscaled();
    co_await TweenPosition(trophy, place, flightSeconds).Unscaled();
    icon.SetAlpha(1);
    trophy.SetVisible(false);
}

Task<> XWaveSettlementView::LoseLife(int slot) {
    const engine::CancelToken token = BattleToken();
    co_await engine::DelayReal(pauseMs, token);
    UiComponent* item = Slot(lives, slot);
    if (!item) co_return;
    SoundManager::Ins().Play("TrophyLoss");
    item->GetTransition("lose").Play();
}

UiComponent* XWaveSettlementView::Slot(std::string_view list, int index) const {
    const List& slots = Part<List>(list);
    return index >= 0 && index < slots.Count() ? static_cast<UiComponent*>(slots.ItemAt(index)) : nullptr;
}

}   // namespace game
