#include "engine/text/Csv.h"

#include <cstddef>
#include <algorithm>
#include <bit>

#ifdef __SSE2__
#include <emmintrin.h>
#endif

namespace engine {
namespace {

constexpr ptrdiff_t blockSize = 64;

// One bit for each byte that is `a` or `b`; at most 64 bytes.
uint64_t Find(const char* bytes, ptrdiff_t size, char a, char b) {
    uint64_t bits = 0;
    ptrdiff_t i = 0;
#ifdef __SSE2__
    const __m128i allA = _mm_set1_epi8(a), allB = _mm_set1_epi8(b);
    for (; i + 16 <= size; i += 16) {
        const __m128i part = _mm_loadu_si128(reinterpret_cast<const __m128i*>(bytes + i));
        const __m128i found = _mm_or_si128(_mm_cmpeq_epi8(part, allA), _mm_cmpeq_epi8(part, allB));
        bits |= uint64_t(unsigned(_mm_movemask_epi8(found))) << i;
    }
#endif
    for (; i < size; ++i) bits |= uint64_t(bytes[i] == a || bytes[i] == b) << i;
    return bits;
}

}   // namespace

Csv::Csv(std::string_view text, char cellSeparator, char lineSeparator)
    : _next(text.data()),
      _end(text.data() + text.size()),
      _cellSeparator(cellSeparator),
      _lineSeparator(lineSeparator),
      _block(_next) {
    FindSeparators();
}

bool Csv::NextRow() {
    _cells.clear();
    _line = _nextLine;
    if (_next == _end) return false;

    ++_nextLine;
    for (;;) {
        if (_next != _end && *_next == '"') {
            _cells.push_back(QuotedCell());
        } else {
            const char* const end = NextSeparator();
            _cells.emplace_back(_next, size_t(end - _next));
            _next = end;
        }
        if (_next == _end) break;
        if (*_next++ == _lineSeparator) break;
        if (_end - _next >= 2 && _next[0] == ' ' && _next[1] == '"') ++_next;
    }
    return true;
}

const char* Csv::NextSeparator() {
    while (_separators == 0) {
        if (_end - _block <= blockSize) return _end;
        _block += blockSize;
        FindSeparators();
    }
    const char* const found = _block + std::countr_zero(_separators);
    _separators &= _separators - 1;
    return found;
}

void Csv::DropSeparatorsBefore(const char* place) {
    if (place - _block >= blockSize) {
        _block = place;
        FindSeparators();
    }
    _separators &= ~uint64_t(0) << (place - _block);
}

void Csv::FindSeparators() {
    _separators = Find(_block, std::min(blockSize, _end - _block), _cellSeparator, _lineSeparator);
}

std::string_view Csv::QuotedCell() {
    std::string joined;
    for (const char* part = _next + 1;;) {
        const char* const quote = std::find(part, _end, '"');
        _nextLine += int(std::count(part, quote, _lineSeparator));
        const char* const after = std::min(quote + 1, _end);
        if (after != _end && *after == '"') {
            joined.append(part, after);   // with one of the two quotes
            part = after + 1;
            continue;
        }
        _hasOpenQuote = quote == _end;
        DropSeparatorsBefore(after);
        _next = NextSeparator();
        if (joined.empty() && _next == after) return {part, size_t(quote - part)};
        joined.append(part, quote).append(after, _next);   // with what follows the closing quote
        return _joined.emplace_back(std::move(joined));
    }
}

}   // namespace engine
