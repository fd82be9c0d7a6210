#include "framework/settings/BuildSettings.h"
#include "server/Commands.h"
#include "server/GameServer.h"

#include <fmt/format.h>

#include <csignal>
#include <cstdio>
#include <sstream>
#include <stdexcept>

using server::Fault;
using server::Words;

namespace {

constexpr const char* help =
    "r7_server FOLDER [--port N] [--fault \"PATH HOW\"]…\n"
    "    answers the game until it is stopped, and says where. To play there, set R7_HOST_RELEASE to that address.\n"
    "    Without --port the address changes at every start.\n"
    "    HOW is one of  late MS, silent, cut, status N  and may end with  times N  or  every N\n"
    "\n"
    "r7_server FOLDER COMMAND …   changes what lies in the folder, also while a server answers:\n"
    "    gift CODE ITEM=COUNT…                  a gift code\n"
    "    mail PLAYER TITLE TEXT ITEM=COUNT…     a mail that can be read for 30 days\n"
    "    account PLAYER 0|1|2|3|4               fine, locked, data reloaded at every start, banned, offline only\n"
    "    tables FILE.zip VERSION ADDRESS        files of build/content/TableEncryption, for each game's next start.\n"
    "                                           ADDRESS is that of the server, which must keep its --port\n"
    "    feedback                               shows what players wrote\n";

Fault ReadFault(const std::string& text) {
    const std::runtime_error unclear("unknown fault " + text + "; see --help");
    std::istringstream words(text);
    Fault fault;
    std::string how;
    words >> fault.Path >> how;
    if (how == "late" && words >> fault.LateMs) {
        fault.What = Fault::Kind::Late;
    } else if (how == "silent") {
        fault.What = Fault::Kind::Silent;
    } else if (how == "cut") {
        fault.What = Fault::Kind::CutOff;
    } else if (how == "status" && words >> fault.Status) {
        fault.What = Fault::Kind::Instead;
    } else {
        throw unclear;
    }
    for (std::string word; words >> word;) {
        int& number = word == "every" ? fault.Every : fault.Times;
        if ((word != "every" && word != "times") || !(words >> number) || number < 1) throw unclear;
    }
    return fault;
}

void Serve(const std::filesystem::path& folder, Words words) {
    const game::BuildSettings build = game::BuildSettings::OfThisBuild();
    server::Settings settings;
    settings.Folder = folder;
    settings.DataKey = build.GetForEnvironment("R7_DATA_KEY");
    settings.AppKey = build.GetForEnvironment("R7_APP_KEY");
    settings.Tables = server::OpenTables(folder);
    std::vector<Fault> faults;
    for (size_t i = 0; i < words.size(); i += 2) {
        const std::string name = words[i], value = server::At(words, i + 1);
        if (name == "--port")
            settings.Port = server::Number(value);
        else if (name == "--fault")
            faults.push_back(ReadFault(value));
        else
            throw std::runtime_error("unknown option " + name + "; see --help");
    }

    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);   // inherited by all threads; this one waits for the signals
    server::GameServer server(std::move(settings));
    for (Fault& fault : faults) server.Misbehave(std::move(fault));
    fmt::print("{}\n", server.Address());
    std::fflush(stdout);
    int end = 0;
    sigwait(&ends, &end);
}

}   // namespace

int main(int count, char** arguments) {
    const Words words(arguments + 1, size_t(count - 1));
    try {
        if (words.empty() || std::string_view(words[0]).starts_with("-")) {
            fmt::print(help);
        } else if (words.size() == 1 || std::string_view(words[1]).starts_with("-")) {
            Serve(words[0], words.subspan(1));
        } else {
            server::RunCommand(words[0], words[1], words.subspan(2));
        }
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
