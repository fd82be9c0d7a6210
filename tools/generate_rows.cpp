// generate_rows TABLES OUT: writes OUT/<Table>Cfg.h for each TABLES/<Table>.csv. A header that would stay the same is
// not touched, so that nothing is compiled again when only rows changed.
#include "tools/Files.h"
#include "tools/tables/RowHeader.h"

#include <algorithm>
#include <filesystem>
#include <iostream>

namespace fs = std::filesystem;

namespace {

// Sorted because a directory is listed in no particular order, and a changed order of names would
// rewrite AllTables.h for nothing.
std::vector<fs::path> TablesIn(const fs::path& folder) {
    std::vector<fs::path> tables;
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == ".csv") tables.push_back(entry.path());
    std::ranges::sort(tables);
    return tables;
}

// Goes on after a faulty table, so that one run reports the faults of all tables.
int Generate(const fs::path& tableFolder, const fs::path& out) {
    fs::create_directories(out);
    std::vector<tools::Fault> faults;
    std::vector<std::string> names;
    for (const fs::path& table : TablesIn(tableFolder)) {
        // The faults of all tables share one list, so only its growth shows whether this table is
        // faulty. If it is, its header stays as it was.
        const size_t before = faults.size();
        const auto columns = tools::ReadColumns(table.string(), tools::ReadFile(table), faults);
        // Comes before the check, so a faulty table is still named in AllTables.h.
        names.push_back(table.stem().string());
        if (faults.size() == before)
            tools::WriteChanged(out / (names.back() + "Cfg.h"), tools::MakeRowHeader(names.back(), columns));
    }
    tools::WriteChanged(out / "AllTables.h", tools::MakeTableList(names));
    for (const tools::Fault& fault : faults) std::cerr << fault.Message() << '\n';
    return faults.empty() ? 0 : 1;
}

}   // namespace

// Exits with 2 for a wrong call and with 1 for faulty tables or files that can't be read or
// written.
int main(int argc, char** argv) {
    if (argc != 3) {
        std::cerr << "usage: generate_rows TABLES OUT\n";
        return 2;
    }
    try {
        return Generate(argv[1], argv[2]);
    } catch (const std::exception& error) {
        std::cerr << "generate_rows: " << error.what() << '\n';
        return 1;
    }
}
