#include "server/Players.h"

#include "engine/json/Json.h"
#include "server/ChessLadder.h"
#include "server/SaveChannel.h"

namespace server {
namespace {

using engine::Json;

constexpr const char* cardsName = "players";
constexpr const char* profileTable = "Self_DB";

// The part of the saved profile that other players may see.
struct Profile {
    std::string Nickname;
    int Avatar = 0;
    int AvatarFrame = 0;
    int Cup = 0;
    int AutoChessCup = 0;
    int Cp = 0;
    Json DressHeros;
    std::string MatchAttr, V;
};
RECORD(Profile, Nickname, Avatar, AvatarFrame, Cup, AutoChessCup, Cp, DressHeros, MatchAttr, V)

std::optional<Profile> ParseProfile(const std::string& selfData) {
    const std::optional<Json> block = engine::ParseJson(selfData);
    if (!block || !engine::Child(*block, "Data").is_object()) return std::nullopt;
    auto profile = engine::Get<Profile>(*block, "Data");
    Json heroes = Json::array();
    for (Json& hero : profile.DressHeros)
        if (hero.is_object()) heroes.push_back(std::move(hero));
    profile.DressHeros = std::move(heroes);
    return profile;
}

float AverageLevel(const Json& heroes) {
    float sum = 0;
    for (const Json& hero : heroes) sum += engine::Get<float>(hero, "Lv");
    return heroes.empty() ? 0 : sum / float(heroes.size());
}

}   // namespace

PlayerCards ReadCards(const Store::Texts& texts) { return texts.Read<PlayerCards>(cardsName); }

void NoteProfile(Store::Texts& texts, const std::string& player, const std::string& selfData) {
    const std::optional<Profile> profile = ParseProfile(selfData);
    if (!profile) return ForgetPlayer(texts, player);   // he can't be an opponent
    const PlayerCard card{profile->Cup, profile->AutoChessCup, AverageLevel(profile->DressHeros), profile->V};
    PlayerCards cards = ReadCards(texts);
    if (const PlayerCard* known = cards.Find(player); known && *known == card) return;
    cards.Set(player, card);
    texts.Write(cardsName, cards);
}

void ForgetPlayer(Store::Texts& texts, const std::string& player) {
    PlayerCards cards = ReadCards(texts);
    if (cards.Remove(player)) texts.Write(cardsName, cards);
}

std::optional<Opponent> ReadOpponent(const Store::Texts& texts, const std::string& player) {
    const std::optional<std::string> selfData = ReadSavedTable(texts, player, profileTable);
    std::optional<Profile> profile = selfData ? ParseProfile(*selfData) : std::nullopt;
    if (!profile) return std::nullopt;
    return Opponent{profile->Avatar,
                    profile->Nickname,
                    profile->AvatarFrame,
                    profile->Cup,
                    profile->AutoChessCup,
                    profile->Cp,
                    player,
                    ReadArea(texts, player),
                    std::move(profile->DressHeros),
                    profile->MatchAttr};
}

}   // namespace server
