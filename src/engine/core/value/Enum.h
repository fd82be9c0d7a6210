#pragma once

#include "engine/core/collection/OrderedMap.h"

#include <fmt/core.h>

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Defines an enumeration that knows its names, at namespace level:
//     ENUM(EHeroType, None, Tank = 10, Healer)
//     engine::NameOf(EHeroType::Tank)              // "Tank", as in logs and formatted texts
//     engine::ParseEnum<EHeroType>("Healer")
// A variable may hold numbers outside the list, as those that a newer server sends; they have no name.
#define ENUM(T, ...)                                                                   \
    enum class T : int { __VA_ARGS__ };                                                \
    inline const ::engine::EnumNames& EnumNamesOf(T) {                                 \
        struct T##Numbers_ {                                                           \
            ::engine::detail::Enumerator __VA_ARGS__;                                  \
        };                                                                             \
        static const auto& names = ::engine::EnumNames::Of<T##Numbers_>(#__VA_ARGS__); \
        return names;                                                                  \
    }

namespace engine {

// The names of one enumeration, in the order of its declaration.
class EnumNames {
public:
    struct Entry {
        std::string Name;
        int Number;
    };

    std::string_view NameOf(int number) const;   // empty outside the list
    std::optional<int> Find(std::string_view name) const;
    const std::vector<Entry>& Entries() const { return _entries; }

    // The result is never destroyed.
    template <class Numbers>
    static const EnumNames& Of(std::string_view list);

private:
    EnumNames(std::string_view list, const std::vector<int>& numbers);
    static const EnumNames& OfCounted(std::string_view list);

    std::vector<Entry> _entries;
    OrderedMap<int, int> _byNumber;   // indexes into _entries
    OrderedMap<std::string, int> _byName;
};

template <class T>
concept ListedEnum = std::is_enum_v<T> && requires(T value) {
    EnumNamesOf(value);
};

// Empty for a number outside the list.
template <ListedEnum T>
std::string_view NameOf(T value) {
    return EnumNamesOf(value).NameOf(static_cast<int>(value));
}

// Returns nullopt for an unknown name.
template <ListedEnum T>
std::optional<T> ParseEnum(std::string_view name) {
    const std::optional<int> number = EnumNamesOf(T()).Find(name);
    return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
}

// All listed values in order.
template <ListedEnum T>
std::vector<T> ValuesOf() {
    std::vector<T> values;
    for (const auto& entry : EnumNamesOf(T()).Entries()) values.push_back(static_cast<T>(entry.Number));
    return values;
}

namespace detail {
// Represents one name of the list and counts as the compiler does: one more than the name before, unless given.
class Enumerator {
public:
    Enumerator();
    Enumerator(int number);
    Enumerator(const Enumerator& other) : Enumerator(other._number) {}   // "Last = Healer"
    operator int() const { return _number; }

    static std::vector<int>& Numbers();   // of the list that is being read

private:
    int _number;
};
}   // namespace detail

template <class Numbers>
const EnumNames& EnumNames::Of(std::string_view list) {
    [[maybe_unused]] const Numbers numbers{};
    return OfCounted(list);
}

}   // namespace engine

// The name, or the number outside the list.
template <engine::ListedEnum T>
struct fmt::formatter<T> {
    constexpr auto parse(fmt::format_parse_context& context) { return context.begin(); }
    auto format(T value, fmt::format_context& context) const {
        const std::string_view name = engine::NameOf(value);
        return name.empty() ? fmt::format_to(context.out(), "{}", static_cast<int>(value))
                            : fmt::format_to(context.out(), "{}", name);
    }
};
