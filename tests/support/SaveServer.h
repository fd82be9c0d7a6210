#pragma once

#include "engine/core/OrderedMap.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

namespace httplib {
class Server;
}

// A game server on the loopback address that keeps saves as the real one does, and nothing else.
class SaveServer {
public:
    using Tables = engine::OrderedMap<std::string, std::string>;

    explicit SaveServer(std::string dataKey);
    ~SaveServer();

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(_port); }

    // Answers in another thread from now on.
    void Start();
    // Answers in this thread, for a process of its own.
    void Listen();

    Tables Saved(const std::string& user);
    void SetSaved(const std::string& user, Tables tables);
    int Batches() const { return _batches; }

    // What the next batches are answered with instead of being taken, for as many as asked.
    void Refuse(int code, int times, std::string data = "");
    // Every third batch is refused.
    void RefuseSome() { _refusesSome = true; }
    // Answers that the player waits for come this much later.
    void Delay(int ms) { _delayMs = ms; }

private:
    std::string Save(const std::string& body);
    std::string Load(const std::string& user);

    const std::string _key;
    std::unique_ptr<httplib::Server> _server;
    int _port = 0;
    std::thread _thread;

    std::mutex _mutex;
    std::map<std::string, Tables> _saved;
    std::string _refusal;
    int _refusals = 0;
    bool _refusesSome = false;
    std::atomic<int> _batches = 0, _delayMs = 0;
};
