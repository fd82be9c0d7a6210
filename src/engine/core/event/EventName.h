#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

// The name of an event as a number. Names that are put together from an instance id, a word and a number need no text:
// EventName(1000123) + "AttributeChange_" + 4 is the same name as EventName("1000123AttributeChange_4").
class EventName {
public:
    constexpr EventName() = default;
    constexpr EventName(std::string_view text) { Append(text); }
    constexpr EventName(const char* text) { Append(text); }
    explicit constexpr EventName(int number) { Append(number); }

    constexpr EventName operator+(std::string_view text) const {
        EventName name = *this;
        name.Append(text);
        return name;
    }
    constexpr EventName operator+(int number) const {
        EventName name = *this;
        name.Append(number);
        return name;
    }

    constexpr bool IsEmpty() const { return _hash == 0; }
    constexpr uint64_t Hash() const { return _hash; }
    friend constexpr bool operator==(EventName, EventName) = default;

private:
    constexpr void Append(char c) { _hash = _hash * 0x5851F42D4C957F2Dull + uint8_t(c) + 1; }
    constexpr void Append(std::string_view text) {
        for (char c : text) Append(c);
    }
    constexpr void Append(int number) {
        char digits[11] = {};
        int count = 0;
        uint32_t rest = number < 0 ? 0u - uint32_t(number) : uint32_t(number);
        do digits[count++] = char('0' + rest % 10);
        while (rest /= 10);
        if (number < 0) Append('-');
        while (count) Append(digits[--count]);
    }

    uint64_t _hash = 0;
};

}   // namespace engine
