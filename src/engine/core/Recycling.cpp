#include "engine/core/Recycling.h"

#include <algorithm>
#include <array>
#include <new>
#include <utility>

namespace engine {
namespace {

struct FreeBlock {
    FreeBlock* Next;
};
struct FreeList {
    FreeBlock* First;
    size_t Bytes;
    size_t Made;   // so far
};

// Freed blocks, in one list for each multiple of the step size. The address sanitizer can only find a use after free if
// every block is really freed.
constexpr size_t blockSizeStep = 64;
#ifdef __SANITIZE_ADDRESS__
constexpr size_t blockSizeCount = 0;
#else
constexpr size_t blockSizeCount = 64;
#endif
constinit thread_local std::array<FreeList, blockSizeCount> freeLists{};

// A limit, since a thread that only frees the blocks of others would otherwise collect them without end.
constexpr size_t mostBytesKept = 1 << 20;
constexpr size_t mostMadeAhead = 16;

// A thread calls this before it keeps its first block. Nothing else would free them.
void FreeBlocksAtThreadEnd() {
    struct Cleaner {
        ~Cleaner() {
            for (FreeList& list : freeLists) {
                while (list.First) ::operator delete(std::exchange(list.First, list.First->Next));
                list = {};
            }
        }
    };
    thread_local const Cleaner cleaner;
}

size_t BlockSizeIndex(size_t size) { return size == 0 ? 0 : (size - 1) / blockSizeStep; }

}   // namespace

void* TakeBlock(size_t size) {
    const size_t index = BlockSizeIndex(size);
    if (index >= freeLists.size()) return ::operator new(size);
    const size_t blockSize = (index + 1) * blockSizeStep;
    FreeList& list = freeLists[index];
    if (!list.First) {
        FreeBlocksAtThreadEnd();
        // A few more are made ahead, so that a later frame finds enough if it is slightly busier than all before.
        const size_t ahead = std::min(1 + list.Made / 4, mostMadeAhead);
        for (size_t i = 0; i < ahead; ++i) list.First = ::new (::operator new(blockSize)) FreeBlock{list.First};
        list.Bytes += ahead * blockSize;
        list.Made += ahead + 1;
        return ::operator new(blockSize);
    }
    list.Bytes -= blockSize;
    return std::exchange(list.First, list.First->Next);
}

void RecycleBlock(void* block, size_t size) noexcept {
    const size_t index = BlockSizeIndex(size);
    if (index >= freeLists.size() || freeLists[index].Bytes >= mostBytesKept) return ::operator delete(block);
    FreeList& list = freeLists[index];
    if (!list.First) FreeBlocksAtThreadEnd();
    list.Bytes += (index + 1) * blockSizeStep;
    list.First = ::new (block) FreeBlock{list.First};
}

}   // namespace engine
