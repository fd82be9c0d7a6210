/*
 * Pairs the names in an enumeration's source text with its numbers, by position. Constructing the
 * Enumerator objects in order records the numbers in a list, which OfCounted then takes to build
 * the lookup tables.
 */
#include "engine/core/value/Enum.h"

#include "engine/core/value/MacroList.h"

namespace engine {

std::vector<int>& detail::Enumerator::Numbers() {
    // One list for each thread, so that enumerations first used on two threads at once don't mix
    // their numbers.
    static thread_local std::vector<int> numbers;
    return numbers;
}

EnumNames::EnumNames(std::string_view list, const std::vector<int>& numbers) {
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const std::string_view entry = detail::TakeListed(list);   // "Tank = 10"
        _entries.push_back({std::string(entry.substr(0, entry.find_first_of(" ="))), numbers[i]});
        _byNumber.Add(numbers[i], static_cast<int>(i));
        _byName.Add(_entries.back().Name, static_cast<int>(i));
    }
}

std::string_view EnumNames::NameOf(int number) const {
    const int* place = _byNumber.Find(number);
    return place ? std::string_view(_entries[static_cast<std::size_t>(*place)].Name) : std::string_view();
}

std::optional<int> EnumNames::Find(std::string_view name) const {
    const int* place = _byName.Find(name);
    return place ? std::optional(_entries[static_cast<std::size_t>(*place)].Number) : std::nullopt;
}

const EnumNames& EnumNames::OfCounted(std::string_view list) {
    // The exchange leaves the list empty, so the next enumeration counts from 0 again.
    return *new EnumNames(list, std::exchange(detail::Enumerator::Numbers(), {}));
}

// "None, Tank = 10, Healer" records 0, 10 and 11.
detail::Enumerator::Enumerator() : Enumerator(Numbers().empty() ? 0 : Numbers().back() + 1) {}
detail::Enumerator::Enumerator(int number) : _number(number) { Numbers().push_back(number); }

}   // namespace engine
