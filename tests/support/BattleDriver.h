#pragma once

#include "battle/flow/MainBattle.h"
#include "engine/core/Callback.h"
#include "support/GameDriver.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {
struct OpponentMatchData;
namespace battle {
class BattleBlock;
}
}   // namespace game

// How a test's battle is set up. The defaults are two start crews on the Harbour map, and an opponent who does nothing.
struct BattleSetup {
    uint64_t Seed = 1;
    // Hero ids: up to four pirates, four sea monsters and a captain. Nullopt keeps the start crew.
    std::optional<std::vector<int>> Crew = {}, OpponentCrew = {};
    int OpponentLevel = 1;
    // Takes the place of OpponentCrew: the server's answer as it stands.
    const game::OpponentMatchData* Match = nullptr;
    bool IsComputerOn = false;
    bool IsPlayerScripted = false;   // summons on his best cell while he can pay, and merges on a full board
    int ChallengeTimes = 3;          // this battle included; 1 is the player's first
    int Cups = 0;                    // the rank chooses the map
    int MonsterKinds = 4;
    // Makes it a game of auto-chess against so many opponents, who all bring OpponentCrew. Cups are chess points then.
    std::optional<int> LobbyOpponents = {};
    engine::Callback<void()> BeforeLoading = {};   // the last chance to change the player's data or the match
};

// Plays a ladder battle in the whole game, without the road that leads to it.
//
//     BattleDriver game({.Crew = {{501001, 521001, 601001}}});
//     HeroEntity& polly = game.Place(ECamp::Player, 200, 501001);
//     MonsterEntity& puff = game.Send(ECamp::Opponent, 5210011);
//     game.WaitUntil([&] { return puff.IsDead(); }, "the monster's death");
class BattleDriver : public GameDriver {
public:
    using ECamp = game::battle::ECamp;

    // Returns once the fight has begun, in the wait before the first turn.
    explicit BattleDriver(const BattleSetup& setup = {});

    void StartBattle(const BattleSetup& setup = {});   // another one, from the city
    void LeaveBattle();                                // to the city, without the result windows

    game::battle::MainBattle& Battle() const;
    game::battle::EntityManager& Entities() const { return Battle().Entities(); }
    game::battle::PlayerEntity& Side(ECamp camp) const { return *Battle().GetPlayerEntity(camp); }
    game::battle::BattleBlock& Cell(ECamp camp, int index) const;   // Harbour's middle: 200, 0, 1, -199
    void TapCell(int index);                                        // of the player, and waits for its window

    // Puts a pirate on a cell for free. He need not belong to the crew.
    game::battle::HeroEntity& Place(ECamp camp, int cell, int heroId, int star = 1);
    // Sends one monster of `camp` through its gate now, outside any wave. No turn starts while it is there.
    game::battle::MonsterEntity& Send(ECamp camp, int monsterId, int life = 1000, float unitsPerSecond = 1.5f);

    void StartTurn();    // skips the wait, and returns in the frame in which the waves are built
    void FinishTurn();   // plays until the running turn, or the battle, is over
    void PlayTurn();     // both
    game::battle::EBattleState PlayToTheEnd();   // until the battle has been settled; skips the waits

private:
    void PlayUntil(const std::function<bool()>& condition, const std::string& what);
    std::shared_ptr<game::HeroData> Own(int heroId);
    void SetCrew(const std::vector<int>& heroIds);
    engine::Task<> PlayForThePlayer();
};
