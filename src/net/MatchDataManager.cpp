/*
 * Fills the player's own profile from his current data, and fetches, checks and keeps the
 * opponents for the next battle. The profile is written in two parts: RefreshSelfData and
 * UpdateDressHeros handle the line-up and level sum, UpdateHerosAttr the attributes, so a change
 * of heroes needs both. Both searches go through CombatMatchService, pass what they receive to
 * Check, and only then replace OpponentDataList. OpponentData reads the first entry of that list
 * until Clear or another search changes it.
 */
#include "net/MatchDataManager.h"

#include "data/blocks/ChessData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "data/save/SaveParams.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/math/Random.h"
#include "framework/table/TableManager.h"
#include "net/NetHooks.h"
#include "net/ServiceErrors.h"
#include "net/ServiceManager.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HatchMonsterTypeCfg.h"
#include "tables/PlayerIconCfg.h"

#include <algorithm>
#include <limits>

namespace game {
namespace {

using engine::Log;
using engine::LogLevel;
using engine::Task;

std::vector<std::shared_ptr<HeroData>> DeployedHeroes() { return NetHooks::Ins().DeployedHeroes(); }

int IdOf(const PlayerIconCfg* icon) { return icon ? icon->ID : 0; }

// Accepts an object whose values are objects or null, the shape that UpdateHerosAttr writes:
// {"12":{"1":3.5},"13":null} passes, while {"12":7} and [] fail. An empty object passes too.
bool IsReadable(const std::string& attributes) {
    const std::optional<engine::Json> heroes = engine::ParseJson(attributes);
    if (!heroes || !heroes->is_object()) return false;
    return std::ranges::all_of(*heroes, [](const engine::Json& hero) { return hero.is_object() || hero.is_null(); });
}

// Data from other players' games is not trusted.
void Check(OpponentMatchData& opponent) {
    // Null heroes are dropped, so later loops may dereference each entry. Unreadable attributes
    // are emptied and the opponent is kept, which leaves him like one who sent none.
    std::erase(opponent.dress_heros, nullptr);
    if (opponent.match_attr.empty() || IsReadable(opponent.match_attr)) return;
    Log(LogLevel::Warning, "an opponent's attributes can't be read");
    opponent.match_attr.clear();
}

// Describes the player for one search, under a new id each time. The rank's NeedAvgLevelRange must
// hold two entries, the lower bound first.
CombatMatchService::Wish WishFor(const ArenaRankCfg& rank) {
    const int cups = GetData<PlayerDB>().CupNum;
    CombatMatchService::Wish wish;
    wish.matchid = engine::NewGuid();
    wish.cups = cups;
    wish.rank = rank.ID;
    wish.cp = PlayerManager::Ins().GetHeroLvSum();
    wish.limit = NetHooks::Ins().SeasonCupThreshold();
    // The limit itself already counts as reached: with a limit of 3000, 2999 cups give 1 and 3000
    // give 2. The hook's default is the largest int, which keeps ordinary cup numbers at 1.
    wish.type = cups >= wish.limit ? 2 : 1;
    wish.lower = rank.NeedAvgLevelRange[0];
    wish.upper = rank.NeedAvgLevelRange[1];
    return wish;
}

// Dereferences without a check, so the service must be registered before the first search.
CombatMatchService& Service() { return *ServiceManager::Ins().GetService<CombatMatchService>(); }

}   // namespace

void MatchDataManager::Init() { RefreshSelfData(); }
// Repeated for each scene, so that the profile follows changes of name, cups or heroes made since
// the last one.
void MatchDataManager::EnterScene(BaseScene*) { RefreshSelfData(); }

SelfData& MatchDataManager::GetSelfData() const { return GetData<SelfData>(); }

// Rewrites the profile field by field and leaves MatchAttr as it was. Missing icons and a missing
// rank are stored as 0.
void MatchDataManager::RefreshSelfData() {
    PlayerManager& player = PlayerManager::Ins();
    const PlayerDB& record = player.PlayerData();
    const ArenaRankCfg* rank = RankTool::GetMainRank(record.CupNum);
    Friend& self = GetSelfData().Data.Edit();
    self.Id.reset();   // the server knows the sender
    self.Nickname = player.GetPlayerName();
    self.Avatar = IdOf(player.GetPlayerAvatar());
    self.AvatarFrame = IdOf(player.GetPlayerAvatarFrame());
    self.Cup = record.CupNum;
    self.Rank = rank ? rank->ID : 0;
    self.AutoChessCup = record.AutoChessCupNum;
    self.DressHeros = DeployedHeroes();
    self.Cp = player.GetHeroLvSum();
    self.V = SaveParams::Ins().AppVer;
}

// The level sum changes with the line-up, so both are set together. MatchAttr still describes the
// former heroes until UpdateHerosAttr runs.
void MatchDataManager::UpdateDressHeros() {
    Friend& self = GetSelfData().Data.Edit();
    self.DressHeros = DeployedHeroes();
    self.Cp = PlayerManager::Ins().GetHeroLvSum();
}

// Builds one entry for each deployed hero, keyed by Cid. A hero for whom the hook has no
// attributes keeps an entry without a value, and the hook must not deliver null heroes.
void MatchDataManager::UpdateHerosAttr() {
    engine::OrderedMap<int, std::optional<NetHooks::Attributes>> attributes;
    for (const auto& hero : DeployedHeroes()) attributes.Set(hero->Cid, NetHooks::Ins().HeroAttributes(*hero));
    GetSelfData().Data.Edit().MatchAttr = engine::ToJsonText(attributes);
}

Task<> MatchDataManager::MatchServerData(engine::CancelToken token) {
    // The developer's duel comes before the rank check, so it works at each rank and without the
    // server.
    if (NetHooks::Ins().IsMatchingSelf()) {
        OpponentDataList = {OwnCopy()};
        co_return;
    }
    const ArenaRankCfg* rank = RankTool::GetMainRank(GetData<PlayerDB>().CupNum);
    // Returns without touching the list, so an opponent of an earlier battle remains unless Clear
    // was called.
    if (!rank || rank->IsMatchPlayer < 1) co_return;
    try {
        Task<OpponentMatchData> search = Service().Matching(WishFor(*rank));
        OpponentMatchData found = co_await WithToken(std::move(search), token);
        Check(found);
        // Assigned only after the search and the check have succeeded, which is why the handlers
        // below need not restore anything.
        OpponentDataList = {std::move(found)};
    } catch (const ServerException& refusal) {
        // A player who is alone on his server always meets the computer, which is no failure.
        constexpr int nobodyElse = 1;
        Log(refusal.ErrorCode == nobodyElse ? LogLevel::Log : LogLevel::Error, refusal.what());
    } catch (const std::exception& error) {
        Log(LogLevel::Error, error.what());
    } catch (const engine::Cancelled&) {
        // A cancelled search also ends normally. A caller has to look at OpponentData() to learn
        // whether there is an opponent.
        Log(LogLevel::Log, "the search for an opponent was cancelled");
    }
}

// Takes most values from the player's record and only the id and the attributes from the profile.
// RefreshSelfData resets that id, so frid is empty after it; the attributes are those of the last
// UpdateHerosAttr.
OpponentMatchData MatchDataManager::OwnCopy() const {
    const PlayerDB& record = GetData<PlayerDB>();
    const Friend& self = GetSelfData().Data;
    OpponentMatchData copy;
    copy.icon = record.AvatarID;
    copy.uname = record.NickName;
    copy.frame = record.AvatarFrameID;
    copy.cup = record.CupNum;
    copy.auto_chess_cup = record.AutoChessCupNum;
    copy.frid = self.Id.value_or("");
    copy.area = GetData<ChessData>().CurArenaId;
    copy.dress_heros = DeployedHeroes();
    copy.match_attr = self.MatchAttr.value_or("");
    copy.isSelf = true;
    return copy;
}

// If the request throws, the stored list stays as it was. An empty answer does replace it, and
// OpponentData() is null then.
Task<std::vector<OpponentMatchData>> MatchDataManager::ChessMatchServerData() {
    std::vector<OpponentMatchData> found = co_await Service().ChessMatching();
    for (OpponentMatchData& opponent : found) Check(opponent);
    OpponentDataList = found;
    co_return found;
}

// The pointer leads into OpponentDataList, so it must not be used after Clear or another search.
const OpponentMatchData* MatchDataManager::OpponentData() const {
    return OpponentDataList && !OpponentDataList->empty() ? &OpponentDataList->front() : nullptr;
}

// The weights are collected in table order, so the drawn index is also the row's. With weights 1
// and 3 the second row comes up three times in four. An empty table gives null before anything is
// drawn.
const HatchMonsterTypeCfg* MatchDataManager::RandomHatchMonsterTypeCfg() {
    const auto types = TableManager::Ins().GetTable<HatchMonsterTypeCfg>();
    std::vector<int> weights;
    for (const HatchMonsterTypeCfg& type : types) weights.push_back(type.HatchMonsterTypeWeight);
    return types.empty() ? nullptr : &types[size_t(engine::SharedRandom().Weighted(weights))];
}

}   // namespace game
