#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Reads a text of rows and cells, row by row:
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

    // The list is good until the next row is read, its texts as long as the reader and the text that it reads.
    const std::vector<std::string_view>& Cells() const { return _cells; }

    // Where the row begins in the text, counted from 1.
    int Line() const { return _line; }

    // The last row ends with the text, inside a cell whose closing " is missing.
    bool HasOpenQuote() const { return _hasOpenQuote; }

private:
    const char* NextSeparator();
    void DropSeparatorsBefore(const char* place);
    void FindSeparators();
    std::string_view QuotedCell();

    const char* _next;   // the next cell begins here
    const char* _end;
    char _cellSeparator;
    char _lineSeparator;
    std::vector<std::string_view> _cells;
    std::deque<std::string> _joined;   // cells that don't stand in the text as they are
    int _line = 1;
    int _nextLine = 1;
    bool _hasOpenQuote = false;

    // The text is searched a block at a time; each bit is a separator of the block that was not passed yet.
    const char* _block;
    uint64_t _separators = 0;
};

}   // namespace engine
