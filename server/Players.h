#pragma once

#include "server/Store.h"
#include "server/World.h"

#include <optional>
#include <string>

// The players of this server, as read from their saves.
namespace server {

// The values that matchmaking compares.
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

// Called with the profile that a player's game saved. A player whose profile can't be read isn't offered as an opponent.
void NoteProfile(Store::Texts& texts, const std::string& player, const std::string& selfData);
void ForgetPlayer(Store::Texts& texts, const std::string& player);

// Returns nullopt for a player without a profile.
std::optional<Opponent> ReadOpponent(const Store::Texts& texts, const std::string& player);

}   // namespace server
