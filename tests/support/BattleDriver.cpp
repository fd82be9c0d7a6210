#include "support/BattleDriver.h"

#include "app/MainScene.h"
#include "battle/XScene.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/HeroOperateSystemBase.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/WindowsByName.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiRoot.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/ZaveDedi.h"
#include "framework/scene/SceneManager.h"
#include "framework/table/Rows.h"
#include "net/MatchDataManager.h"
#include "tables/HatchMonsterTypeCfg.h"
#include "tables/XMonsterCfg.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace game;
using namespace game::battle;

namespace {

constexpr int AvatarId = 2, FrameId = 101;
const std::vector<int> StartCrew = {501001, 502001, 503001, 505001, 521001, 522001, 523001, 524001, 601001};

OpponentMatchData MatchOf(const BattleSetup& setup) {
    if (setup.Match) return *setup.Match;
    OpponentMatchData match;
    match.uname = "Blackfin";
    match.cup = match.auto_chess_cup = setup.Cups;
    match.icon = AvatarId;
    match.frame = FrameId;
    for (int heroId : setup.OpponentCrew.value_or(StartCrew))
        match.dress_heros.push_back(std::make_shared<HeroData>(heroId, setup.OpponentLevel));
    return match;
}

}   // namespace

BattleDriver::BattleDriver(const BattleSetup& setup) {
    EnterCity();
    StartBattle(setup);
}

void BattleDriver::StartBattle(const BattleSetup& setup) {
    if (setup.Crew) SetCrew(*setup.Crew);
    PlayerDB& player = GetData<PlayerDB>();
    player.ChallengeTimes = setup.ChallengeTimes;
    (setup.LobbyOpponents ? player.AutoChessCupNum : player.CupNum) = setup.Cups;
    MatchDataManager& match = MatchDataManager::Ins();
    match.RefreshSelfData();
    match.HatchMonsterType = FindRow<HatchMonsterTypeCfg>(setup.MonsterKinds);
    match.OpponentDataList = {MatchOf(setup)};
    ShownOpponent::Ins() = {match.OpponentData()->cup, match.OpponentData()->uname, AvatarId, FrameId};
    for (int i = 1; i < setup.LobbyOpponents.value_or(0); ++i) {
        match.OpponentDataList->push_back(MatchOf(setup));
        match.OpponentDataList->back().uname += " " + std::to_string(i + 1);
    }
    if (setup.BeforeLoading) setup.BeforeLoading();

    engine::SharedRandom() = engine::Rng(setup.Seed);
    ZaveDedi::SceneMgr().LoadScene<XScene>({setup.LobbyOpponents ? CombatType::AutoChess : CombatType::Main, 1});
    if (!WaitUntil([] { return CurrentBattle() && CurrentBattle()->InBattle(); }, "the fight"))
        throw std::runtime_error("the battle did not begin");
    HideWindowIfOpen("Match");
    if (setup.IsPlayerScripted) Spawn(Battle(), PlayForThePlayer());
    if (setup.IsComputerOn) return;
    for (const char* tree : {"AIOpponent(Clone)", "AIInteract(Clone)"})
        engine::Scene::DestroyNow(engine::Scene::Find(tree));
}

void BattleDriver::LeaveBattle() {
    GameManager::Ins()->ExitBattle();
    GetData<LevelData>().UnpaidResult = 0;   // or the city would show the result
    BattleHooks::Ins().BackToCity({});
    WaitUntil([this] { return ZaveDedi::SceneMgr().GetCurScene<MainScene>() && IsInCity(); }, "the city");
}

MainBattle& BattleDriver::Battle() const {
    if (!GameManager::Battle()) throw std::runtime_error("there is no battle");
    return *GameManager::Battle();
}

BattleBlock& BattleDriver::Cell(ECamp camp, int index) const {
    BattleBlock* cell = Battle().GetMapSystem()->GetTileBlocksByCamp(camp).GetBlock(index);
    if (!cell) throw std::runtime_error("the map has no cell " + std::to_string(index));
    return *cell;
}

void BattleDriver::TapCell(int index) {
    const engine::UiRoot& root = engine::UiRoot::Get();
    const engine::Vector2 place = root.FromWorld(Cell(ECamp::Player, index).Tile->Position()) * root.PixelsPerUnit();
    Tap(place.x, place.y);
    Step(std::chrono::milliseconds(300));
}

HeroEntity& BattleDriver::Place(ECamp camp, int index, int heroId, int star) {
    Opponent& side = *Battle().GetCombatant(camp);
    std::shared_ptr<HeroData> data = side.GetHeroData(heroId);
    if (!data && camp == ECamp::Player) data = Own(heroId)->DeepCopy();
    if (!data) {
        const std::shared_ptr<HeroData> model = Own(heroId);
        data = std::make_shared<HeroData>(heroId, model->Lv);
        side.AttributeComponentDict.Set(
            data->Uid, BattleHooks::Ins().GetHeroAttributes(model->Uid, model->Lv, CombatType::Main).value());
    }
    BattleBlock& cell = Cell(camp, index);
    if (cell.IsFull()) throw std::runtime_error("cell " + std::to_string(index) + " is taken");
    HeroEntity& hero = *Entities().CreateHero(Battle(), cell, data, camp, star, side.InsID);
    cell.UpdateStartLvSprite();
    Battle().GetMapSystem()->GetTileBlocksByCamp(camp).UpdateCanSynthesisState();
    return hero;
}

MonsterEntity& BattleDriver::Send(ECamp camp, int monsterId, int life, float unitsPerSecond) {
    MonsterEntity& monster = Entities().CreateMonster(Battle(), camp, monsterId, {9999, 0, 0});
    monster.ConfigAttrFromMoster(*monster.Config, 0, monster, nullptr);
    monster.AttrComponent->SetValue(AttrType::Speed, {.Override = unitsPerSecond * 10000});
    monster.AttrComponent->SetValue(AttrType::MaxHP, {.Override = float(life)});
    monster.SetCurrentHP2MaxHP();
    monster.AttrComponent->UpdateAllCur2BaseAttr();
    monster.OnBorn();
    return monster;
}

void BattleDriver::StartTurn() {
    if (Battle().IsFinished()) return;
    if (!Battle().IsWaveInProgress(ECamp::Player)) Battle().GMEndWave();
    PlayUntil([this] { return Battle().IsSelfTurn(ECamp::Player) || Battle().IsFinished(); }, "the turn");
}

void BattleDriver::FinishTurn() {
    PlayUntil([this] { return !Battle().IsSelfTurn(ECamp::Player) || Battle().IsFinished(); }, "the turn's end");
}

void BattleDriver::PlayTurn() {
    StartTurn();
    FinishTurn();
}

EBattleState BattleDriver::PlayToTheEnd() {
    constexpr int mostTurns = 40;
    for (int turn = 0; turn < mostTurns && !Battle().IsFinished(); ++turn) PlayTurn();
    Step(std::chrono::milliseconds(150));
    return Battle().BattleState;
}

// A wave may take longer than WaitUntil waits.
void BattleDriver::PlayUntil(const std::function<bool()>& condition, const std::string& what) {
    const double end = engine::Clock::UnscaledTime() + 120;
    while (!condition()) {
        if (engine::Clock::UnscaledTime() > end) throw std::runtime_error("waited in vain for " + what);
        Frame();
    }
}

std::shared_ptr<HeroData> BattleDriver::Own(int heroId) {
    HeroSystemManager& roster = HeroSystemManager::Ins();
    const HeroData* hero = roster.FindHeroDataByCid(heroId);
    return roster.GetHero(hero ? hero->Uid : roster.CreateHero(heroId, true).Uid);
}

void BattleDriver::SetCrew(const std::vector<int>& heroIds) {
    HeroRoleManager& lineUp = HeroRoleManager::Ins();
    for (const auto& hero : lineUp.GetLineUp()) lineUp.UnloadHero(hero->Uid);
    int pirateSlot = 0, monsterSlot = 4;
    for (int heroId : heroIds) {
        const std::shared_ptr<HeroData> hero = Own(heroId);
        if (hero->CampType() == HeroCamp::Captain)
            lineUp.EquipHero(hero->Uid, HeroRoleManager::OcationCaptain);
        else
            lineUp.EquipHero(hero->Uid, hero->CampType() == HeroCamp::Pirate ? pirateSlot++ : monsterSlot++);
    }
}

engine::Task<> BattleDriver::PlayForThePlayer() {
    while (Battle().InBattle()) {
        PlayerEntity& player = Side(ECamp::Player);
        HeroOperateSystemBase& heroes = *Battle().GetHeroOperateSystem();
        BattleBlock* cell = Battle().GetMapSystem()->GetPriorityBlock(ECamp::Player);
        if (!cell) {
            heroes.OpponentHeroCombine(ECamp::Player, false);
        } else if (player.CheckOperation(EBattleOperation::SummonHero, 0, true) >= 0) {
            if (heroes.PlaceHero(*cell, {})) player.OnOperatinoDone(EBattleOperation::SummonHero);
        }
        co_await engine::Delay(400);
    }
}
