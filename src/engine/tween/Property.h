#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

// Something of an object that changes over time: up to four numbers that tweens and animations read and write. Two
// properties of one name are views of the same thing, such as the position in the world and below the parent.
struct Property {
    std::string_view Name;
    int Count;
    void (*Read)(const void* object, float* values);
    void (*Write)(void* object, const float* values);
    bool IsAngle = false;   // takes the shorter way round

    // Writes those numbers whose bit is set, and leaves the others.
    void WriteSome(void* object, const float* values, uint8_t chosen) const;
};

}   // namespace engine
