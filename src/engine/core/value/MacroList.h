#pragma once

#include <algorithm>
#include <string_view>

namespace engine::detail {

// Cuts the next entry off the text of a macro's list, without the blanks around it. Commas in brackets don't count.
inline std::string_view TakeListed(std::string_view& list) {
    std::size_t end = 0;
    for (int depth = 0; end < list.size() && (depth || list[end] != ','); ++end) {
        depth += (list[end] == '(') - (list[end] == ')');
    }
    std::string_view entry = list.substr(0, end);
    list.remove_prefix(end < list.size() ? end + 1 : end);
    entry.remove_prefix(std::min(entry.find_first_not_of(' '), entry.size()));
    return entry.substr(0, entry.find_last_not_of(' ') + 1);
}

}   // namespace engine::detail
