#include "battle/view/HudLobby.h"

#include "battle/core/BattleContext.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/view/ViewTools.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/tools/UiPlaces.h"

namespace game::battle {
namespace {

using engine::UiComponent;
using engine::Vector2;

constexpr float slideSeconds = 0.5f, highlightScale = 13;

Vector2 AvatarPos(UiComponent& slot) {
    const engine::UiObject& icon = slot.Get("avator_icon");
    return CommonTools::GetGObjCenter(icon);
}

int CaptainLevelOf(int insID) {
    const BattleContext* context = BattleContext::Current();
    const PlayerEntity* side = context ? context->GetPlayerEntityByInsID(insID) : nullptr;
    return side ? side->CaptainLevel : 1;
}

}   // namespace

HudLobby::HudLobby(UiComponent& list, TapHandler onTap) : _list(list), _onTap(std::move(onTap)) {
    _list.SetVisible(false);
}

void HudLobby::AllowRefresh() {
    if (!std::exchange(_canChessRefresh, true)) Spawn(_life, RefreshChessList());
}

void HudLobby::Refresh(LobbyStandings allData, int curOppoInsId, int selfInsId, bool isRoundEnd) {
    if (allData.empty()) return;
    _requests.push_back({std::move(allData), curOppoInsId, selfInsId, isRoundEnd});
    if (_canChessRefresh && _requests.size() == 1) Spawn(_life, RefreshChessList());
}

std::optional<Vector2> HudLobby::GetChessAvatorPos(int insId) const {
    for (const LobbyEntry& entry : _chessData)
        if (entry.Player->InsID == insId) return AvatarPos(*_chessComs[size_t(entry.Slot)]);
    return std::nullopt;
}

engine::Task<> HudLobby::RefreshChessList() {
    for (; !_requests.empty(); _requests.erase(_requests.begin())) {
        const Request request = _requests.front();
        if (_chessComs.empty()) BuildSlots(request.Standings.size());
        if (request.IsRoundEnd) {
            for (size_t i = 0; i < request.Standings.size(); ++i) {
                UiComponent& slot = *_chessComs.at(size_t(request.Standings[i].Slot));
                TweenPosition(slot, engine::Axis::X, _chessAvatarPos[i], slideSeconds).Ease(engine::EaseType::Linear);
            }
            co_await engine::Delay(slideSeconds * 1000, TokenOf(CancelTokenType::Battlefield));
        }
        _chessData = request.Standings;
        for (const LobbyEntry& entry : _chessData) SetChessListItem(entry, request);
    }
}

// A small lobby stands in the middle.
void HudLobby::BuildSlots(size_t count) {
    _list.SetVisible(true);
    for (int i = 0; i < _list.ChildCount(); ++i) _list.ChildAt(i)->SetVisible(size_t(i) < count);
    for (size_t i = 0; i < count; ++i) {
        auto& slot = _list.Get<UiComponent>("n" + std::to_string(i));
        slot.SetX(_list.Width() / 2 + slot.Width() * (float(i) - float(count) / 2));
        _chessComs.push_back(&slot);
        _chessAvatarPos.push_back(slot.X());
    }
}

void HudLobby::SetChessListItem(const LobbyEntry& entry, const Request& request) {
    const Combatant& player = *entry.Player;
    UiComponent& slot = *_chessComs.at(size_t(entry.Slot));
    const bool isSelf = player.InsID == request.SelfInsId, isFighting = isSelf || player.InsID == request.CurOppoInsId;
    slot.Get("avator_icon").SetIcon(PlayerBadge::Of(player).Icon);
    slot.Get("text_level").SetTitle(std::to_string(CaptainLevelOf(player.InsID)));
    slot.Get("text_name").SetTitle(player.Uname);
    slot.GetController("type").SetIndex(!isSelf);
    slot.GetController("isDie").SetIndex(!player.State());
    slot.SetClick([this, &player, &slot] { _onTap(player, AvatarPos(slot)); });

    auto& bar = slot.Get<engine::Loader>("bar_value");
    const float share = player.MaxHP > 0 ? float(player.HP) / float(player.MaxHP) : 0;
    if (share < bar.Amount()) slot.GetTransition("hurt").Play();
    bar.SetAmount(share);

    engine::Controller& isIng = slot.GetController("IsIng");
    if (isFighting && isIng.Index() == 0) {
        const char* light = isSelf ? "Battle/effect_ui_battle_blue" : "Battle/effect_ui_battle_red";
        AttachEffect(slot.Get<engine::Graph>("frame_light"), light, highlightScale);
        slot.GetTransition("meet").Play();
    }
    isIng.SetIndex(isFighting);
}

}   // namespace game::battle
