/*
 * Puts a game server and the game's client side into one process, for tests of the services. The
 * constructor starts the server on the given tables, tells the game its address, sets the player's
 * identity and then creates the service manager. Wait runs frames until a service's task is over,
 * and hands on its result or its exception. The clock is virtual, and real time is spent sleeping
 * only while outside work is open.
 */
#pragma once

#include "data/save/SaveParams.h"
#include "engine/app/AppState.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Post.h"
#include "engine/core/task/Task.h"
#include "framework/ZaveDedi.h"
#include "net/ServiceConstant.h"
#include "net/ServiceManager.h"
#include "server/GameServer.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <exception>
#include <map>
#include <optional>
#include <thread>

// A game server and what the game needs to ask it. Time is virtual and waits only for an answer that is on its way.
//
//     OnlineGame game;
//     const int area = game.Wait(game.Service<ChessService>().GetArea());
class OnlineGame {
public:
    // Goes into the server's settings and also encrypts the tables in ReaderOf.
    inline static const std::string DataKey = "0123456789abcdef0123456789abcdef";

    // The server knows the tables given; "AutoChessArea" is one.
    explicit OnlineGame(std::map<std::string, std::string> tables = {}) {
        game::ServiceConstant::SetEnvironment(game::APIEnvironment::QA);
        // Device and server get separate subfolders, so that neither comes across the other's
        // files.
        engine::detail::appState->options.DataFolder = folder / "device";
        server::Settings settings;
        settings.Folder = folder / "server";
        settings.DataKey = DataKey;
        settings.AppKey = game::ServiceConstant::Appkey();
        settings.Tables = ReaderOf(std::move(tables));
        server.emplace(std::move(settings));
        // The address can be asked for only once the server has been built.
        game::ServiceConstant::SetHost(server->Address());

        game::SaveParams& params = game::SaveParams::Ins();
        game::ZaveDedi::SetUID("player7");
        game::ZaveDedi::SetDevID("device1");
        game::ZaveDedi::SetOS("Android");
        params.AppVer = "3.5.1";
        engine::Host::Ins().Create<game::ServiceManager>();
    }

    template <class T>
    T& Service() {
        // Creating comes before getting, so a test can name a service without preparing it.
        game::ServiceManager::Ins().CreateService<T>();
        return *game::ServiceManager::Ins().GetService<T>();
    }

    void Frame() {
        loop.Frame(1.0 / 60);
        // Virtual frames would otherwise race ahead of a real answer. The 120 s of Wait are 7200
        // frames; with 2 ms of sleep in each, the server has at least 14.4 real seconds to reply.
        if (engine::OutsideWork::IsAnyOpen() && !IsInHurry) std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }

    // Plays until the task is over. Throws what it throws; fails after two minutes.
    template <class T>
    T Wait(engine::Task<T> task) {
        const double end = engine::Clock::UnscaledTime() + 120;
        while (!task.IsDone() && engine::Clock::UnscaledTime() < end) Frame();
        if (!task.IsDone()) throw std::runtime_error("the task never ended");
        return ResultOf(std::move(task));
    }

    // Declared before the loop and the server, so that it is destroyed after both: members go in
    // reverse order.
    TempFolder folder;
    engine::Loop loop{engine::Loop::Time::Virtual};
    std::optional<server::GameServer> server;
    bool IsInHurry = false;   // an answer is not waited for

private:
    static std::unique_ptr<game::TableReader> ReaderOf(std::map<std::string, std::string> tables) {
        const game::CryptoUtility crypto([] { return DataKey; }, "0123456789abcdef");
        const auto read = [=](const std::string& path) -> std::optional<std::string> {
            // Tables are found by file name, without folder or extension.
            const auto text = tables.find(std::filesystem::path(path).stem());
            // A table that wasn't given reads as a bare header, an int column ID with no rows, so
            // that loading it doesn't fail for want of a file.
            return game::CryptoUtility(crypto).Encrypt(text == tables.end() ? "ID\nint\n" : text->second);
        };
        return std::make_unique<game::TableReader>(read, game::ReadBytes(), crypto);
    }

    // Takes the outcome out of a finished task without running another frame. Keep awaits it in a
    // small coroutine that writes to the locals here, so the task must be done already: they are
    // read as soon as Keep returns.
    template <class T>
    static T ResultOf(engine::Task<T> done) {
        std::exception_ptr error;
        if constexpr (std::is_void_v<T>) {
            Keep(std::move(done), error);
            if (error) std::rethrow_exception(error);
        } else {
            // The optional spares T a default constructor.
            std::optional<T> result;
            Keep(std::move(done), result, error);
            if (error) std::rethrow_exception(error);
            return *std::move(result);
        }
    }
    static void Keep(engine::Task<> done, std::exception_ptr& error) {
        // Everything is passed as a parameter because a coroutine keeps its parameters in its own
        // frame, whereas captures would stay in the lambda object. The exception is stored here
        // and thrown again by ResultOf, in the caller's context.
        const auto keep = [](engine::Task<> task, std::exception_ptr* to) -> engine::Task<> {
            try {
                co_await std::move(task);
            } catch (...) {
                *to = std::current_exception();
            }
        };
        const engine::Task<> kept = keep(std::move(done), &error);
    }
    template <class T>
    static void Keep(engine::Task<T> done, std::optional<T>& result, std::exception_ptr& error) {
        const auto keep = [](engine::Task<T> task, std::optional<T>* to, std::exception_ptr* failed) -> engine::Task<> {
            try {
                to->emplace(co_await std::move(task));
            } catch (...) {
                *failed = std::current_exception();
            }
        };
        const engine::Task<> kept = keep(std::move(done), &result, &error);
    }
};
