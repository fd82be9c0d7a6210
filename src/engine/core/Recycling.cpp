#include "engine/core/Recycling.h"

#include <array>
#include <new>

namespace engine {
namespace {

// Freed blocks, in one list for each multiple of the step size. The address sanitizer can only find a use after free if
// every block is really freed.
struct FreeBlock {
    FreeBlock* Next;
};
constexpr size_t BlockSizeStep = 64;
#ifdef __SANITIZE_ADDRESS__
constexpr size_t BlockSizeCount = 0;
#else
constexpr size_t BlockSizeCount = 64;
#endif
constinit thread_local std::array<FreeBlock*, BlockSizeCount> freeBlocks{};

size_t BlockSizeIndex(size_t size) { return size == 0 ? 0 : (size - 1) / BlockSizeStep; }

}   // namespace

void* TakeBlock(size_t size) {
    const size_t index = BlockSizeIndex(size);
    if (index >= freeBlocks.size()) return ::operator new(size);
    FreeBlock*& first = freeBlocks[index];
    return first ? std::exchange(first, first->Next) : ::operator new((index + 1) * BlockSizeStep);
}

void RecycleBlock(void* block, size_t size) noexcept {
    const size_t index = BlockSizeIndex(size);
    if (index >= freeBlocks.size()) return ::operator delete(block);
    freeBlocks[index] = ::new (block) FreeBlock{freeBlocks[index]};
}

}   // namespace engine
