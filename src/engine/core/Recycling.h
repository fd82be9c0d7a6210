#pragma once

#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

// Memory for small things that come and go many times a second, such as coroutine frames, buffs and target lists. A
// freed block is kept for the next request of its size on the same thread, so a steady frame doesn't touch the heap.
namespace engine {

void* TakeBlock(size_t size);
void RecycleBlock(void* block, size_t size) noexcept;   // `size` as it was requested

// Base of classes whose objects are made and deleted all the time.
struct Recycled {
    static void* operator new(size_t size) { return TakeBlock(size); }
    static void* operator new[](size_t size) { return TakeBlock(size); }
    static void operator delete(void* block, size_t size) noexcept { RecycleBlock(block, size); }
    static void operator delete[](void* block, size_t size) noexcept { RecycleBlock(block, size); }
};

// Wraps a lambda whose captures are too many for std::function to hold in place, so that it recycles their memory.
template <class Lambda>
struct RecycledCapture : Lambda, Recycled {
    explicit RecycledCapture(Lambda lambda) : Lambda(std::move(lambda)) {}
};

// The allocator that makes a standard container use these blocks.
template <class T>
struct Recycling {
    using value_type = T;

    Recycling() = default;
    template <class Other>
    Recycling(const Recycling<Other>&) {}

    T* allocate(size_t count) { return static_cast<T*>(TakeBlock(count * sizeof(T))); }
    void deallocate(T* block, size_t count) noexcept { RecycleBlock(block, count * sizeof(T)); }
    bool operator==(const Recycling&) const = default;
};

template <class T>
using RecycledVector = std::vector<T, Recycling<T>>;

// Like std::make_shared.
template <class T, class... Arguments>
std::shared_ptr<T> MakeRecycled(Arguments&&... arguments) {
    return std::allocate_shared<T>(Recycling<T>(), std::forward<Arguments>(arguments)...);
}

}   // namespace engine
