#include "app/MainScene.h"
#include "battle/XScene.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/move/MoveComponent.h"
#include "battle/flow/BattleManager.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/OpponentData.h"
#include "battle/flow/UISystem.h"
#include "battle/flow/WaveSystem.h"
#include "data/analytics/Analytics.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/json/Json.h"
#include "engine/scene/Scene.h"
#include "framework/ZaveDedi.h"
#include "framework/scene/SceneManager.h"
#include "support/BattleDriver.h"
#include "support/ExpectLog.h"
#include "tables/XMonsterCfg.h"

#include <gtest/gtest.h>

#include <map>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;

namespace {

constexpr ECamp Player = ECamp::Player, Enemy = ECamp::Opponent;
constexpr int Polly = 501001, Puff = 521001, Pincer = 522001, Redbeard = 601001;

// Takes the HUD's place and keeps what it is told.
struct RecordingDisplay : BattleDisplay, engine::Referable {
    explicit RecordingDisplay(BattleDriver& game) { game.Battle().Context.SetDisplay(*this, *this); }

    void SetTime(int time) override { Times.push_back(time); }
    void SetWave(int wave) override { Turn = wave; }
    void SetEndCD(bool isShow, int seconds) override {
        if (isShow) Countdown.push_back(seconds);
    }
    void ShowRoundBannerStart() override { ++StartBanners; }
    void ShowRoundBannerReward(ERoundDefensive kind, bool playerOnHurt, int silver) override {
        Banner = {kind, playerOnHurt, silver};
    }
    void UpdateMonsterHP(ECamp camp, int hp, float ratio) override {
        if (camp == Enemy) EnemyBar = {hp, ratio};
    }
    void PlayMonsterInfoTS(bool down) override { IsWavePanelUp = !down; }
    void ShowBossNotice(const XMonsterCfg&, int turn) override { BossNotices.push_back(turn); }
    void HideBossNotice() override { BossNotices.push_back(0); }

    std::vector<int> Times, Countdown, BossNotices;
    int StartBanners = 0, Turn = 0;
    bool IsWavePanelUp = false;
    std::tuple<ERoundDefensive, bool, int> Banner;
    std::pair<int, float> EnemyBar;
};

void Kill(BattleDriver& game, ECamp camp) { game.Entities().SetCampAllMonsterDead(camp); }

void SetAll(BattleDriver& game, ECamp camp, AttrType type, float value) {
    for (MonsterEntity* monster : game.Entities().GetMonstersByCamp(camp))
        monster->AttrComponent->SetValue(type, {.Override = value});
}

// Plays a turn in which only the monsters of these camps get through.
void PlayTurn(BattleDriver& game, std::initializer_list<ECamp> gettingThrough) {
    game.StartTurn();
    for (ECamp camp : {Player, Enemy}) {
        if (std::ranges::count(gettingThrough, camp) == 0)
            Kill(game, camp);
        else
            SetAll(game, camp, AttrType::Speed, 150000);
    }
    game.FinishTurn();
}

int WaveLife(BattleDriver& game, ECamp camp) {
    int life = 0;
    for (const MonsterEntity* monster : game.Entities().GetMonstersByCamp(camp))
        if (!monster->IsBoss()) life += monster->GetAttValue(AttrType::MaxHP);
    return life;
}

}   // namespace

TEST(BattleFlow, IdleCrewsTieAfterFourTurns) {
    BattleDriver game;
    RecordingDisplay display(game);
    EXPECT_EQ(game.Side(Player).SilverCoin, 80);
    ASSERT_TRUE(game.Battle().GetCaptainEntity(Player) && game.Battle().GetCaptainEntity(Enemy));

    game.WaitUntil([&] { return game.Entities().GetMonsterNum() > 0; }, "the first waves");
    EXPECT_EQ(display.Times, (std::vector{10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0}));
    EXPECT_EQ(game.Entities().GetMonsterNum(), 6);
    EXPECT_EQ(display.Turn, 1);
    game.FinishTurn();
    EXPECT_EQ(display.Turn, 2) << "the countdown names the turn to come";
    EXPECT_EQ(display.StartBanners, 1);
    EXPECT_EQ(display.Banner, std::tuple(ERoundDefensive::AllFail, true, 60));
    EXPECT_EQ(game.Side(Player).SilverCoin, 80 + 60 + 30);

    EXPECT_EQ(game.PlayToTheEnd(), EBattleState::Tie);
    EXPECT_EQ(game.Battle().GetCurrTurnNum(), 4);
    for (const ECamp camp : {Player, Enemy})
        game.WaitUntil([&] { return !game.Battle().GetCaptainEntity(camp)->EntityObj->Shown(); }, "the captain's end");
    EXPECT_EQ(GetData<PlayerDB>().CupAddNum, 0);
    ASSERT_EQ(GetData<LevelData>().CombatLogs->size(), 1u);
    EXPECT_EQ(GetData<LevelData>().CombatLogs->front().OpponentName, "Blackfin");
    game.LeaveBattle();
    EXPECT_EQ(GameManager::Ins(), nullptr);
}

TEST(BattleFlow, EachBossIsAnnouncedOnceTheOneBeforeIsGone) {
    BattleDriver game;
    RecordingDisplay display(game);
    game.Battle().UI().ShowBossNotice();
    for (int turn = 1; turn <= 16; ++turn) PlayTurn(game, {});
    EXPECT_EQ(display.BossNotices, (std::vector{5, 10, 15, 0}));
}

TEST(BattleFlow, AHeartBreaksOnlyWhenItIsLost) {
    for (int hearts : {4, 0}) {   // the ghost that evens an auto-chess lobby has none
        BattleDriver game;
        game.Battle().GetCombatant(Enemy)->HP = hearts;
        game.Side(Player).ImmuneTimes = 1;
        for (ECamp camp : {Enemy, Player}) {
            game.Send(camp, 5210011, 1000, 50);
            game.WaitUntil([&] { return game.Battle().CheckHurt(OtherCamp(camp)); }, "the arrival");
            const engine::Node* heart = engine::Scene::Find("LostHeart(Clone)");
            EXPECT_EQ(heart && heart->ShownInTree(), camp == Player && hearts > 0);
        }
    }
}

TEST(BattleFlow, EachTurnIsScoredByWhoGotThrough) {
    BattleDriver game({.ChallengeTimes = 1});
    RecordingDisplay display(game);
    MainBattle& battle = game.Battle();
    EXPECT_TRUE(battle.Context.BossID.empty());
    EXPECT_EQ(battle.TopPlayerEntity()->Combatant, battle.GetCombatant(Enemy));

    PlayTurn(game, {});
    EXPECT_EQ(display.Banner, std::tuple(ERoundDefensive::AllSuccess, true, 60));
    EXPECT_EQ(battle.DefenseSuccessfulTimes, 1);

    game.Side(Player).ImmuneTimes = 1;
    const int silver = game.Side(Player).SilverCoin;
    PlayTurn(game, {Enemy});
    EXPECT_EQ(display.Banner, std::tuple(ERoundDefensive::PlayerFail, false, 70));
    EXPECT_EQ(game.Side(Player).SilverCoin, silver + 70);
    PlayTurn(game, {Enemy});
    EXPECT_EQ(std::pair(battle.PlayerHp(), battle.OpponentHp()), std::pair(3, 4));

    for (int turn = 0; turn < 4; ++turn) PlayTurn(game, {Player});
    EXPECT_EQ(game.PlayToTheEnd(), EBattleState::Win);
    EXPECT_EQ(GetData<PlayerDB>().CupAddNum, battle.CupChange);
    EXPECT_GT(battle.CupChange, 0);
}

TEST(BattleFlow, MonstersThatOutlastTheCountdownGetThrough) {
    BattleDriver game;
    RecordingDisplay display(game);
    std::vector<std::vector<int>> emoji;
    const engine::Subscription listening =
        ZaveDedi::StrEventMgr().Add(BattleEmoji::EmojiEvent, [&](const engine::Args& args) {
            emoji.emplace_back();
            for (const engine::Value& value : args) emoji.back().push_back(value.Get<int>().value());
        });
    game.StartTurn();
    SetAll(game, Player, AttrType::Speed, 0);
    game.Frame();
    EXPECT_NEAR(display.EnemyBar.first, WaveLife(game, Enemy), 3);
    const float whole = display.EnemyBar.second;
    game.Entities().GetMonstersByCamp(Enemy).front()->SetDead();
    game.Frame();
    EXPECT_LT(display.EnemyBar.second, whole * 0.9f) << "the dead don't count";

    // They die before their birth, and must not be born from the pool.
    Kill(game, Enemy);
    game.Step(11s);
    EXPECT_TRUE(game.Entities().GetMonstersByCamp(Enemy).empty());
    EXPECT_TRUE(display.Countdown.empty());
    game.FinishTurn();
    EXPECT_EQ(display.Countdown, (std::vector{10, 9, 8, 7, 6, 5, 4, 3, 2, 1}));
    EXPECT_EQ(std::pair(game.Battle().PlayerHp(), game.Battle().OpponentHp()), std::pair(4, 3));
    EXPECT_EQ(emoji, (std::vector<std::vector<int>>{{5, 1}, {1, 0, -1}, {3, 4, 3}, {4, 1}}));
}

TEST(BattleFlow, ACountdownHurtsNobodyOnceItsMonstersAreDead) {
    BattleDriver game;
    RecordingDisplay display(game);
    game.StartTurn();
    SetAll(game, Enemy, AttrType::Speed, 0);
    Kill(game, Player);
    game.Send(Player, 5210011, 1000, 0.1f);   // as a boss who dies while he calls his helpers
    Kill(game, Enemy);
    game.Step(20s);
    EXPECT_FALSE(game.Battle().CheckHurt(Player) || game.Battle().CheckHurt(Enemy));
    EXPECT_TRUE(display.Countdown.empty());
}

TEST(BattleFlow, OnlyTheFirstSurrenderCounts) {
    BattleDriver game;
    const int luck = GetData<PlayerDB>().LuckyPoint;
    game.StartTurn();
    game.Battle().Context.RefreshTimeSpeed(TimeSpeedState::Pause);
    game.Battle().Surrender(Player);
    game.Battle().Surrender(Player);
    game.Battle().Surrender(Enemy);
    game.Step(1s);
    EXPECT_EQ(game.Battle().BattleState, EBattleState::Lose);
    EXPECT_EQ(GetData<PlayerDB>().CombatFailCount, 1);
    EXPECT_EQ(GetData<PlayerDB>().LuckyPoint, luck - 1);
    EXPECT_EQ(GetData<LevelData>().MainFailTimes, 1);
    EXPECT_EQ(GetData<LevelData>().CombatLogs->size(), 1u);
}

TEST(BattleFlow, TwoLossesInARowWeakenTheMonstersThatMarchOnThePlayer) {
    BattleDriver game;
    std::map<ECamp, std::vector<float>> strengths;   // a monster's life as a share of its hero's, by battle
    for (int loss = 0; loss < 3; ++loss) {
        game.StartTurn();
        for (ECamp camp : {Player, Enemy}) {
            const MonsterEntity& monster = *game.Entities().GetMonstersByCamp(camp).front();
            const HeroEntity& hero = *game.Battle().GetHeroTemplate(camp, monster.Config->HeroID, monster.Quality);
            strengths[camp].push_back(monster.GetAttValueF(AttrType::MaxHP) / hero.GetAttValueF(AttrType::MaxHP));
        }
        game.Battle().Surrender(Player);
        game.PlayToTheEnd();
        game.LeaveBattle();
        game.StartBattle();
    }
    for (const auto& [camp, shares] : strengths) {
        EXPECT_NEAR(shares[1], shares[0], 0.01);
        EXPECT_NEAR(shares[2], shares[0] * (camp == Enemy ? 0.9f : 1), 0.01);
    }
}

TEST(BattleFlow, PiratesOnTheBoardMakeTheWaveAndTurnsMakeItGrow) {
    BattleDriver game({.Crew = {{Polly, Puff}}, .OpponentCrew = {{Polly, Puff, Redbeard}}});
    EXPECT_EQ(game.Battle().GetCaptainEntity(Player), nullptr);
    game.StartTurn();
    const int firstLife = WaveLife(game, Player) / 3;
    for (ECamp camp : {Player, Enemy}) Kill(game, camp);
    game.FinishTurn();

    int cell = 0;
    for (int star : {1, 3, 1, 2}) game.Place(Player, std::array{200, 0, 1, -199}[size_t(cell++)], Polly, star);
    game.StartTurn();
    std::vector<int> rows;
    for (const MonsterEntity* monster : game.Entities().GetMonstersByCamp(Player)) rows.push_back(monster->ID);
    std::ranges::sort(rows);
    EXPECT_EQ(rows, (std::vector{5210011, 5210011, 5210012, 5210013}));
    EXPECT_NEAR(WaveLife(game, Player), firstLife / 0.8 * 0.9 * (1 + 1 + 1.8 + 3.3), 90);

    for (ECamp camp : {Player, Enemy}) Kill(game, camp);
    game.FinishTurn();
    game.Battle().Surrender(Enemy);
    EXPECT_EQ(game.PlayToTheEnd(), EBattleState::Win);
}

TEST(BattleFlow, AWavesBarCountsTheLifeThatItsCardsGive) {
    constexpr int chum = 3;
    BattleDriver game;
    RecordingDisplay display(game);
    for (int times = 0; times < 3; ++times)
        game.Battle().Context.Cards().SelectSkillList(chum, game.Battle().TopPlayerDataInsID);
    game.StartTurn();
    const auto wave = game.Entities().GetMonstersByCamp(Enemy);
    game.WaitUntil([&] { return std::ranges::all_of(wave, &MonsterEntity::IsBorn); }, "the whole wave");
    game.Frame();
    EXPECT_EQ(display.EnemyBar.second, 1);
    game.Battle().Context.Cards().SelectSkillList(chum, game.Battle().TopPlayerDataInsID);
    game.Frame();
    EXPECT_NEAR(display.EnemyBar.first, WaveLife(game, Enemy), 1);
    for (MonsterEntity* monster : wave)
        monster->AttrComponent->SetValue(AttrType::HP, {.Override = monster->GetAttValueF(AttrType::MaxHP) / 2});
    game.Battle().UI().UpdateMonsterHP(Enemy);
    game.Frame();
    EXPECT_NEAR(display.EnemyBar.second, 0.5, 0.01);
}

TEST(BattleFlow, TheFifthWaveMeltsIntoABoss) {
    BattleDriver game;
    for (int turn = 1; turn < 5; ++turn) PlayTurn(game, {});
    game.StartTurn();
    const int waveLife = WaveLife(game, Enemy);
    RecordingDisplay display(game);
    game.WaitUntil([&] { return game.Battle().Waves(Enemy).IsBossWave == WaveBossState::BossBattle; }, "the boss");
    game.Step(1500ms);

    const engine::RecycledVector<MonsterEntity*> monsters = game.Entities().GetMonstersByCamp(Enemy);
    ASSERT_EQ(monsters.size(), 1u);
    EXPECT_TRUE(monsters[0]->IsBoss());
    EXPECT_NEAR(monsters[0]->GetAttValue(AttrType::HP), waveLife * 0.6, 3);
    EXPECT_LT(monsters[0]->Position().y, -2);
    for (ECamp camp : {Player, Enemy}) SetAll(game, camp, AttrType::Speed, 150000);
    game.FinishTurn();
    EXPECT_EQ(std::pair(game.Battle().PlayerHp(), game.Battle().OpponentHp()), std::pair(3, 3));
}

TEST(BattleFlow, ABossTurnShowsItsPanelAlsoForACrewWithoutMonsters) {
    BattleDriver game({.Crew = {{Polly, Redbeard}}});
    RecordingDisplay display(game);
    game.Battle().Context.BossID = {{1, 4010010, 6000}};
    game.StartTurn();
    game.WaitUntil([&] { return game.Battle().Waves(Enemy).IsBossWave == WaveBossState::BossBattle; }, "the boss");
    EXPECT_TRUE(display.IsWavePanelUp);
}

TEST(BattleFlow, AFaultInOneStepOfATurnDoesNotStopTheBattle) {
    struct Faulty : SystemBase {
        void OnBeginWave(ECamp) override { throw std::runtime_error("a faulty wave"); }
        void OnEndTurn() override { throw std::runtime_error("a faulty turn's end"); }
    };
    BattleDriver game;
    game.Battle().AddSystem<Faulty>();
    game.Battle().Context.BossID = {{2, 4711, 6000}};
    ExpectLog("a faulty wave");
    ExpectLog("a faulty turn's end");
    ExpectLog("XMonsterCfg has no named row 4711");
    PlayTurn(game, {Enemy});
    EXPECT_EQ(game.Battle().PlayerHp(), 3);
    PlayTurn(game, {});
    EXPECT_EQ(game.Battle().GetCurrTurnNum(), 2);
    PlayTurn(game, {Player});
    EXPECT_EQ(std::pair(game.Battle().PlayerHp(), game.Battle().OpponentHp()), std::pair(3, 3));
}

TEST(BattleFlow, TheTimersOfMonstersCountSeconds) {
    BattleDriver game;
    MonsterEntity& monster = game.Send(Enemy, 5210011, 1000, 0);
    bool isOver = false;
    monster.SetTimeCD(4, [&] { isOver = true; });
    game.Step(2900ms);
    EXPECT_FALSE(isOver);
    game.Step(1200ms);
    EXPECT_TRUE(isOver);
}

TEST(BattleFlow, AFreeCaptainLevelIsTakenWithoutAHud) {
    BattleDriver game;
    const RecordingDisplay display(game);
    PlayerEntity& player = game.Side(Player);
    player.GetPriceCorrection(EBattleOperation::UpgradeCaptain).OnceCorrection = -player.GetCaptainNextLvPrice();
    player.UpdateSilverCoin();
    EXPECT_EQ(game.Side(Player).CaptainLevel, 2);
    EXPECT_EQ(game.Side(Player).SilverCoin, 80);
}

TEST(BattleFlow, TheTutorialsNextSummonDoesNotReachAnotherBattle) {
    BattleDriver game;
    BattleHooks::Ins().IsGuideMix = true;
    game.LeaveBattle();
    game.StartBattle();
    EXPECT_FALSE(BattleHooks::Ins().IsGuideMix);
}

TEST(BattleFlow, APausedBattleStandsStillAndARevivalClearsTheBoard) {
    BattleDriver game;
    const engine::Ref<HeroEntity> hero = game.Place(Player, 200, Polly);
    const engine::Ref<MonsterEntity> monster = game.Send(Player, 5210011);
    game.Step(1s);
    GameManager::Ins()->PauseBattle();
    const engine::Vector3 position = monster->Position();
    const float time = game.Battle().BattleTime();
    game.Step(1s);
    EXPECT_EQ(monster->Position(), position);
    EXPECT_EQ(game.Battle().BattleTime(), time);
    GameManager::Ins()->UnPauseBattle();
    game.Step(1s);
    EXPECT_NE(monster->Position(), position);

    game.Battle().HeroRelive();
    EXPECT_FALSE(hero || monster);
    game.Place(Player, 200, Polly);
    game.Battle().IncReliveCount(-1);
    game.Battle().OnHeroDeath();
    EXPECT_EQ(game.Battle().BattleState, EBattleState::Lose);
}

TEST(BattleFlow, ABattleThatCannotLoadLeadsBackToTheCity) {
    GameDriver game;
    game.EnterCity();
    ExpectLog("The battle could not be loaded");
    ZaveDedi::SceneMgr().LoadScene<XScene>({CombatType::Main, 4711});
    game.WaitUntil([] { return ZaveDedi::SceneMgr().GetCurScene<XScene>(); }, "the battle scene");
    game.WaitUntil([&] { return ZaveDedi::SceneMgr().GetCurScene<MainScene>() && game.IsInCity(); }, "the city");
    EXPECT_EQ(GameManager::Ins(), nullptr);
}

TEST(BattleFlow, NothingStartsOrEndsTheFightWhileTheSceneLoads) {
    GameDriver game;
    game.EnterCity();
    ZaveDedi::SceneMgr().LoadScene<XScene>({CombatType::Main, 1});
    game.WaitUntil(CurrentBattle, "the battle");
    CurrentBattle()->Context.StartGame();
    CurrentBattle()->Surrender(Player);
    EXPECT_EQ(CurrentBattle()->BattleState, EBattleState::Init);

    game.WaitUntil([] { return ZaveDedi::SceneMgr().CurScene()->IsLoadedFinished(); }, "the scene");
    EXPECT_TRUE(CurrentBattle()->InBattle());
    game.Step(2s);   // the map's own call must not begin it again
    EXPECT_EQ(CurrentBattle()->BottomPlayerEntity()->SilverCoin, 80);
}

TEST(BattleFlow, TheTutorialIsAskedForItsSteps) {
    BattleDriver game;
    game.LeaveBattle();
    std::vector<int> steps;
    BattleHooks::Ins().CheckGuideCombatComplete = [] { return false; };
    BattleHooks::Ins().CheckAndDoGuide = [&](int guideId) { return steps.push_back(guideId), false; };
    game.StartBattle({.ChallengeTimes = 1, .MonsterKinds = 1});

    // The player's short first wait starts the opponent's wave too, before his own wait has ended.
    game.Step(3500ms);
    ASSERT_TRUE(game.Battle().IsSelfTurn(Enemy));
    const WaveSystem& waves = game.Battle().Waves(Enemy);
    EXPECT_EQ(waves.GetCurrTurnNum(), 0);
    EXPECT_NE(waves.SpawnInfos.at(0).HeroID, waves.SpawnInfos.at(1).HeroID);
    game.FinishTurn();
    EXPECT_EQ(steps, (std::vector{100, 120}));

    game.Battle().GetCombatant(Enemy)->HP = 1;
    EXPECT_EQ(game.Battle().GetCaptainEntity(Player)->SkillRemainCd, CaptainEntity::LockedByGuide);
    RecordingDisplay display(game);
    game.WaitUntil([&] { return game.Battle().IsSelfTurn(Player); }, "the second turn");
    EXPECT_EQ(display.Times, (std::vector{7, 6, 5, 4, 3, 2, 1, 0})) << "the clock counts down to the turn";
    game.Step(2s);
    EXPECT_EQ(steps, (std::vector{100, 120, 141}));
    EXPECT_EQ(game.Battle().GetCaptainEntity(Player)->SkillRemainCd, 0);
}

TEST(BattleFlow, TurnsAndTheResultAreReportedEvenWithoutACaptain) {
    BattleDriver game({.Crew = {{Polly, Puff}}});
    std::map<std::string, engine::Json, std::less<>> events;
    AnalyticsHooks::Ins().Track = [&](std::string_view event, std::string properties, bool) {
        events[std::string(event)] = engine::ParseJson(properties).value();
    };
    game.Place(Player, 200, Polly, 2);
    PlayTurn(game, {Player});
    game.Battle().Surrender(Enemy);
    game.PlayToTheEnd();

    const engine::Json& turn = events.at("rank_turn_result");
    EXPECT_EQ(turn["opponent_hp"], 3);
    EXPECT_EQ(turn["player_hero_list"].dump(), "[501001,2]");
    EXPECT_EQ(turn["player_monster_list"].dump(), "[5210012,2,5210011,1,5210011,1]");
    const engine::Json& result = events.at("rank_battle_result");
    EXPECT_EQ(result["rank_result"], 1);
    EXPECT_EQ(result["player_hero"].dump(), "[501001,1,521001,1]");
    EXPECT_TRUE(result["player_captain"].empty());
    EXPECT_EQ(result["opponent_captain"][0], Redbeard);
    EXPECT_EQ(result["fight_wave_time"].size(), 1u);
    AnalyticsHooks::Ins().Track = nullptr;
}

TEST(BattleFlow, ADeadMonsterStaysRegisteredUntilItIsReused) {
    BattleDriver game;
    MonsterEntity& first = game.Send(Enemy, 5250011);   // of no crew, so the pool has no other
    const EntityRef firstLife = first;
    for (float frozen : {1.f, 0.f}) first.AttrComponent->SetValue(AttrType::Frozen, {.Override = frozen});
    EXPECT_TRUE(first.MoveComp->PreCanMove);
    first.SetDead();
    game.Step(150ms);
    EXPECT_TRUE(game.Entities().IsMonsterAllDead(Enemy));
    EXPECT_FALSE(game.Entities().CheckTargetMonsterTypeAllDie(Enemy, std::array{5250011}));

    // The end of the first life's animation must not release the second life.
    game.Entities().ReleaseAllMonster();
    MonsterEntity& second = game.Send(Player, 5250012);
    EXPECT_EQ(&second, &first);
    EXPECT_FALSE(firstLife || second.MoveComp->PreCanMove);
    game.Step(2s);
    EXPECT_EQ(game.Entities().GetMonstersByCamp(Player).size(), 1u);
    EXPECT_FALSE(second.IsDead());
    EXPECT_FALSE(game.Entities().MonsterLimit(28));
    EXPECT_TRUE(game.Entities().MonsterLimit(29));
}

TEST(BattleFlow, ASnapshotOfHeroesCanBeReadBack) {
    BattleDriver game({.Crew = {{Polly, Pincer}}});
    HeroEntity& polly = game.Place(Player, 200, Polly, 3);
    polly.AttrComponent->SetValue(AttrType::ShieldHP, {.Add = 5});
    OpponentData written("7"), read("7");
    const OpponentHero hero = written.Add(polly);
    EXPECT_FALSE(hero.Skills.empty() || hero.Attribute.Has(int(AttrType::ShieldHP)));
    EXPECT_EQ(hero.Attribute.Get(int(AttrType::BasicAtk)), polly.GetAttValue(AttrType::BasicAtk));
    EXPECT_EQ(written.Body.Add(polly, 500).Attribute.Get(int(AttrType::MaxHP)), 500);

    read.Deserialize(written.Body.ToJSON());
    EXPECT_EQ(read.GetOpponents(), written.GetOpponents());
    EXPECT_THROW(read.Deserialize("AAAA"), std::runtime_error);
}

TEST(BattleSystems, OneThatIsRemovedIsDisposedAndCalledNoMore) {
    static int updates, disposals;
    struct Probe : SystemBase {
        void OnUpdate() override { ++updates; }
        void OnDispose() override { ++disposals; }
    };
    BattleDriver game;
    EXPECT_TRUE(game.Battle().TryAddSystem<Probe>());
    EXPECT_FALSE(game.Battle().TryAddSystem<Probe>());
    for (int frame = 0; frame < 2; ++frame) {
        game.Frame();
        game.Battle().RemoveSystem<Probe>();
    }
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(disposals, 1);
}

TEST(BattleSystems, ABaseClassFindsAllItsSystemsButRemovesNone) {
    BattleDriver game;
    MainBattle& battle = game.Battle();
    battle.RemoveSystem<WaveSystem>();
    EXPECT_EQ(battle.GetSystems<WaveSystem>(), (std::vector{&battle.Waves(Player), &battle.Waves(Enemy)}));
    EXPECT_EQ(battle.GetSystems<SystemBase>().size(), 9u);
}

TEST(BattleFlow, ACancelledBattleStartsNoFurtherTurn) {
    BattleDriver game;
    game.Battle().CancelBattle();
    game.Battle().GMEndWave();
    game.Step(4s);
    EXPECT_EQ(game.Entities().GetMonsterNum(), 0);
}
