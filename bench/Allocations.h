#pragma once

#include <cstddef>
#include <cstdlib>
#include <new>

// Counts the allocations of each thread. Include it in only one source file of a program.
namespace bench {
inline thread_local size_t allocations = 0;
}

[[gnu::noinline]] void* operator new(size_t size) {
    ++bench::allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
