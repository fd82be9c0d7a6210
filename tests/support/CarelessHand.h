#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/core/value/Value.h"
#include "engine/math/Random.h"
#include "engine/math/Vector.h"
#include "support/TempFolder.h"

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <vector>

class GameDriver;

// Plays the whole game with random taps and drags, most of them on buttons that it has rarely pressed. Now and then the
// server misbehaves, midnight passes, the screen changes its shape or the game is restarted. It reports error lines,
// screens without a way out, counts below zero, changes that are not saved and goods lost in a restart. The same seed
// gives the same run.
//
//     CarelessHand hand({.Who = CarelessHand::Player::Veteran, .Seed = 3});
//     hand.Play(10min);
//     for (const std::string& fault : hand.Faults()) ADD_FAILURE() << fault;
class CarelessHand {
public:
    // A newcomer gets the tutorial, and some trophies and experience with each restart, so that features open one after
    // the other. A veteran has every feature and hero, and plenty to spend.
    enum class Player { Newcomer, Veteran };
    // A window that no button leads to. `Prepare` gives the player what it shows, and returns its arguments.
    struct Exhibit {
        std::string Window;
        std::function<engine::Args()> Prepare = {};
        bool InBattle = false;
    };
    struct Options {
        Player Who = Player::Newcomer;
        uint64_t Seed = 1;
        double MishapSeconds = 60;            // of game time between two mishaps, on average
        float StrollSeconds = 180;            // in the city between two battles, on average
        std::vector<Exhibit> Exhibits = {};   // a veteran is shown one now and then
        // Called at each start of the game. What it returns is kept until just before the game quits.
        std::function<std::shared_ptr<void>(CarelessHand&)> Attach = {};
    };

    explicit CarelessHand(Options options);
    ~CarelessHand();

    void Play(std::chrono::duration<double> gameTime);

    // Each fault once, with the open windows and the actions that led to it.
    const std::vector<std::string>& Faults() const { return _faults; }
    void Report(const std::string& fault);
    std::string Situation() const;
    const std::set<std::string>& ReachedWindows() const { return _reached; }
    // The error lines that the misbehaving server has caused.
    const std::vector<std::string>& ExcusedErrors() const { return _excused; }

    int Actions = 0, LadderBattles = 0, ChessBattles = 0, Restarts = 0, Midnights = 0, ServerFaults = 0;
    engine::Callback<void(const std::string& fault)> OnFault;   // called while the screen still shows it

private:
    struct Target {
        std::string Path;
        engine::Vector2 Place;   // units of the UI root
    };

    void Start();
    void MakeVeteran();
    void Restart();
    void Frame();
    void AwaitOutsideWork();
    void Wait(double seconds);

    void Act();
    std::vector<Target> FindTargets();
    const Target* Choose(const std::vector<Target>& targets);
    engine::Vector2 Anywhere();
    engine::Vector2 AnyCell();
    void Tap(engine::Vector2 place);
    void TapBoth(engine::Vector2 first, engine::Vector2 second);
    void Drag(engine::Vector2 from, engine::Vector2 to);
    void Type();

    void CauseMishap();
    void UpsetServer();
    void JumpToMidnight();
    void ShowExhibit();

    void Check();
    void CheckLog();
    void CheckCounts();
    void CheckSaved();
    void CheckWayOut();
    void Note(const std::string& action);
    bool Chance(float share) { return _random.Unit() < share; }

    const Options _options;
    engine::Rng _random;   // its own, so that its choices leave the game's draws alone
    TempFolder _device;

    std::mutex _logMutex;
    std::vector<std::pair<engine::LogLevel, std::string>> _errors;   // not yet checked
    engine::LogListener _listener;

    double _now = 0;   // seconds of game time, over all restarts
    int64_t _deviceTime = 0;
    double _nextMishap = 0, _nextPicture = 30, _strollUntil = 0;
    double _lastWayOut = 0;   // when it last saw the Battle tab or another scene
    double _lastTarget = 0;   // when it last saw something to tap
    double _serverUpsetUntil = 0, _excusesUntil = 0;
    bool _isServerHolding = false;   // it answers only once it behaves again
    bool _isWorkSlow = false;
    bool _isInBattle = false, _maySurrender = false, _wantsChess = false;
    std::map<int, int> _savedGoods;   // what he had when the game was last closed, until the city is back

    std::map<std::string, int> _taps;   // by path
    std::deque<std::string> _lastActions;
    std::set<std::string> _reached, _reported;
    std::vector<std::string> _open, _faults, _excused;

    std::shared_ptr<GameDriver> _game;
    std::shared_ptr<void> _attached;
};
