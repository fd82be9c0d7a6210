#include "tools/tables/TableFile.h"

#include "engine/text/Csv.h"
#include "framework/table/CellParser.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cstddef>
#include <map>
#include <unordered_map>

namespace tools {
namespace {

// Converts ascending offsets in a text to line and column.
class Places {
public:
    explicit Places(std::string_view text) : _text(text) {}

    AuthoredCell At(size_t position) {
        for (; _position < position; ++_position) {
            const char passed = _text[_position];
            if (passed == '\n') {
                ++_line;
                _column = 1;
            } else if ((passed & 0xC0) != 0x80) {   // the further bytes of a character don't count
                ++_column;
            }
        }
        return {{}, _line, _column};
    }

private:
    std::string_view _text;
    size_t _position = 0;
    int _line = 1;
    int _column = 1;
};

// Returns what is wrong with a cell's text, or an empty string.
std::string FaultOf(std::string_view text, const TableColumn& column, game::CellMemory& memory) {
    alignas(std::max_align_t) std::byte field[sizeof(std::string_view)]{};
    static_assert(sizeof(field) >= sizeof(game::CfgArray<int>));
    try {
        if (text.empty() || game::ConvertCell(text, column.Type->Type, field, memory)) return {};
        return fmt::format("expected a{} number, found \"{}\"", column.Type->Name == "int" ? " whole" : "", text);
    } catch (const game::CellError& error) {
        return error.what();
    }
}

// Adds groups to a list of groups, such as 501001;100|502001;70. A group takes the place of one with the same first
// number, and that number orders them.
std::string Continue(std::string_view list, std::string_view added) {
    std::map<int, std::string_view> groups;
    for (std::string_view rest : {list, added})
        while (!rest.empty()) {
            const std::string_view group = rest.substr(0, rest.find('|'));
            int first = 0;
            std::from_chars(group.data(), group.data() + group.size(), first);
            groups[first] = group;
            rest.remove_prefix(std::min(rest.size(), group.size() + 1));
        }
    std::string whole;
    for (const auto& [first, group] : groups) {
        if (!whole.empty()) whole += '|';
        whole += group;
    }
    return whole;
}

}   // namespace

TableFile::TableFile(std::string file, std::string name, std::string text, std::vector<Fault>& faults)
    : File(std::move(file)), Name(std::move(name)), Text(std::move(text)) {
    if (const size_t found = Text.find('\r'); found != std::string::npos) {
        const AuthoredCell place = Places(Text).At(found);
        faults.push_back({File, place.Line, place.Column, "lines must end with a bare line feed (LF, not CRLF)"});
        return;
    }
    const size_t before = faults.size();
    Columns = ReadColumns(File, Text, faults);
    if (faults.size() != before) return;
    ReadRows(faults);
    CheckKeys(faults);
}

int TableFile::FindColumn(std::string_view name) const {
    const auto found = std::ranges::find(Columns, name, &TableColumn::Name);
    return found == Columns.end() ? -1 : int(found - Columns.begin());
}

std::string TableFile::Packed() const {
    std::string packed;
    const char* rest = Text.data();
    for (const auto& [authored, whole] : _continued) {
        packed.append(rest, authored.data()).append(whole);
        rest = authored.data() + authored.size();
    }
    return packed.append(rest, Text.data() + Text.size());
}

void TableFile::ReadRows(std::vector<Fault>& faults) {
    engine::Csv lines(Text, '^', '\n');
    Places places(Text);
    for (int row = 0; lines.NextRow(); ++row) {
        if (lines.HasOpenQuote()) {
            faults.push_back({File, lines.Line(), 1, "a double quote of this row is never closed"});
            return;
        }
        std::vector<AuthoredCell> cells;
        for (const std::string_view text : lines.Cells()) {
            const bool isInText = text.data() >= Text.data() && text.data() <= Text.data() + Text.size();
            cells.push_back(places.At(isInText ? size_t(text.data() - Text.data()) : 0));
            cells.back().Text = isInText ? text : _memory.Add(text);
        }
        if (row < 2) continue;
        WriteOutLists(cells);
        CheckRow(cells, faults);
        cells.resize(Columns.size());
        Rows.push_back(std::move(cells));
    }
}

void TableFile::WriteOutLists(std::vector<AuthoredCell>& row) {
    for (size_t i = 0; i < std::min(row.size(), Columns.size()); ++i) {
        const std::string_view text = row[i].Text;
        if (Rows.empty() || !text.starts_with('+') || Columns[i].Type->Name != "int[][]") continue;
        row[i].Text = _memory.Add(Continue(Rows.back()[i].Text, text.substr(1)));
        _continued.push_back({text, row[i].Text});
    }
}

void TableFile::CheckRow(const std::vector<AuthoredCell>& row, std::vector<Fault>& faults) {
    if (row.size() != Columns.size()) {
        faults.push_back({File, row[0].Line, 1,
                          fmt::format("the row has {} cells, but there are {} columns", row.size(), Columns.size())});
        return;
    }
    for (size_t i = 0; i < row.size(); ++i) {
        const std::string fault = FaultOf(row[i].Text, Columns[i], _memory);
        if (!fault.empty())
            faults.push_back({File, row[i].Line, row[i].Column, fmt::format("{}: {}", Columns[i].Name, fault)});
    }
}

void TableFile::CheckKeys(std::vector<Fault>& faults) {
    std::unordered_map<std::string_view, int> lines;
    for (const auto& row : Rows) {
        const AuthoredCell& key = row[0];
        const auto [first, isNew] = lines.emplace(key.Text, key.Line);
        if (key.Text.empty())
            faults.push_back({File, key.Line, key.Column, "the row has no key"});
        else if (!isNew)
            faults.push_back({File, key.Line, key.Column,
                              fmt::format("the key {} was already given in line {}", key.Text, first->second)});
    }
}

}   // namespace tools
