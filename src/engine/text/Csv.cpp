/*
 * Cuts a text into rows and cells by taking what it has read off the front of _rest. Cells are
 * views, either into the source text or into strings in _joined, which holds quoted cells that had
 * to be rebuilt. NextRow empties both lists before it reads on.
 */
#include "engine/text/Csv.h"

#include <algorithm>
#include <cstddef>

namespace engine {

Csv::Csv(std::string_view text, char cellSeparator, char lineSeparator)
    : _rest(text), _cellSeparator(cellSeparator), _lineSeparator(lineSeparator) {}

bool Csv::NextRow() {
    _cells.clear();
    _joined.clear();
    _line = _nextLine;
    if (_rest.empty()) return false;

    ++_nextLine;
    for (;;) {
        // The cell is read before the test for the end, so "a^" with ^ between cells gives "a" and
        // an empty cell.
        _cells.push_back(_rest.starts_with('"') ? QuotedCell() : PlainCell());
        if (_rest.empty()) break;
        const char separator = _rest.front();
        _rest.remove_prefix(1);
        if (separator == _lineSeparator) break;
        if (_rest.starts_with(" \"")) _rest.remove_prefix(1);
    }
    return true;
}

bool Csv::AtSeparator() const {
    return _rest.empty() || _rest.front() == _cellSeparator || _rest.front() == _lineSeparator;
}

std::string_view Csv::PlainCell() {
    const auto isSeparator = [cell = _cellSeparator, line = _lineSeparator](char c) { return c == cell || c == line; };
    const auto end = std::find_if(_rest.begin(), _rest.end(), isSeparator);
    const std::string_view cell(_rest.begin(), end);
    _rest.remove_prefix(cell.size());
    return cell;
}

std::string_view Csv::QuotedCell() {
    _rest.remove_prefix(1);
    std::string cell;
    for (;;) {
        const size_t quote = std::min(_rest.find('"'), _rest.size());
        const std::string_view part = _rest.substr(0, quote);
        // Line separators inside quotes end no row but still count, so that Line() stays right for
        // the rows below.
        _nextLine += int(std::count(part.begin(), part.end(), _lineSeparator));
        _hasOpenQuote = quote == _rest.size();
        _rest.remove_prefix(std::min(quote + 1, _rest.size()));
        const bool doubled = _rest.starts_with('"');
        if (!doubled && cell.empty() && AtSeparator()) return part;
        cell += part;
        if (!doubled) break;
        cell += '"';
        _rest.remove_prefix(1);
    }
    cell += PlainCell();   // what follows the closing quote
    // A deque does not move its strings when it grows, so views of earlier cells stay valid.
    return _joined.emplace_back(std::move(cell));
}

}   // namespace engine
