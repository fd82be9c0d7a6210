#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace game {

// An arena for the arrays that a table's rows point to. They live until it is destroyed.
class CellMemory {
public:
    template <class T>
    T* Add(size_t size) {
        T* const elements = Open<T>(size);
        Close(elements + size);
        return elements;
    }

    std::string_view Add(std::string_view text) {
        return {std::ranges::copy(text, Add<char>(text.size())).out - text.size(), text.size()};
    }

    // For an array whose size shows while it is written: room for up to `most` elements. Close says where it ended;
    // until then nothing else may be added.
    template <class T>
    T* Open(size_t most) {
        const size_t padding = size_t(-_free) % alignof(T);
        if (_end - _free < padding + most * sizeof(T)) return static_cast<T*>(AddBlock(most * sizeof(T)));
        return reinterpret_cast<T*>(_free + padding);
    }
    void Close(void* end) { _free = uintptr_t(end); }

private:
    void* AddBlock(size_t size) {
        size = std::max(size, _blockSize);
        _blockSize = size * 2;
        std::byte* const block = _blocks.emplace_back(std::make_unique_for_overwrite<std::byte[]>(size)).get();
        _free = uintptr_t(block);
        _end = _free + size;
        return block;
    }

    std::vector<std::unique_ptr<std::byte[]>> _blocks;
    size_t _blockSize = 1024;
    uintptr_t _free = 0;
    uintptr_t _end = 0;
};

}   // namespace game
