#pragma once

#include "battle/core/BattleDisplay.h"
#include "engine/core/Callback.h"
#include "engine/core/task/Life.h"

#include <optional>

namespace engine {
class UiComponent;
}

namespace game::battle {

// The row of auto-chess players in the HUD, with their hearts and captain levels. Each player keeps his slot, and the
// slots slide into the order of the standings.
class HudLobby {
public:
    // Called for a tap on a player, with the window position of his avatar.
    using TapHandler = engine::Callback<void(const Combatant& player, engine::Vector2 uiPos)>;

    HudLobby(engine::UiComponent& list, TapHandler onTap);

    // Refreshes wait until they are allowed, and then run one after the other, in the order of the calls.
    void AllowRefresh();
    void Refresh(LobbyStandings allData, int curOppoInsId, int selfInsId, bool isRoundEnd);

    // Nothing in the game calls this yet.

    // The middle of that player's avatar, in the window; nullopt if he is not shown.
    std::optional<engine::Vector2> GetChessAvatorPos(int insId) const;

private:
    struct Request {
        LobbyStandings Standings;
        int CurOppoInsId = 0, SelfInsId = 0;
        bool IsRoundEnd = false;
    };

    engine::Task<> RefreshChessList();
    void BuildSlots(size_t count);
    void SetChessListItem(const LobbyEntry& entry, const Request& request);

    engine::UiComponent& _list;
    TapHandler _onTap;
    bool _canChessRefresh = false;
    std::vector<Request> _requests;   // the first one is running, once refreshes are allowed
    LobbyStandings _chessData;
    std::vector<engine::UiComponent*> _chessComs;   // by slot
    std::vector<float> _chessAvatarPos;             // the x of each position
    engine::Life _life;
};

}   // namespace game::battle
