#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>

namespace game {

namespace detail {
[[noreturn]] void ThrowMissingElement(size_t size, size_t position);
}

// An array cell of a table row: a view into memory that the table owns. A cell that was left empty has no array, and
// that is the same as an array of size 0: every filled cell has at least one element. A row may come from a
// downloaded table, so a position that it lacks throws.
template <class T>
class CfgArray {
public:
    constexpr CfgArray() = default;
    constexpr CfgArray(const T* data, size_t size) : _data(data), _size(uint32_t(size)) {}
    constexpr CfgArray(std::span<const T> elements) : CfgArray(elements.data(), elements.size()) {}

    constexpr size_t size() const { return _size; }
    constexpr bool empty() const { return _size == 0; }
    constexpr const T* begin() const { return _data; }
    constexpr const T* end() const { return _data + _size; }
    constexpr const T& front() const { return (*this)[0]; }
    constexpr const T& back() const { return (*this)[_size - size_t(1)]; }

    constexpr const T& operator[](size_t position) const {
        if (position >= _size) detail::ThrowMissingElement(_size, position);
        return _data[position];
    }

    friend bool operator==(const CfgArray& a, const CfgArray& b) { return std::ranges::equal(a, b); }

private:
    const T* _data = nullptr;
    uint32_t _size = 0;
};

}   // namespace game
