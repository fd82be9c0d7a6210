#include "tools/tables/References.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <map>
#include <optional>
#include <unordered_set>

namespace tools {
namespace {

// Table(FilterColumn=FilterValue).Column[0][1], or != in place of =. A level of brackets that is empty or left out
// means every element.
struct Source {
    const TableFile* Table = nullptr;
    int FilterColumn = -1;
    std::string FilterValue;
    bool IsFilterNegated = false;
    int Column = 0;
    std::vector<std::optional<size_t>> Elements;
};

struct LineError {
    std::string Text;
};

// Takes a line apart from left to right; blanks between the parts don't count.
class LineReader {
public:
    explicit LineReader(std::string_view line) : _rest(line) { SkipBlanks(); }

    bool IsAtEnd() const { return _rest.empty(); }

    bool Take(std::string_view sign) {
        if (!_rest.starts_with(sign)) return false;
        _rest.remove_prefix(sign.size());
        SkipBlanks();
        return true;
    }

    void Need(std::string_view sign) {
        if (!Take(sign)) throw LineError{fmt::format("expected \"{}\" before \"{}\"", sign, _rest)};
    }

    std::string_view TextUpTo(char end) {
        const std::string_view text = _rest.substr(0, _rest.find(end));
        _rest.remove_prefix(text.size());
        return text;
    }

    std::string_view Word() {
        const auto isLetter = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
        const size_t size = size_t(std::ranges::find_if_not(_rest, isLetter) - _rest.begin());
        if (size == 0) throw LineError{fmt::format("expected a name before \"{}\"", _rest)};
        const std::string_view word = _rest.substr(0, size);
        _rest.remove_prefix(size);
        SkipBlanks();
        return word;
    }

private:
    void SkipBlanks() { _rest.remove_prefix(std::min(_rest.find_first_not_of(' '), _rest.size())); }

    std::string_view _rest;
};

const TableFile& ReadTable(LineReader& line, const TableFiles& tables) {
    const std::string_view name = line.Word();
    const auto found = std::ranges::find(tables, name, &TableFile::Name);
    if (found == tables.end()) throw LineError{fmt::format("there is no table {}", name)};
    return **found;
}

int ReadColumn(LineReader& line, const TableFile& table) {
    const std::string_view name = line.Word();
    const int column = table.FindColumn(name);
    if (column < 0) throw LineError{fmt::format("{} has no column {}", table.Name, name)};
    return column;
}

std::optional<size_t> ReadElement(LineReader& line) {
    if (line.Take("]")) return std::nullopt;
    const std::string_view number = line.Word();
    size_t element = 0;
    if (std::from_chars(number.begin(), number.end(), element).ptr != number.end())
        throw LineError{fmt::format("expected the number of an element, found {}", number)};
    line.Need("]");
    return element;
}

Source ReadSource(LineReader& line, const TableFiles& tables) {
    Source source;
    source.Table = &ReadTable(line, tables);
    if (line.Take("(")) {
        source.FilterColumn = ReadColumn(line, *source.Table);
        source.IsFilterNegated = line.Take("!");
        line.Need("=");
        source.FilterValue = line.TextUpTo(')');
        line.Need(")");
    }
    line.Need(".");
    source.Column = ReadColumn(line, *source.Table);
    while (line.Take("[")) source.Elements.push_back(ReadElement(line));
    source.Elements.resize(std::max<size_t>(source.Elements.size(), 2));
    return source;
}

// The targets on the right side of a line: "Items | Language.Key".
struct Targets {
    std::unordered_set<std::string_view> Values;
    int LastColumn = 0;
    bool MayLoop = true;
};

Targets ReadTargets(LineReader& line, const TableFiles& tables) {
    Targets targets;
    do {
        const TableFile& table = ReadTable(line, tables);
        targets.LastColumn = line.Take(".") ? ReadColumn(line, table) : 0;
        std::string_view prefix;
        if (line.Take("(")) {
            prefix = line.TextUpTo(')');
            line.Need(")");
        }
        for (const auto& row : table.Rows)
            if (const std::string_view key = row[size_t(targets.LastColumn)].Text; key.starts_with(prefix))
                targets.Values.insert(key.substr(prefix.size()));
    } while (line.Take("|"));
    targets.MayLoop = !line.Take("without loops");
    if (!line.IsAtEnd()) line.Need("|");
    return targets;
}

// Calls `visit` with each wanted piece of the string.
void ForPieces(std::string_view text, char splitter, std::optional<size_t> wanted, const auto& visit) {
    for (size_t i = 0, begin = 0; begin <= text.size(); ++i) {
        const size_t end = std::min(text.find(splitter, begin), text.size());
        if (!wanted || *wanted == i) visit(text.substr(begin, end - begin));
        begin = end + 1;
    }
}

void ForElements(const Source& source, std::string_view cell, const auto& visit) {
    const std::string_view type = source.Table->Columns[size_t(source.Column)].Type->Name;
    if (type.ends_with("[][]"))
        ForPieces(cell, '|', source.Elements[0],
                  [&](std::string_view group) { ForPieces(group, ';', source.Elements[1], visit); });
    else if (type.ends_with("[]"))
        ForPieces(cell, ';', source.Elements[0], visit);
    else
        visit(cell);
}

bool RefersToNothing(std::string_view value) { return value.empty() || value == "0" || value[0] == '-'; }

// An emoji is a picture by itself.
bool IsEmoji(std::string_view value) { return static_cast<unsigned char>(value[0]) >= 0xe2; }

// Calls `visit` with each value that the source names and its cell.
void ForValues(const Source& source, const auto& visit) {
    for (const auto& row : source.Table->Rows) {
        if (source.FilterColumn >= 0 &&
            (row[size_t(source.FilterColumn)].Text == source.FilterValue) == source.IsFilterNegated)
            continue;
        const AuthoredCell& cell = row[size_t(source.Column)];
        ForElements(source, cell.Text, [&](std::string_view value) {
            if (!RefersToNothing(value)) visit(row, cell, value);
        });
    }
}

// Finds groups of rows that lead back to themselves.
class LoopFinder {
public:
    LoopFinder(const Source& source, int keyColumn) {
        ForValues(source, [&](const auto& row, const AuthoredCell& cell, std::string_view value) {
            _steps[row[size_t(keyColumn)].Text].push_back({&cell, value});
        });
    }

    void Check(const auto& report) {
        for (const auto& [key, steps] : _steps) Follow(key, report);
    }

private:
    struct Step {
        const AuthoredCell* Cell;
        std::string_view Value;
    };
    enum class Visit { Never, Open, Done };

    void Follow(std::string_view key, const auto& report) {
        const auto steps = _steps.find(key);
        if (steps == _steps.end() || _visits[key] != Visit::Never) return;
        _visits[key] = Visit::Open;
        for (const Step& step : steps->second) {
            if (_visits[step.Value] == Visit::Open) report(*step.Cell, step.Value);
            Follow(step.Value, report);
        }
        _visits[key] = Visit::Done;
    }

    std::map<std::string_view, std::vector<Step>> _steps;
    std::map<std::string_view, Visit> _visits;
};

void CheckLine(std::string_view text, const TableFiles& tables, std::vector<Fault>& faults) {
    LineReader line(text);
    const Source source = ReadSource(line, tables);
    line.Need("->");
    const Targets targets = ReadTargets(line, tables);
    const std::string_view targetNames = text.substr(text.find("->") + 3);
    const auto report = [&](const AuthoredCell& cell, const std::string& fault) {
        const std::string& column = source.Table->Columns[size_t(source.Column)].Name;
        faults.push_back({source.Table->File, cell.Line, cell.Column, fmt::format("{}: {}", column, fault)});
    };
    ForValues(source, [&](const auto&, const AuthoredCell& cell, std::string_view value) {
        const bool isKnown = targets.Values.contains(value) || (targetNames == "Pictures" && IsEmoji(value));
        if (!isKnown) report(cell, fmt::format("there is no \"{}\" in {}", value, targetNames));
    });
    if (targets.MayLoop) return;
    LoopFinder(source, targets.LastColumn).Check([&](const AuthoredCell& cell, std::string_view value) {
        report(cell, fmt::format("\"{}\" leads back to itself", value));
    });
}

}   // namespace

void CheckReferences(const std::string& file, std::string_view text, const TableFiles& tables,
                     std::vector<Fault>& faults) {
    int number = 0;
    ForPieces(text, '\n', std::nullopt, [&](std::string_view line) {
        ++number;
        if (line.empty() || line[0] == '#') return;
        try {
            CheckLine(line, tables, faults);
        } catch (const LineError& error) {
            faults.push_back({file, number, 1, error.Text});
        }
    });
}

}   // namespace tools
