#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Reads a CSV string, row by row:
//
//     Csv csv(text, '^', '\n');
//     while (csv.NextRow()) Use(csv.Cells());
//
// A cell that begins with " runs to the next " that is not doubled, and may hold separators. One blank between a cell
// separator and that " is skipped. A final line separator makes no empty row.
class Csv {
public:
    // The text must outlive the reader.
    Csv(std::string_view text, char cellSeparator, char lineSeparator);

    // False at the end of the text.
    bool NextRow();

    // Valid until the next row is read.
    const std::vector<std::string_view>& Cells() const { return _cells; }

    // Where the row begins in the text, counted from 1.
    int Line() const { return _line; }

    // Returns the unread rest.
    std::string_view Rest() const { return _rest; }

    // The row ends with the text, inside a cell whose closing " is missing.
    bool HasOpenQuote() const { return _hasOpenQuote; }

private:
    std::string_view PlainCell();
    std::string_view QuotedCell();
    bool AtSeparator() const;

    std::string_view _rest;
    char _cellSeparator;
    char _lineSeparator;
    std::vector<std::string_view> _cells;
    std::deque<std::string> _joined;   // cells that differ from their source text
    int _line = 0;
    int _nextLine = 1;
    bool _hasOpenQuote = false;
};

}   // namespace engine
