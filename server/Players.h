#pragma once

#include "server/Store.h"
#include "server/World.h"

#include <optional>
#include <string>

// Who plays here, by what their games save.
namespace server {

// What is compared when opponents are looked for.
struct PlayerCard {
    int Cup = 0;
    int ChessCup = 0;
    float AverageLevel = 0;   // of the deployed heroes
    std::string Version;

    bool operator==(const PlayerCard&) const = default;
};
RECORD(PlayerCard, Cup, ChessCup, AverageLevel, Version)

using PlayerCards = engine::OrderedMap<std::string, PlayerCard>;
PlayerCards ReadCards(const Store::Texts& texts);

// Called with the profile that a player's game saved.
void NoteProfile(Store::Texts& texts, const std::string& player, const std::string& selfData);
void ForgetPlayer(Store::Texts& texts, const std::string& player);

// Returns nullopt for somebody who has no profile.
std::optional<Opponent> ReadOpponent(const Store::Texts& texts, const std::string& player);

}   // namespace server
