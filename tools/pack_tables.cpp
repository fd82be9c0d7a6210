// pack_tables TABLES: adds the rows of the calendars and checks every table of the folder. If nothing is wrong, it
// writes the tables enciphered into the content folder of this build, as TableEncryption/<Table>.bytes.
#include "battle/core/BattleDefine.h"
#include "battle/entity/buff/BuffDefine.h"
#include "battle/skill/SkillDefine.h"
#include "engine/core/value/TypeName.h"
#include "engine/json/Json.h"
#include "features/task/TaskDefine.h"
#include "framework/settings/BuildSettings.h"
#include "framework/table/CryptoUtility.h"
#include "tools/Files.h"
#include "tools/tables/Calendar.h"
#include "tools/tables/References.h"

#include <fmt/format.h>
#include <pugixml.hpp>

#include <filesystem>
#include <iostream>
#include <set>

namespace fs = std::filesystem;

namespace {

using namespace game::battle;

// The stem of the file name is the key, so Shop.calendar extends Shop.csv. All calendars are read
// before the first table is extended, because a calendar may borrow the schedule of another one
// and a folder is listed in no fixed order.
tools::Calendars ReadCalendars(const fs::path& folder) {
    tools::Calendars calendars;
    for (const auto& entry : fs::directory_iterator(folder))
        if (const fs::path& file = entry.path(); file.extension() == ".calendar")
            calendars.Add(file.stem().string(), file.string(), tools::ReadFile(file));
    return calendars;
}

// Faults are collected rather than thrown, so that one run can report those of all tables. Their
// line numbers count in the extended text, and Pack has them moved to the calendars afterwards.
tools::TableFiles ReadTables(const fs::path& folder, tools::Calendars& calendars, std::vector<tools::Fault>& faults) {
    tools::TableFiles tables;
    for (const auto& entry : fs::directory_iterator(folder)) {
        const fs::path& file = entry.path();
        if (file.extension() != ".csv") continue;
        const std::string name = file.stem().string();
        // The rows of a calendar are added before the table is parsed, so they pass the same
        // checks as the rows written by hand.
        std::string text = calendars.Extend(name, file.string(), tools::ReadFile(file), faults);
        tables.push_back(std::make_unique<tools::TableFile>(file.string(), name, std::move(text), faults));
    }
    return tables;
}

// The names of all pictures as a table of one column, so that cells can refer to them.
std::unique_ptr<tools::TableFile> ListPictures(const fs::path& folder, std::vector<tools::Fault>& faults) {
    // Two head lines, the column and its type, give the list the form of an ordinary table.
    std::string names = "Name\nstring\n";
    for (const auto& entry : fs::directory_iterator(folder)) {
        pugi::xml_document file;
        if (entry.path().extension() != ".xml" || !file.load_file(entry.path().c_str())) continue;
        for (const pugi::xml_node node : file.child("pictures"))
            if (const std::string_view kind = node.name(); kind == "picture" || kind == "panel")
                names += std::string(node.attribute("name").value()) + '\n';
    }
    return std::make_unique<tools::TableFile>(folder.string(), "Pictures", std::move(names), faults);
}

// The same for the addresses of all templates, under each prefix that leads to them.
std::unique_ptr<tools::TableFile> ListTemplates(const fs::path& content, std::vector<tools::Fault>& faults) {
    constexpr std::string_view extension = ".template.json";
    const engine::Json prefixes = engine::Json::parse(tools::ReadFile(content / "scenes/Addresses.json"));
    // Two routes may lead to the same address, and the set keeps it once. It also sorts the rows,
    // whatever the order of the folders.
    std::set<std::string> addresses;
    for (const auto& [source, packaged] : {std::pair{"models", "Models/"}, {"effects", "Effects/"}, {"maps", "Maps/"}})
        for (const auto& entry : fs::recursive_directory_iterator(content / source)) {
            std::string location = packaged + entry.path().lexically_relative(content / source).generic_string();
            if (!location.ends_with(extension)) continue;
            location.resize(location.size() - extension.size());
            addresses.insert(location);
            for (const auto& [prefix, json] : prefixes.items())
                if (const auto folder = json.get<std::string>(); location.starts_with(folder))
                    addresses.insert(prefix + location.substr(folder.size()));
        }
    std::string rows = "Address\nstring\n";
    // Each address is listed twice, bare and with .prefab, so that a cell may use either form.
    for (const std::string& address : addresses) rows += address + '\n' + address + ".prefab\n";
    return std::make_unique<tools::TableFile>(content.string(), "Templates", std::move(rows), faults);
}

// The same for the numbers of the enumerations that rows refer to: "BuffType/3".
template <class... Enums>
std::unique_ptr<tools::TableFile> ListKinds(std::vector<tools::Fault>& faults) {
    // The name and number are joined into one cell, so a reference has to be built in the same
    // form. An enumeration is listed only if it is among the template arguments.
    std::string rows = "Kind\nstring\n";
    const auto add = [&](std::string_view name, const engine::EnumNames& names) {
        for (const auto& [_, number] : names.Entries()) rows += fmt::format("{}/{}\n", name, number);
    };
    (add(engine::NameOf<Enums>(), EnumNamesOf(Enums())), ...);
    return std::make_unique<tools::TableFile>("", "Kinds", std::move(rows), faults);
}

// Expects tables that have passed the checks, without the helper lists, since each table given
// becomes a file named after it.
void WriteTables(const tools::TableFiles& tables, const game::BuildSettings& settings) {
    const fs::path folder = settings.ContentFolder() / "TableEncryption";
    fs::create_directories(folder);
    // The key is handed over as a function that refers to settings, so settings must outlive
    // crypto.
    game::CryptoUtility crypto([&] { return settings.GetForEnvironment("R7_DATA_KEY"); },
                               settings.Get("R7_TABLE_START"));
    std::set<fs::path> written;
    for (const auto& table : tables) {
        const fs::path file = folder / (table->Name + ".bytes");
        tools::WriteChanged(file, crypto.Encrypt(table->Packed()));
        written.insert(file);
    }
    // Whatever this run did not write is deleted, so a table that was renamed or dropped leaves no
    // old file behind. Nothing else should be kept in this folder.
    for (const auto& entry : fs::directory_iterator(folder))
        if (!written.contains(entry.path())) fs::remove(entry.path());
}

// The helper lists must be in place before the references are checked, and the faults can be
// placed only after all checks have added theirs. One fault is enough to end with 1 before
// anything is written, so the content folder keeps its earlier tables.
int Pack(const fs::path& tableFolder) {
    std::vector<tools::Fault> faults;
    tools::Calendars calendars = ReadCalendars(tableFolder);
    tools::TableFiles tables = ReadTables(tableFolder, calendars, faults);
    tables.push_back(ListPictures(tableFolder.parent_path() / "pictures", faults));
    tables.push_back(ListTemplates(tableFolder.parent_path(), faults));
    tables.push_back(ListKinds<game::TaskType, BuffEffectType, BuffOverlayType, BuffType, EAttackTargetType,
                               EBuffRemoveType, EMoveType, ESkillType, ETargetType>(faults));
    const fs::path references = tableFolder / "references.txt";
    CheckReferences(references.string(), tools::ReadFile(references), tables, faults);
    calendars.PlaceFaults(faults);
    for (const tools::Fault& fault : faults) std::cerr << fault.Message() << '\n';
    if (!faults.empty()) return 1;
    // This relies on the three lists having been added last. Another helper list must also go to
    // the end, and the number here must grow with it.
    tables.resize(tables.size() - 3);   // pictures, templates and kinds are only there to refer to
    WriteTables(tables, game::BuildSettings::OfThisBuild());
    return 0;
}

}   // namespace

int main(int argc, char** argv) {
    if (argc != 2) {
        std::cerr << "usage: pack_tables TABLES\n";
        return 2;
    }
    try {
        // The exit code is 0 when the tables are written, 1 for faults in them or an exception,
        // and 2 for a wrong call.
        return Pack(argv[1]);
    } catch (const std::exception& error) {
        std::cerr << "pack_tables: " << error.what() << '\n';
        return 1;
    }
}
