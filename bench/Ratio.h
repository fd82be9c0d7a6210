#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

// Figures are ratios to a floor that the same run measures, so that they hold on any machine.
namespace bench {

template <class T>
void Keep(const T& value) {
    asm volatile("" : : "r,m"(value) : "memory");
}

template <class Function>
double Milliseconds(Function function) {
    const auto start = std::chrono::steady_clock::now();
    function();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

inline double Middle(std::vector<double> values) {
    std::nth_element(values.begin(), values.begin() + long(values.size() / 2), values.end());
    return values[values.size() / 2];
}

// Median nanoseconds of one call.
template <class Function>
double Median(int rounds, int callsPerRound, Function function) {
    std::vector<double> times;
    for (int round = -1; round < rounds; ++round) {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < callsPerRound; ++i) function();
        const std::chrono::duration<double, std::nano> spent = std::chrono::steady_clock::now() - start;
        if (round >= 0) times.push_back(spent.count() / callsPerRound);   // the first round warms up
    }
    return Middle(std::move(times));
}

// Prints a line; false when the figure is missed.
inline bool Report(const char* name, double figure, double limit, const char* unit) {
    const bool isMet = figure <= limit;
    std::printf("%-4s %-44s %10.3f %s (at most %g)\n", isMet ? "ok" : "MISS", name, figure, unit, limit);
    return isMet;
}

}   // namespace bench
