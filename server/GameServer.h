#pragma once

#include "framework/table/TableReader.h"
#include "server/Fault.h"
#include "server/Store.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

namespace server {

int64_t MachineNowMs();   // the system clock, since 1970

struct Settings {
    std::filesystem::path Folder;                          // holds its data; several servers may share it
    std::string DataKey;                                   // for saved data
    std::string AppKey;                                    // for signatures
    std::string Secret = "";                               // who reads or changes saved data must send it, unless empty
    int Port = 0;                                          // 0: any free one
    std::string AppVersion = "";                           // the newest one of the game
    std::unique_ptr<game::TableReader> Tables = nullptr;   // null: no areas and no generated opponents
    std::function<int64_t()> NowMs = {};                   // the machine's clock, for tests; empty: MachineNowMs
};

// The local game server. It keeps accounts, mail, opponents and ladders for the copies of the game on this machine and
// answers them as a remote server would. It only listens locally. Files for the game, such as table packs, are served
// from the folder "content" at Address() + "/content/".
class GameServer {
public:
    // Answers from now on, in threads of its own. Throws when the folder or the port can't be opened.
    explicit GameServer(Settings settings);
    ~GameServer();

    std::string Address() const;   // "http://127.0.0.1:40123"

    // Reads or changes what the server keeps, as a request does:
    //     server.Run([](Store::Texts& texts) { SetGiftCode(texts, "HELLO", {{100001, 50}}); });
    void Run(const Store::Step& step);

    // Several faults can be active; the first one that matches a request applies.
    void Misbehave(Fault fault);
    void Behave();
    // Requests for this path that have come in so far.
    int Asked(const std::string& path) const;

private:
    class Parts;
    std::unique_ptr<Parts> _parts;
};

}   // namespace server
