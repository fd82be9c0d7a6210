#pragma once

#include "data/save/SaveParams.h"
#include "data/save/ServerDataManager.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Post.h"
#include "framework/ZaveDedi.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <string>
#include <thread>

// A device with one player's data on it, as the start-up leaves it: the store is open and writes, the channel sends.
// Time is virtual and waits only for the disk and the server.
class PlayerStore {
public:
    inline static const std::string DataKey = "0123456789abcdef0123456789abcdef";

    explicit PlayerStore(std::filesystem::path folder, std::string serverAddress = "", std::string user = "player7") {
        game::SaveParams& params = game::SaveParams::Ins();
        params.DataFolder = std::move(folder);
        params.DataKey = DataKey;
        game::ZaveDedi::SetUID(std::move(user));
        params.Host = std::move(serverAddress);
        params.AppVer = "3.5.1";
        channel.OnCreate({});
        store.SetEnabled(true);
    }

    // The store is updated first, as modules are.
    void Frame(double seconds = 1.0 / 60) {
        loop.Frame(seconds);
        if (engine::OutsideWork::IsAnyOpen()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    void Play(double seconds) {
        for (const double end = engine::Clock::UnscaledTime() + seconds; engine::Clock::UnscaledTime() < end;) Frame();
    }
    // Returns false when it took longer than two minutes.
    bool PlayUntil(const std::function<bool()>& condition) {
        const double end = engine::Clock::UnscaledTime() + 120;
        while (!condition() && engine::Clock::UnscaledTime() < end) Frame();
        return condition();
    }
    // Time runs no faster than the real one while an answer is on its way, so that a busy server isn't given up.
    template <class T>
    T Wait(engine::Task<T> task) {
        while (!task.IsDone()) Frame(engine::OutsideWork::IsAnyOpen() ? 0.001 : 1.0 / 60);
        return Result(std::move(task));
    }

private:
    template <class T>
    static T Result(engine::Task<T> task) {
        std::optional<T> result;
        engine::Life life;
        Spawn(life, Keep(std::move(task), &result));
        return *std::move(result);
    }
    template <class T>
    static engine::Task<> Keep(engine::Task<T> task, std::optional<T>* result) {
        result->emplace(co_await std::move(task));
    }

    engine::Loop loop{engine::Loop::Time::Virtual};

public:
    game::LocalDataManager store;
    game::ServerDataManager channel;

private:
    engine::Subscription update = engine::Loop::At(engine::Step::Frame).Add([this] {
        store.OnUpdate();
        channel.OnUpdate();
    });
};
