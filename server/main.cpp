#include "engine/crypto/Digest.h"
#include "engine/storage/Files.h"
#include "engine/text/Parse.h"
#include "framework/define/GameConfig.h"
#include "framework/settings/BuildSettings.h"
#include "server/Feedback.h"
#include "server/GameServer.h"
#include "server/GiftCodes.h"
#include "server/Mail.h"
#include "server/StartConfig.h"

#include <fmt/format.h>

#include <csignal>
#include <cstdio>
#include <span>
#include <sstream>
#include <stdexcept>

using server::Fault;
using server::Store;

namespace {

constexpr const char* help =
    "r7_server FOLDER [--port N] [--fault \"PATH HOW\"]…\n"
    "    answers the game until it is stopped, and says where. To play there, set R7_HOST_RELEASE to that address.\n"
    "    HOW is one of  late MS, silent, cut, status N  and may end with  times N  or  every N\n"
    "\n"
    "r7_server FOLDER COMMAND …   changes what lies in the folder, also while a server answers:\n"
    "    gift CODE ITEM=COUNT…                  a gift code\n"
    "    mail PLAYER TITLE TEXT ITEM=COUNT…     a mail that can be read for 30 days\n"
    "    account PLAYER 0|1|2|3|4               fine, locked, loads its data anew, banned, offline only\n"
    "    tables FILE.zip VERSION ADDRESS        a table pack, offered by the server at that address\n"
    "    feedback                               shows what players wrote\n";

using Words = std::span<char* const>;

const char* At(Words words, size_t place) {
    if (place >= words.size()) throw std::runtime_error("an argument is missing; see --help");
    return words[place];
}

int Number(const std::string& text) {
    const std::optional<int> number = engine::ParseInt(text);
    if (!number) throw std::runtime_error(text + " is not a number");
    return *number;
}

// Reads the items from `first` on.
std::vector<server::Item> Items(Words words, size_t first) {
    std::vector<server::Item> items;
    for (size_t i = first; i < words.size(); ++i) {
        const std::string word = words[i];
        const size_t sign = word.find('=');
        if (sign == word.npos) throw std::runtime_error("an item is written as 100001=50");
        const int id = Number(word.substr(0, sign));
        // A player who has him would get a second one, while his card turns into chips.
        if (id >= game::GameConfig::IdArea::HeroMin && id <= game::GameConfig::IdArea::HeroMax)
            throw std::runtime_error(fmt::format("{} is a hero. Give his card, the ItemHeroID of Hero.csv", id));
        const int count = Number(word.substr(sign + 1));
        if (count < 1) throw std::runtime_error(fmt::format("{} of {} is no gift", count, id));
        items.push_back({id, count});
    }
    return items;
}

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

void OfferTables(Store::Texts& texts, const std::filesystem::path& folder, Words words) {
    const std::filesystem::path pack = At(words, 0);
    const engine::Result<std::string> bytes = engine::ReadFile(pack);
    if (!bytes) throw std::runtime_error(bytes.Error());
    const std::string name = pack.filename();
    if (const auto copied = engine::WriteFile(folder / "content" / name, *bytes); !copied)
        throw std::runtime_error(copied.Error());
    server::StartConfig config;
    config.hot_fix = {engine::Md5(*bytes), std::string(At(words, 2)) + "/content/" + name, Number(At(words, 1))};
    SetStartConfig(texts, config);
}

void SendMail(Store::Texts& texts, Words words) {
    server::Mail mail;
    mail.ts = std::time(nullptr);
    mail.valid_ts = mail.ts + 30 * 24 * 3600;
    mail.cap = At(words, 1);
    mail.txt = At(words, 2);
    mail.items = Items(words, 3);
    mail.unique_id = engine::Md5(engine::ToJsonText(mail));
    PutIntoMailbox(texts, At(words, 0), mail);
}

// Not within a step: the reader may be a pager, and no server of the folder can go on meanwhile.
void ShowFeedback(const std::filesystem::path& folder) {
    std::vector<server::Feedback> all;
    Store(folder).Run([&](const Store::Texts& texts) { all = server::ReadFeedback(texts); });
    for (const server::Feedback& each : all)
        fmt::print("{} {} {}\n{}\n\n", each.Time, each.Player, each.Contact, each.Text);
}

void Change(const std::filesystem::path& folder, const std::string& command, Words words) {
    if (command == "feedback") return ShowFeedback(folder);
    Store(folder).Run([&](Store::Texts& texts) {
        if (command == "gift")
            SetGiftCode(texts, At(words, 0), Items(words, 1));
        else if (command == "mail")
            SendMail(texts, words);
        else if (command == "account")
            SetAccountStatus(texts, At(words, 0), Number(At(words, 1)));
        else if (command == "tables")
            OfferTables(texts, folder, words);
        else
            throw std::runtime_error("unknown command " + command + "; see --help");
    });
}

void Serve(const std::filesystem::path& folder, Words words) {
    const game::BuildSettings build = game::BuildSettings::OfThisBuild();
    server::Settings settings;
    settings.Folder = folder;
    settings.DataKey = build.GetForEnvironment("R7_DATA_KEY");
    settings.AppKey = build.GetForEnvironment("R7_APP_KEY");
    const auto dataKey = [key = settings.DataKey] { return key; };
    settings.Tables = std::make_unique<game::TableReader>(game::FilesBelow(build.ContentFolder()), game::ReadBytes(),
                                                          game::CryptoUtility(dataKey, build.Get("R7_TABLE_START")));
    std::vector<Fault> faults;
    for (size_t i = 0; i < words.size(); i += 2) {
        const std::string name = words[i], value = At(words, i + 1);
        if (name == "--port")
            settings.Port = Number(value);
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
            Change(words[0], words[1], words.subspan(2));
        }
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
