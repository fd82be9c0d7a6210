#include "engine/core/value/Record.h"

#include "engine/core/value/MacroList.h"

#include <algorithm>

namespace engine {

namespace {
char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; }

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}
}   // namespace

const Field* FieldList::Find(std::string_view name) const {
    const auto found = std::ranges::find(_fields, name, &Field::Name);
    return found == _fields.end() ? nullptr : &*found;
}

const Field* FieldList::FindIgnoringCase(std::string_view name) const {
    const auto found =
        std::ranges::find_if(_fields, [&](const Field& field) { return EqualsIgnoringCase(field.Name, name); });
    return found == _fields.end() ? nullptr : &*found;
}

void FieldList::Add(const void* record, std::string_view& names, const void* field, const DataType& type,
                    std::string_view name, bool isReadBack) {
    const std::string_view listed = detail::TakeListed(names);   // "Id", "Base::Id" or "WriteOnly(Id)"
    if (name.empty()) {
        name = listed.substr(listed.find_last_of("(:") + 1);
        name = name.substr(0, name.find_first_of(" )"));
    }
    const auto offset =
        static_cast<std::size_t>(static_cast<const std::byte*>(field) - static_cast<const std::byte*>(record));
    _fields.push_back({std::string(name), &type, offset, isReadBack, ",\"" + std::string(name) + "\":"});
}

}   // namespace engine
