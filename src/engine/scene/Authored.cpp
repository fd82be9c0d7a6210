#include "engine/scene/Authored.h"

#include "engine/json/Json.h"

#include <algorithm>

namespace engine {

AuthoredFields::~AuthoredFields() = default;

void AuthoredFields::Add(const void* object, std::string_view& names, const void* field, const FieldAccess& access) {
    const std::string_view name = detail::TakeListed(names);
    const auto offset = static_cast<const std::byte*>(field) - static_cast<const std::byte*>(object);
    _fields.push_back({access, std::string(name.substr(name.rfind(':') + 1)), std::size_t(offset)});
}

const AuthoredField* AuthoredFields::Find(std::string_view name) const {
    const auto found = std::ranges::find(_fields, name, &AuthoredField::Name);
    return found == _fields.end() ? nullptr : &*found;
}

void AuthoredFields::Read(ContentReader& reader, const Json& json, void* object) const {
    if (!json.is_object()) return reader.Expected("fields in braces", json);
    for (const auto& [name, value] : json.items()) {
        if (const AuthoredField* field = Find(name))
            field->Read(reader, value, field->In(object));
        else
            reader.Expected("a known field instead of " + name, value);
    }
}

void AuthoredFields::Copy(void* to, const void* from) const {
    for (const AuthoredField& field : _fields) field.Copy(field.In(to), field.In(from));
}

void AuthoredFields::Relink(void* object) const {
    for (const AuthoredField& field : _fields)
        if (field.Relink) field.Relink(field.In(object));
}

}   // namespace engine
