#pragma once

#include <string>
#include <string_view>
#include <typeinfo>

namespace engine {

namespace detail {
// "game::MailPresenter" becomes "MailPresenter"; namespaces within template arguments stay.
constexpr std::string_view PlainName(std::string_view name) {
    std::size_t start = 0;
    for (std::size_t i = 0; i < name.size() && name[i] != '<'; ++i) {
        if (name[i] == ':') start = i + 1;
    }
    return name.substr(start);
}

template <class T>
constexpr std::string_view FullName() {
    constexpr std::string_view place = __PRETTY_FUNCTION__;   // "… FullName() [with T = X; std::string_view = …]"
    constexpr std::size_t start = place.find("T = ") + 4;
    return place.substr(start, place.find_first_of(";]", start) - start);
}
}   // namespace detail

// The plain name of a class: `NameOf<game::MailPresenter>()` is "MailPresenter".
template <class T>
constexpr std::string_view NameOf() {
    return detail::PlainName(detail::FullName<T>());
}

// The same for a type known only at run time: `NameOf(typeid(*window))`.
std::string NameOf(const std::type_info& type);

}   // namespace engine
