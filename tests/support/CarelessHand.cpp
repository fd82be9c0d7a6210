#include "support/CarelessHand.h"
#include "engine/core/Callback.h"

#include "app/MainScene.h"
#include "battle/core/BattleContext.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/record/DBNameConfig.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/app/AppState.h"
#include "engine/app/Screen.h"
#include "engine/core/task/Post.h"
#include "engine/input/Input.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/Loader.h"
#include "engine/ui/control/TextInput.h"
#include "framework/define/GameConfig.h"
#include "framework/scene/SceneManager.h"
#include "framework/table/Rows.h"
#include "support/GuideDriver.h"
#include "tables/ItemsCfg.h"

#include <fmt/format.h>

#include <algorithm>
#include <thread>

using namespace game;
using namespace std::chrono_literals;
using engine::Clock;
using engine::Input;
using engine::UiObject;
using engine::UiRoot;
using engine::Vector2;
using Kind = engine::InputEvent::Kind;
namespace ItemId = GameConfig::ItemId;

namespace {

constexpr int64_t firstStart = 1'797'408'000;   // 2026-12-16 08:00 UTC
constexpr int64_t day = 24 * 60 * 60;
constexpr size_t actionsKept = 30;

// Seconds of game time. In the city it heads for the Battle tab after the first, and is stuck after the second.
constexpr double longestStroll = 90, longestInCity = 400, longestBattle = 1500;
constexpr double longestWait = 40;   // without anything to tap

constexpr std::string_view waysOut[] = {"close", "back", "mask", "exit", "cancel", "return", "com_tag/btn3"};
constexpr std::string_view serverErrors[] = {"[NetworkError]", "[ServerError]", "the reply's data"};
constexpr std::string_view waysToLadder[] = {"MainLevelWin/btn_challenge"};
constexpr std::string_view waysToChess[] = {"com_tag/btn4", "SelectAreaWin/ActMain/btn_sure",
                                            "ChessWin/comp_main/btn_challeng"};
constexpr const char* typedTexts[] = {
    "Anne", " ", "[b]{9}", "<br>'\"\\", "海盗ไทย😀", "-1", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"};

bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

bool ContainsAny(std::string_view text, std::span<const std::string_view> parts) {
    return std::ranges::any_of(parts, [&](std::string_view part) { return Contains(text, part); });
}

const BaseScene* LoadedScene() {
    const auto* scenes = engine::Host::Ins().Get<SceneManager>();
    const BaseScene* scene = scenes && !scenes->IsSwitchScene() ? scenes->CurScene() : nullptr;
    return scene && scene->IsLoadedFinished() ? scene : nullptr;
}

bool IsInCity() { return dynamic_cast<const MainScene*>(LoadedScene()) != nullptr; }

std::vector<std::string> OpenWindows() {
    const auto* windows = engine::Host::Ins().Get<UIManager>();
    std::vector<std::string> names = UIManager::WindowNames();
    std::erase_if(names, [&](const std::string& name) { return !windows || !windows->GetWindowWithName(name); });
    return names;
}

// Calls the function for everything that is shown, with a path such as "MailWin/list/btn_get".
void VisitShown(UiObject& object, const std::string& path,
                const engine::Callback<void(UiObject&, const std::string&)>& visit) {
    if (!object.IsShown()) return;
    visit(object, path);
    const auto* parent = dynamic_cast<engine::UiComponent*>(&object);
    if (const auto* loader = dynamic_cast<engine::Loader*>(&object)) parent = loader->Content();
    if (const auto* window = dynamic_cast<BaseView*>(&object)) parent = window->Content();
    for (int index = 0; parent && index < parent->ChildCount(); ++index) {
        UiObject& child = *parent->ChildAt(index);
        const auto* view = dynamic_cast<BaseView*>(&child);
        const std::string name = view                   ? view->PackageName()
                                 : child.Name().empty() ? std::to_string(index)
                                                        : child.Name();
        VisitShown(child, path.empty() ? name : path + "/" + name, visit);
    }
}

bool TakesTaps(const UiObject& object) {
    using namespace engine::UiEvents;
    return object.HasHandler(Click) || object.HasHandler(TouchBegin) || object.IsDraggable() ||
           (object.Parent() && object.Parent()->HasHandler(ClickItem)) ||
           dynamic_cast<const engine::Button*>(&object) || dynamic_cast<const engine::TextInput*>(&object);
}

// A placeholder that nobody filled, or a countdown below zero.
bool LooksBroken(std::string_view text) {
    return Contains(text, "{0") || Contains(text, "{1") || Contains(text, ":-") || Contains(text, "x-") ||
           Contains(text, "NaN");
}

void Feed(Kind what, Vector2 place, int pointer = 0) {
    const Vector2 pixels = place * UiRoot::Get().PixelsPerUnit();
    Input::Feed({.What = what, .Pointer = pointer, .Position = {pixels.x, float(engine::Screen::Height()) - pixels.y}});
}

void Give(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count, ""); }

}   // namespace

CarelessHand::CarelessHand(Options options)
    : _options(options), _random(options.Seed), _listener([this](engine::LogLevel level, std::string_view line) {
          const std::lock_guard lock(_logMutex);
          if (level >= engine::LogLevel::Error) _errors.emplace_back(level, line);
      }) {
    _deviceTime = firstStart + _random.Range(0, 28) * day;
    _nextMishap = options.MishapSeconds;
    _strollUntil = options.StrollSeconds;
    Start();
    if (options.Who == Player::Veteran) MakeVeteran();
}

CarelessHand::~CarelessHand() { _game->Server().Behave(); }

void CarelessHand::Play(std::chrono::duration<double> gameTime) {
    for (const double end = _now + gameTime.count(); _now < end;) {
        Act();
        // Mostly at a player's pace, sometimes faster than any window can open.
        Wait(Chance(0.25f) ? _random.Range(0.f, 0.1f) : _random.Range(0.2f, 0.9f));
        Check();
        if (_now >= _nextMishap) CauseMishap();
    }
}

std::string CarelessHand::Situation() const {
    return fmt::format("  {} with seed {}, after {:.1f} s\n  open: {}\n    {}\n",
                       _options.Who == Player::Veteran ? "veteran" : "newcomer", _options.Seed, _now,
                       fmt::join(OpenWindows(), " "), fmt::join(_lastActions, "\n    "));
}

void CarelessHand::Start() {
    if (_options.Who == Player::Newcomer)
        _game = std::make_shared<GuideDriver>(_device.Path());
    else
        _game = std::make_shared<GameDriver>(_device.Path());
    if (_options.Attach) _attached = _options.Attach(*this);
    engine::SeedRun(_random.Bits());
    Clock::SetDeviceNow(_deviceTime);
    _lastWayOut = _lastTarget = _now;
    _serverUpsetUntil = 0;
    _isServerHolding = _isInBattle = false;
}

void CarelessHand::MakeVeteran() {
    constexpr int chipType = 10, cardType = 9;
    while (!IsInCity() && _now < longestInCity) Act();
    PlayerDB& player = GetData<PlayerDB>();
    player.Lv = _random.Range(5, 30);
    player.MaxCupNum = _random.Range(1100, 4200);
    player.CupNum = int(player.MaxCupNum);
    for (const ItemsCfg& item : AllRows<ItemsCfg>()) {
        if (item.Type == cardType) Give(item.ID, 1);
        if (item.Type == chipType) Give(item.ID, _random.Range(0, 2000));
    }
    Give(ItemId::Gold, 500'000);
    Give(ItemId::Diamond, 20'000);
    Restart();
}

void CarelessHand::Restart() {
    Note("restart");
    ++Restarts;
    if (IsInCity()) {
        if (_options.Who == Player::Newcomer && !GetData<PlayerDB>().CupAddNum && GetData<PlayerDB>().CupNum > 0) {
            GetData<PlayerDB>().CupAddNum = _random.Range(0, 250);
            Give(ItemId::Exp, _random.Range(0, 300));
        }
        for (const int id : {ItemId::Gold, ItemId::Diamond}) _savedGoods[id] = SimDataManager::Ins().GetResItemNum(id);
        CheckSaved();
    }
    _deviceTime = Clock::DeviceNow() + (Chance(0.5f) ? _random.Range(1, 3600) : _random.Range(1, int(9 * day)));
    if (_isServerHolding) _game->Server().Behave();   // or quitting waits in real time
    _attached.reset();
    _game.reset();
    Start();
    if (Restarts > 1 && Chance(0.2f)) UpsetServer();
}

void CarelessHand::Frame() {
    _game->Frame();
    _now += 1.0 / 60;
    if (_serverUpsetUntil > 0 && _now >= _serverUpsetUntil) {
        Note("the server behaves");
        _game->Server().Behave();
        _serverUpsetUntil = 0;
        _isServerHolding = _isWorkSlow = false;
    }
    AwaitOutsideWork();
    if (!_savedGoods.empty() && IsInCity())
        for (const auto& [id, count] : std::exchange(_savedGoods, {}))
            if (SimDataManager::Ins().GetResItemNum(id) < count)
                Report(fmt::format("a restart lost some of item {}", id));
}

// Requests and disk writes take real time. Finishing them between two frames makes the run independent of the
// machine's speed. Work that takes longer is waiting for game time, such as the pause before a retry.
void CarelessHand::AwaitOutsideWork() {
    if (!engine::OutsideWork::IsAnyOpen()) _isWorkSlow = false;
    if (_isWorkSlow || _isServerHolding) return;
    const auto end = std::chrono::steady_clock::now() + 1s;
    while (engine::OutsideWork::IsAnyOpen() && !_isWorkSlow) {
        std::this_thread::sleep_for(100us);
        engine::RunPosted();
        engine::Loop::At(engine::Step::Deliveries).Call();
        _isWorkSlow = std::chrono::steady_clock::now() > end;
    }
}

void CarelessHand::Wait(double seconds) {
    for (const double end = _now + seconds; _now < end;) Frame();
}

void CarelessHand::Act() {
    ++Actions;
    const std::vector<Target> targets = FindTargets();
    if (!targets.empty()) _lastTarget = _now;
    const Target* target = Choose(targets);
    const Target* second = Chance(0.3f) ? target : Choose(targets);
    const Vector2 cell = AnyCell();
    const bool isOnBoard = _isInBattle && !UiRoot::Get().HitTest(cell) && !std::ranges::count(_open, "XRoleDetail");
    const float die = _random.Unit();
    if (UiRoot::Get().Focused() && Chance(0.6f)) {
        Type();
    } else if (isOnBoard && Chance(0.7f)) {
        Note(fmt::format("cell at {:.0f} {:.0f}", cell.x, cell.y));
        Chance(0.9f) ? Tap(cell) : Drag(cell, AnyCell());
    } else if (!target || !second || die < 0.08f) {
        const Vector2 place = Anywhere();
        Note(fmt::format("tap {:.0f} {:.0f}", place.x, place.y));
        Tap(place);
    } else if (die < 0.18f) {
        Note("drag from " + target->Path);
        Drag(target->Place, Anywhere());
    } else if (die < 0.24f) {
        Note("two fingers on " + target->Path + " and " + second->Path);
        TapBoth(target->Place, second->Place);
    } else if (die < 0.32f) {
        Note("tap " + target->Path + " and at once " + second->Path);
        Tap(target->Place);
        Tap(second->Place);
    } else {
        Note("tap " + target->Path);
        ++_taps[target->Path];
        Tap(target->Place);
    }
}

// Also checks the texts on the way.
std::vector<CarelessHand::Target> CarelessHand::FindTargets() {
    UiRoot& root = UiRoot::Get();
    std::vector<Target> targets;
    VisitShown(root, "", [&](UiObject& object, const std::string& path) {
        const auto* label = dynamic_cast<engine::TextField*>(&object);
        if (label && LooksBroken(label->Text())) Report(path + " reads \"" + label->Text() + '"');
        if (!TakesTaps(object)) return;
        // The middle of a backdrop is usually covered.
        for (const float down : {0.5f, 0.03f, 0.97f}) {
            const Vector2 place = object.ToRoot({object.Width() / 2, object.Height() * down});
            const bool isOnScreen = place.x >= 0 && place.y >= 0 && place.x < root.Width() && place.y < root.Height();
            const UiObject* hit = isOnScreen ? root.HitTest(place) : nullptr;
            if (hit && hit->IsInside(object)) return targets.push_back({path, place});
        }
    });
    return targets;
}

const CarelessHand::Target* CarelessHand::Choose(const std::vector<Target>& targets) {
    if (targets.empty()) return nullptr;
    const bool isRestless = !_isInBattle && _now > _strollUntil;
    const bool isLeaving = isRestless || (!_isInBattle && _now - _lastWayOut > longestStroll);
    const bool wantsChess = _wantsChess && _now < _strollUntil + longestStroll;
    std::vector<int> weights;
    for (const Target& target : targets) {
        const std::string& path = target.Path;
        int weight = 100 + 3000 / (1 + _taps[path]);
        if (ContainsAny(path, waysOut)) weight = isLeaving ? 5000 : std::max(weight / 2, 60 * int(targets.size()));
        if (isRestless && (wantsChess ? ContainsAny(path, waysToChess) : ContainsAny(path, waysToLadder)))
            weight = 100'000;
        if (isRestless && (path.starts_with("SearchOpponent") || path.starts_with("ChessMatch")) && Chance(0.9f))
            return nullptr;   // he waits for his opponent
        if (path.ends_with("btn_summon") || path.ends_with("btn_merge")) weight = 3000;
        if (path.ends_with("btn_surrender") && !_maySurrender) weight = 1;
        weights.push_back(weight);
    }
    return &targets[size_t(_random.Weighted(weights))];
}

Vector2 CarelessHand::Anywhere() {
    return {_random.Range(0.f, UiRoot::Get().Width()), _random.Range(0.f, UiRoot::Get().Height())};
}

Vector2 CarelessHand::AnyCell() {
    const battle::MainBattle* fight = battle::GameManager::Battle();
    if (!fight || !fight->InBattle()) return Anywhere();
    const auto& cells =
        fight->GetMapSystem()->GetSortAtkBlock(Chance(0.9f) ? battle::ECamp::Player : battle::ECamp::Opponent);
    if (cells.empty()) return Anywhere();
    return UiRoot::Get().FromWorld(cells[size_t(_random.Range(0, int(cells.size())))]->Pos.WithZ());
}

void CarelessHand::Tap(Vector2 place) {
    Feed(Kind::Down, place);
    Frame();
    if (Chance(0.05f)) Wait(_random.Range(0.f, 1.5f));
    Feed(Kind::Up, place);
    Frame();
}

void CarelessHand::TapBoth(Vector2 first, Vector2 second) {
    for (const Kind what : {Kind::Down, Kind::Up}) {
        Feed(what, first, 0);
        Feed(what, second, 1);
        Frame();
    }
}

void CarelessHand::Drag(Vector2 from, Vector2 to) {
    Feed(Kind::Down, from);
    const int frames = _random.Range(2, 30);
    for (int frame = 0; frame <= frames; ++frame) {
        Feed(Kind::Move, Lerp(from, to, float(frame) / float(frames)));
        Frame();
    }
    Feed(Kind::Up, to);
    Frame();
}

void CarelessHand::Type() {
    const std::string text = typedTexts[_random.Range(0, int(std::size(typedTexts)))];
    Note("type " + text);
    Input::Feed({.What = Kind::Text, .Letters = text});
    Frame();
}

void CarelessHand::CauseMishap() {
    _nextMishap = _now + _options.MishapSeconds * _random.Range(0.f, 2.f);
    const float die = _random.Unit();
    if (die < 0.4f) {
        UpsetServer();
    } else if (die < 0.65f) {
        JumpToMidnight();
    } else if (die < 0.75f) {
        const int height = _random.Range(1440, 2401);
        Note(fmt::format("the screen becomes 1080x{}", height));
        engine::Screen::FitTo(1080, height);
    } else if (Chance(_isInBattle ? 0.15f : 0.8f) && _now - _lastTarget < 2 &&
               _now - _lastWayOut < (_isInBattle ? longestBattle / 3 : longestStroll)) {
        Restart();   // never when he may be stuck, which it would hide
    }
}

void CarelessHand::UpsetServer() {
    using server::Fault;
    const std::pair<const char*, Fault> moods[] = {
        {"answers late", {.What = Fault::Kind::Late, .LateMs = 60'000}},
        {"is silent", {.What = Fault::Kind::Silent}},
        {"breaks off", {.What = Fault::Kind::CutOff}},
        {"fails", {.What = Fault::Kind::Instead}},
        {"talks nonsense", {.What = Fault::Kind::Instead, .Status = 200, .Body = "<html>"}},
        {"sends empty replies",
         {.What = Fault::Kind::Instead, .Status = 200, .Body = R"({"status":"success","data":{}})"}},
    };
    if (_serverUpsetUntil > 0) return;
    const auto& [name, fault] = moods[_random.Range(0, int(std::size(moods)))];
    Note(std::string("the server ") + name);
    ++ServerFaults;
    _game->Server().Misbehave(fault);
    _isServerHolding = fault.What == Fault::Kind::Late || fault.What == Fault::Kind::Silent;
    // An open request slows the game down to real time.
    _serverUpsetUntil = _now + _random.Range(1.f, _isServerHolding ? 6.f : 20.f);
    _excusesUntil = _serverUpsetUntil + 10;
}

// The player comes back from another program, shortly before or after the day changes.
void CarelessHand::JumpToMidnight() {
    const int days = Chance(0.7f) ? 1 : _random.Range(2, 10);
    const int64_t time = (Clock::DeviceNow() / day + days) * day + _random.Range(-8, 3);
    Note(fmt::format("away until {}", time));
    ++Midnights;
    engine::detail::appState->SetFocus(false);
    Frame();
    Clock::SetDeviceNow(std::max(time, Clock::DeviceNow()));
    engine::detail::appState->SetFocus(true);
}

// One that fits the scene, and by preference one that he hasn't seen.
void CarelessHand::ShowExhibit() {
    if (_options.Who != Player::Veteran) return;
    std::vector<int> weights;
    for (const Exhibit& exhibit : _options.Exhibits)
        weights.push_back(exhibit.InBattle != _isInBattle ? 0 : _reached.contains(exhibit.Window) ? 1 : 20);
    if (std::ranges::count(weights, 0) == std::ssize(weights)) return;
    const Exhibit& exhibit = _options.Exhibits[size_t(_random.Weighted(weights))];
    Note("is shown " + exhibit.Window);
    if (ZaveDedi::UIMgr().ShowWindowWithName(exhibit.Window, exhibit.Prepare ? exhibit.Prepare() : engine::Args()))
        _reached.insert(exhibit.Window);
}

void CarelessHand::Check() {
    const std::vector<std::string> open = OpenWindows();
    if (std::exchange(_open, open) != open) Note(fmt::format("  now open: {}", fmt::join(open, " ")));
    _reached.insert(open.begin(), open.end());
    CheckLog();
    if (engine::App::IsQuitting()) {
        Report("the game has quit");
        return Restart();
    }
    if (LoadedScene()) CheckCounts();
    CheckWayOut();
    if (_now < _nextPicture) return;
    _nextPicture = _now + 300;
    if (IsInCity()) CheckSaved();
    engine::Screen::Picture();   // a headless game draws only when asked
}

void CarelessHand::CheckLog() {
    std::unique_lock lock(_logMutex);
    const auto errors = std::exchange(_errors, {});
    lock.unlock();
    for (const auto& [level, line] : errors) {
        const bool isOfServer = ContainsAny(line, serverErrors);
        if (isOfServer && level == engine::LogLevel::Error && _now < _excusesUntil)
            _excused.push_back(line);
        else
            Report("error line: " + line);
    }
}

void CarelessHand::CheckCounts() {
    const auto check = [this](int count, const std::string& what) {
        if (count < 0) Report(what + " below zero");
    };
    for (const ItemsStruct& item : SimDataManager::Ins().GetAllItems())
        check(item.Num, fmt::format("item {}", item.Id));
    const PlayerDB& player = GetData<PlayerDB>();
    check(player.CupNum, "trophies");
    check(player.AutoChessCupNum, "auto-chess trophies");
    check(player.ChessVipCount, "VIP games");
    const battle::MainBattle* fight = battle::GameManager::Battle();
    if (fight && fight->InBattle()) check(fight->BottomPlayerEntity()->SilverCoin, "silver");
}

// A block without unsaved changes must be what is stored, or the next start forgets something.
void CarelessHand::CheckSaved() {
    const LocalDataManager& store = LocalDataManager::Ins();
    if (store.IsWriting()) return;
    for (const SavedText& stored : store.StoredTexts()) {
        // These list a captain's skills as soon as somebody looks at them.
        if (stored.Table == DBNameConfig::HeroSystemName || stored.Table == DBNameConfig::SelfDBName) continue;
        const DataBlock* block = store.GetDataBlockByName(stored.Table);
        if (block && !block->CheckNeedSave() && block->ToJSON() != stored.Json)
            Report("a change in " + stored.Table + " is not saved");
    }
}

void CarelessHand::CheckWayOut() {
    const battle::MainBattle* fight = battle::GameManager::Battle();
    if (_isInBattle != (fight != nullptr)) {
        _isInBattle = fight;
        _lastWayOut = _now;
        _maySurrender = Chance(0.4f);
        _wantsChess = Chance(0.4f);
        _strollUntil = _now + _random.Range(0.f, 2 * _options.StrollSeconds);
        if (fight) ++(fight->Context.Type == battle::CombatType::AutoChess ? ChessBattles : LadderBattles);
    }
    if (IsInCity() && UiRoot::Get().FindTapPlace("MainLevelWin/btn_challenge")) {
        _lastWayOut = _now;
        if (Clock::TimeScale() != 1) Report("the city runs at the wrong speed");
        if (ZaveDedi::UIMgr().IsOnlyCityView() && Chance(0.1f)) ShowExhibit();
    }
    if (fight && fight->InBattle() && Chance(0.01f) && !UiRoot::Get().HitTest(AnyCell())) ShowExhibit();
    if (_now - _lastWayOut < (_isInBattle ? longestBattle : longestInCity) && _now - _lastTarget < longestWait) return;
    Report(fmt::format("no way out of {}", fmt::join(OpenWindows(), " ")));
    Restart();
}

void CarelessHand::Note(const std::string& action) {
    _lastActions.push_back(fmt::format("{:.2f} {}", _now, action));
    engine::Log(engine::LogLevel::Log, "hand: ", _lastActions.back());
    if (_lastActions.size() > actionsKept) _lastActions.pop_front();
}

void CarelessHand::Report(const std::string& fault) {
    if (!_reported.insert(fault).second) return;
    _faults.push_back(fault + "\n" + Situation());
    if (OnFault) OnFault(_faults.back());
}
