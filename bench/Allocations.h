#pragma once

#include <cstddef>
#include <cstdlib>
#include <new>

// Counts how often each thread asks for memory. For the one source file of a bench.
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
