/*
 * Sets up one ladder battle and describes the windows that are shown over it. The stage calls
 * Load, waits for HasBegun, then calls StartTurn, plays on for a while and pauses; Leave goes back
 * to the city. The samples build their arguments from that running battle or change its open
 * windows through WhenOpen. Since they share the battle and its main window, what one sample sets
 * can still be seen in later ones, and their order counts.
 */
#include "battle/XScene.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/HeroOperateSystemBase.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/view/StatisticsWindow.h"
#include "battle/view/XBannerWindow.h"
#include "battle/view/XBossInfoWindow.h"
#include "battle/view/XCaptainSkillWindow.h"
#include "battle/view/XDetailWindow.h"
#include "battle/view/XEmojiWindow.h"
#include "battle/view/XMainWindow.h"
#include "battle/view/XPauseWindow.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/PerRun.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/WindowKit.h"
#include "net/MatchDataManager.h"
#include "tables/AttributeCfg.h"
#include "tables/HatchMonsterTypeCfg.h"
#include "tools/windows/SampleBattle.h"
#include "tools/windows/WindowSamples.h"

namespace tools {

using namespace game;
using namespace game::battle;
using engine::Args;

namespace {

// Cells are named by index. StartTurn places a Polly on PollyCell in both camps and puts no hero
// on EmptyCell.
constexpr int PollyId = 501001, PollyCell = 200, EmptyCell = -199;

// Carries the player's cups from Load to StartTurn, while the save holds 0.
int cupsBeforeLoading = 0;

// Needs a running battle, so it may be used in Prepare or WhenOpen but not while the list of
// samples is made.
MainBattle& Battle() { return *GameManager::Battle(); }

BattleBlock& Cell(ECamp camp, int index) { return *Battle().GetMapSystem()->GetTileBlocksByCamp(camp).GetBlock(index); }

template <class Presenter>
Presenter& Window() {
    // The window has to be open; there is no check for null.
    return *ZaveDedi::UIMgr().GetWindow<Presenter>();
}

WindowSample InBattle(std::string window, std::string state, Args args = {}, engine::Callback<void()> whenOpen = {}) {
    // For arguments that are known beforehand. Those that depend on the battle need a Prepare of
    // their own.
    return {std::move(window), std::move(state), [args] { return args; }, true, std::move(whenOpen)};
}

WindowSample OfCell(std::string state, int index) {
    // Looks the cell up only when the sample is opened, since there is no battle yet when the list
    // is made.
    const auto prepare = [index] {
        BattleBlock& cell = Cell(ECamp::Player, index);
        return Args{cell.HeroEntity, &cell};
    };
    return {"XRoleDetail", std::move(state), prepare, true};
}

WindowSample OfBanner(std::string state, BannerItem item) { return InBattle("XBanner", std::move(state), {item}); }

// The same banner serves for every outcome of a turn; only the defence result and the player's
// damage differ.
WindowSample OfTurn(std::string state, ERoundDefensive outcome, bool isHurt) {
    return OfBanner(std::move(state),
                    {.Type = EBannerType::Round, .Defensive = outcome, .PlayerOnHurt = isHurt, .Silver = 60});
}

Args TakeCards() {
    // Card 1 is picked three times here and card 8 twice below, so that the lists have repeated
    // picks beside single ones. The picks are made again for each sample that uses this function.
    for (int card : {1, 1, 1, 2, 7, 13, 20}) Battle().Cards().SelectSkillList(card, LocalPlayerInsID);
    for (int card : {3, 8, 8}) Battle().Cards().SelectSkillList(card, Battle().TopPlayerDataInsID);
    return {};
}

void ShowBoss() {
    XBossInfoView& view = Window<XBossInfoPresenter>().View();
    // Fills the view directly, so no boss has to be in the battle.
    view.SetBossInfo("BossHead_4010010", Text("R7_Battle_Tip15", 5), Text("BossName_4010010"), Text("BossDes_4010010"));
    view.Part("stage/random_Com").SetVisible(false);
    view.ShowBossInfo();
}

void ShowCutIns() {
    for (const auto& [camp, path] : {std::pair{ECamp::Player, "my"}, {ECamp::Opponent, "oppo"}}) {
        auto& window = Window<XCaptainSkillPresenter>();
        window.PlayAnim(camp, camp == ECamp::Player ? "captain_beard" : "captain_anne");
        engine::Transition& anim = window.View().Part<engine::UiComponent>(path).GetTransition("anim");
        // Starts the motion anew and pauses it at once, so that both cut-ins hold still while the
        // stage plays on.
        anim.Play(1, 0, {}, 0.6f);
        anim.Pause();
    }
}

// A lobby late in its game, over the ladder battle.
void ShowLobby() {
    constexpr std::pair<const char*, int> players[] = {{"Anne Bonny", 4}, {"Player88412", 3},           {"ทะเลคราม", 3},
                                                       {"黑胡子船长", 2}, {"THE TERROR OF TORTUGA", 1}, {"Salty", 0},
                                                       {"Player88907", 0}};
    // The standings hold pointers to these opponents, and the window may use them after this
    // function has returned. Local objects would be gone by then.
    static engine::PerRun<std::array<Opponent, std::size(players)>> opponents;
    // The player takes slot 0, so the others get slots 1 to 7 from the size of the list and lie at
    // slot - 1 in the array.
    LobbyStandings standings = {{0, &Battle().Context.PlayerData}};
    for (const auto& [name, hearts] : players) {
        const int slot = int(standings.size());
        // Starts from a copy of the battle's real opponent, so that fields not set below still
        // have usable values.
        Opponent& opponent = (*opponents)[size_t(slot - 1)] = *Battle().GetCombatant(ECamp::Opponent);
        opponent.InsID = 11 * slot;
        opponent.Uname = name;
        opponent.HP = hearts;
        opponent.Icon = opponent.Area = slot;
        opponent.Cup = 1240;
        standings.push_back({slot, &opponent});
    }
    XMainPresenter& hud = Window<XMainPresenter>();
    // Changes the ladder's main window over to the chess layout before it is given the standings.
    hud.View().ShowPlayers(CombatType::AutoChess);
    hud.View().SetChessView();
    hud.RefreshChessView(standings, 33, LocalPlayerInsID, false);
}

Args Attributes() {
    std::vector<AttrStruct> attributes;
    const auto add = [&](AttrType type, const char* icon, float base, float now) {
        // A reference into the table, not a copy, because the attribute keeps its address.
        const auto& row = GetRow<AttributeCfg>(int(type));
        attributes.push_back({type, &row, icon, std::string(row.Text), std::string(row.Text), base, now});
    };
    // The four rows show a value that has risen, one that is unchanged, one that has fallen and
    // one that started from 0.
    add(AttrType::BasicAtk, "icon_atk", 32, 48);
    add(AttrType::MaxHP, "icon_hp", 12500, 12500);
    add(AttrType::Speed, "icon_speed", 16000, 12000);
    add(AttrType::AtkSpeed, "icon_atk_speed", 0, 1250);
    return {attributes};
}

}   // namespace

// Fills in by hand what a search for an opponent would have left behind, then loads the battle
// scene. The match data has to be complete before LoadScene.
void SampleBattle::Load() {
    GetData<PlayerDB>().ChallengeTimes = 3;
    OpponentMatchData opponent;
    opponent.uname = "BLACKFIN";
    for (int heroId : {501001, 504001, 507001, 508001, 521001, 525001, 526001, 528001, 602001})
        opponent.dress_heros.push_back(std::make_shared<HeroData>(heroId, 2));
    MatchDataManager& match = MatchDataManager::Ins();
    match.RefreshSelfData();
    match.HatchMonsterType = FindRow<HatchMonsterTypeCfg>(4);
    match.OpponentDataList = {opponent};
    ShownOpponent::Ins() = {120, "BLACKFIN", 2, 0};
    // The samples name cells of the first rank's map, whatever rank other samples have given the player.
    cupsBeforeLoading = GetData<PlayerDB>().CupNum;
    // Stays 0 until StartTurn, so the cups have to be kept aside first.
    GetData<PlayerDB>().CupNum = 0;
    ZaveDedi::SceneMgr().LoadScene<XScene>({CombatType::Main, 1});
}

bool SampleBattle::Exists() { return CurrentBattle() != nullptr; }

// The battle object exists before the fight has begun, so this asks for more than Exists does. The
// stage calls it on each frame of loading, when there may be no battle at all.
bool SampleBattle::HasBegun() { return CurrentBattle() && CurrentBattle()->InBattle(); }

void SampleBattle::StartTurn() {
    // The battle has begun and its map is chosen, so the cups can be given back.
    GetData<PlayerDB>().CupNum = cupsBeforeLoading;
    // If it were still open when the stage notes the battle's windows, Clear would leave it open
    // from then on.
    if (BasePersenter* versus = ZaveDedi::UIMgr().GetWindowWithName("Match")) versus->Close();
    HeroOperateSystemBase& heroes = *Battle().GetHeroOperateSystem();
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
        heroes.PlaceHero(Cell(camp, PollyCell), {.Star = 2, .HeroId = PollyId});
        heroes.PlaceHero(Cell(camp, 0), {.Star = 2, .HeroId = PollyId});
        // Cell 1 gets a hero of three stars, cells 201 and -1 get one star each. No HeroId is
        // given for these, unlike for the two Pollys.
        for (int index : {1, 201, -1}) heroes.PlaceHero(Cell(camp, index), {.Star = index == 1 ? 3 : 1});
    }
    // Comes after the placing, so that the heroes are on the map when the wave ends.
    Battle().GMEndWave();
}

// Only starts the way back; the stage plays on until the battle is gone and the city has loaded.
void SampleBattle::Leave() {
    GameManager::Ins()->ExitBattle();
    BattleHooks::Ins().BackToCity({});
}

std::vector<WindowSample> BattleSamples() {
    // Finds the window at the time of the call. The return type is spelled out because a lambda
    // would otherwise return a copy.
    const auto hud = []() -> XMainPresenter& { return Window<XMainPresenter>(); };
    return {
        InBattle("XMain", "wave"),
        OfCell("hero", PollyCell),
        OfCell("summon", EmptyCell),
        OfTurn("hurt", ERoundDefensive::PlayerFail, true),
        OfTurn("held", ERoundDefensive::AllSuccess, false),
        OfBanner("start", {.Type = EBannerType::RoundStart}),
        OfBanner("wake", {.Type = EBannerType::Wake, .HeroId = PollyId}),
        OfBanner("surrender", {.Type = EBannerType::Surrender, .Camp = ECamp::Opponent}),
        InBattle("XSurrender", "question"),
        InBattle("BattleReport", "win", {EBattleState::Win, CombatType::Main}),
        InBattle("BattleReport", "loss", {EBattleState::Lose, CombatType::Main}),
        InBattle("SkillSelection", "offer", {1}),
        {"Statistics", "own", TakeCards, true},
        {"Statistics", "opponent", TakeCards, true, [] { Window<StatisticsPresenter>().SetEnemyData(); }},
        InBattle("XCaptainSkill", "both", {}, ShowCutIns),
        InBattle("XBossInfo", "boss", {}, ShowBoss),
        InBattle("XRelive", "free"),
        {"XPause", "opponents", TakeCards, true, [] { Window<XPausePresenter>().SetEnemySelections(); }},
        {"XDetail", "attributes", Attributes, true},
        // Last, because these windows stay open with what they show.
        InBattle("XMain", "lobby", {}, ShowLobby),
        InBattle("XMain", "odds", {},
                 [hud] {
                     // Shows the odds on both sides; they stay until the "crew" sample hides them.
                     hud().ShowSummonProbability(ECamp::Player);
                     hud().ShowSummonProbability(ECamp::Opponent);
                     hud().SetEndCD(true, 9);
                     hud().View().Part("boss").SetVisible(true);
                 }),
        InBattle("XMain", "crew", {},
                 [hud] {
                     // Takes back the odds of the sample before, which would otherwise still be
                     // shown.
                     hud().View().Captain(ECamp::Player).HideSummonProbability();
                     hud().View().Captain(ECamp::Opponent).HideSummonProbability();
                     hud().SetMainBattleArray(ECamp::Player);
                 }),
        InBattle("XMain", "lobby crew", {},
                 [hud] {
                     // Sets the lobby up again, so this sample also works when it is opened by
                     // itself. The avatars must be there before one is clicked.
                     ShowLobby();
                     hud().View().Part("list_chess_avatar/n5").FireClick();
                 }),
        InBattle("XEmoji", "list", {},
                 [] {
                     // Goes through the button's own handler to open the list, then lets the
                     // opponent send an emoji, so both are in one picture.
                     Window<XEmojiPresenter>().ClickEmojiBtn();
                     Window<XEmojiPresenter>().SendMainEmoji(ECamp::Opponent, 1);
                 }),
    };
}

}   // namespace tools
