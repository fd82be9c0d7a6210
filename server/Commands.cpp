#include "server/Commands.h"

#include "engine/crypto/Archive.h"
#include "engine/crypto/Digest.h"
#include "engine/math/Random.h"
#include "engine/net/Http.h"
#include "engine/storage/Files.h"
#include "engine/storage/TableFile.h"
#include "engine/text/Parse.h"
#include "engine/text/Utf8.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "framework/define/GameConfig.h"
#include "framework/settings/BuildSettings.h"
#include "server/Feedback.h"
#include "server/GameServer.h"
#include "server/GiftCodes.h"
#include "server/Mail.h"
#include "server/SaveChannel.h"
#include "server/ServerClock.h"
#include "server/StartConfig.h"
#include "tables/DivineTreeFruitCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/RankBoxCfg.h"

#include <fmt/format.h>

#include <stdexcept>

namespace server {
namespace {

std::filesystem::path OfferedTables(const std::filesystem::path& folder) { return folder / "tables"; }

game::CryptoUtility TableCipher(const game::BuildSettings& build) {
    return {[key = build.GetForEnvironment("R7_DATA_KEY")] { return key; }, build.Get("R7_TABLE_START")};
}

// Throws unless a player who gets the item can use it.
void CheckItem(game::TableReader& tables, int id) {
    namespace Area = game::GameConfig::IdArea;
    namespace ItemId = game::GameConfig::ItemId;
    const auto refuse = [id](const char* reason) { throw std::runtime_error(fmt::format("{} {}", id, reason)); };
    // A player who has him would get a second one, while his card turns into chips.
    if (id >= Area::HeroMin && id <= Area::HeroMax) refuse("is a hero. Give his card, the ItemHeroID of Hero.csv");
    if (id == ItemId::CombatCoin) refuse("is silver, which each battle counts anew");
    if (id == ItemId::ArenaTicket) refuse("is a ticket that nothing in the game takes");
    if (tables.GetTable<game::DivineTreeFruitCfg>().Find(id)) refuse("is a fruit of a tree that no player has");
    if (!tables.GetTable<game::ItemsCfg>().Find(id) && !tables.GetTable<game::RankBoxCfg>().Find(id))
        throw std::runtime_error(fmt::format("there is no item {}", id));
}

// The game doesn't keep such items: it opens them one by one, as soon as they come.
bool IsUsedAtOnce(game::TableReader& tables, int id) {
    if (const auto* chest = tables.GetTable<game::RankBoxCfg>().Find(id)) return chest->IsOpen == 1;
    const auto* item = tables.GetTable<game::ItemsCfg>().Find(id);
    return game::GameConfig::ItemId::IsMonthCard(id) ||
           (item && item->Type == game::GameConfig::ResourceType::RandomDrop);
}

// Reads the items from `first` on.
std::vector<Item> Items(const std::filesystem::path& folder, Words words, size_t first) {
    constexpr int slots = game::TreasureChestManager::MAX_CHEST_COUNT, mostUsed = 100;
    const auto tables = OpenTables(folder);
    std::vector<Item> items;
    int64_t chests = 0;   // that need a slot
    for (size_t i = first; i < words.size(); ++i) {
        const std::string word = words[i];
        const size_t sign = word.find('=');
        if (sign == word.npos) throw std::runtime_error("an item is written as 100001=50");
        const int id = Number(word.substr(0, sign));
        CheckItem(*tables, id);
        const int count = Number(word.substr(sign + 1));
        if (count < 1) throw std::runtime_error(fmt::format("{} of {} is no gift", count, id));
        const bool isUsed = IsUsedAtOnce(*tables, id);
        if (isUsed && count > mostUsed)
            throw std::runtime_error(fmt::format("the game uses each {} at once: {} at most", id, mostUsed));
        if (!isUsed && tables->GetTable<game::RankBoxCfg>().Find(id)) chests += count;
        items.push_back({id, count});
    }
    if (chests > slots) throw std::runtime_error(fmt::format("{} chests don't fit into {} slots", chests, slots));
    return items;
}

// The game can read no others.
void CheckPack(const std::filesystem::path& folder) {
    const game::BuildSettings build = game::BuildSettings::OfThisBuild();
    const std::filesystem::path own = build.ContentFolder() / "TableEncryption";
    game::CryptoUtility cipher = TableCipher(build);
    if (std::filesystem::is_empty(folder)) throw std::runtime_error("the pack is empty");
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        const std::string name = entry.path().filename();
        const engine::Result<std::string> bytes = engine::ReadFile(entry.path());
        if (!std::filesystem::exists(own / name) || !bytes || !cipher.Decrypt(*bytes))
            throw std::runtime_error(
                fmt::format("{} is no table of this build. Zip files of {}, without the folder", name, own.string()));
    }
}

void OfferTables(Store::Texts& texts, const std::filesystem::path& folder, Words words) {
    const std::filesystem::path pack = At(words, 0);
    const int version = Number(At(words, 1));
    const engine::Result<std::string> bytes = engine::ReadFile(pack);
    if (!bytes) throw std::runtime_error(bytes.Error());
    const std::string name = pack.filename();
    std::string address = At(words, 2);
    address.erase(address.find_last_not_of('/') + 1);
    const std::filesystem::path fresh = folder / "tables.fresh";
    std::filesystem::remove_all(fresh);
    try {
        if (const auto unpacked = engine::Unzip(pack, fresh, ".bytes"); !unpacked)
            throw std::runtime_error(unpacked.Error());
        CheckPack(fresh);
        if (const auto copied = engine::WriteFile(folder / "content" / name, *bytes); !copied)
            throw std::runtime_error(copied.Error());
    } catch (...) {
        std::filesystem::remove_all(fresh);
        throw;
    }
    std::filesystem::remove_all(OfferedTables(folder));   // a new player gets nothing of earlier packs
    std::filesystem::rename(fresh, OfferedTables(folder));
    StartConfig config;
    config.hot_fix = {engine::Md5(*bytes), address + "/content/" + engine::Encode(name), version};
    SetStartConfig(texts, config);
}

std::string Player(const Store::Texts& texts, Words words) {
    const std::string player = At(words, 0);
    if (ReadSaved(texts, player).empty()) throw std::runtime_error("there is no player " + player);
    return player;
}

void SetStatus(Store::Texts& texts, Words words) {
    const int status = Number(At(words, 1));
    if (status < 0 || status > 4) throw std::runtime_error(fmt::format("there is no status {}; see --help", status));
    SetAccountStatus(texts, Player(texts, words), status);
}

void SendMail(Store& store, const std::filesystem::path& folder, Words words) {
    Mail mail;
    mail.ts = ServerClock(store, MachineNowMs).NowMs() / 1000;
    mail.valid_ts = mail.ts + 30 * 24 * 3600;
    mail.cap = At(words, 1);
    mail.txt = At(words, 2);
    mail.items = Items(folder, words, 3);
    mail.unique_id = engine::NewGuid();
    store.Run([&](Store::Texts& texts) { PutIntoMailbox(texts, Player(texts, words), mail); });
}

// A terminal obeys control characters, and a player may have sent some.
std::string WithoutControls(std::string_view text) {
    std::string shown;
    while (!text.empty()) {
        const char32_t letter = engine::TakeCharacter(text);
        const bool isControl = (letter < ' ' && letter != '\n') || (letter >= 0x7f && letter < 0xa0);
        engine::AppendCharacter(shown, isControl ? engine::BrokenCharacter : letter);
    }
    return shown;
}

// Prints outside of the step: the reader may be a pager, and no server of the folder can go on meanwhile.
void ShowFeedback(Store& store) {
    std::vector<Feedback> all;
    store.Run([&](const Store::Texts& texts) { all = ReadFeedback(texts); });
    for (const Feedback& each : all)
        fmt::print("{} {} {}\n{}\n\n", each.Time, each.Player, WithoutControls(each.Contact),
                   WithoutControls(each.Text));
}

}   // namespace

const char* At(Words words, size_t place) {
    if (place >= words.size()) throw std::runtime_error("an argument is missing; see --help");
    return words[place];
}

int Number(const std::string& text) {
    const std::optional<int> number = engine::ParseInt(text);
    if (!number) throw std::runtime_error(text + " is not a number");
    return *number;
}

std::unique_ptr<game::TableReader> OpenTables(const std::filesystem::path& folder) {
    const game::BuildSettings build = game::BuildSettings::OfThisBuild();
    return std::make_unique<game::TableReader>(game::FilesBelow(build.ContentFolder()),
                                               game::FilesBelow(OfferedTables(folder)), TableCipher(build));
}

void RunCommand(const std::filesystem::path& folder, const std::string& command, Words words) {
    if (!engine::TableFile::Exists(folder)) throw std::runtime_error("no server has used " + folder.string());
    Store store(folder);
    if (command == "feedback") return ShowFeedback(store);
    if (command == "mail") return SendMail(store, folder, words);
    store.Run([&](Store::Texts& texts) {
        if (command == "gift")
            SetGiftCode(texts, At(words, 0), Items(folder, words, 1));
        else if (command == "account")
            SetStatus(texts, words);
        else if (command == "tables")
            OfferTables(texts, folder, words);
        else
            throw std::runtime_error("unknown command " + command + "; see --help");
    });
}

}   // namespace server
