#pragma once

#include "engine/core/value/DataType.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Lists the fields of a record once, beside the struct and in its namespace. JSON, tables and payloads follow the list:
//     struct HeroData {
//         int Id = 0;
//         std::string Name;
//         int Power = 0;     // worked out again at start
//         int Selected = 0;  // not listed: never leaves the program
//     };
//     RECORD(HeroData, Id, Name, WriteOnly(Power))
// WriteOnly(field) is written but not read back. Renamed(field, "class") is stored under another name. Fields of a base
// class are listed as well. A record can be made without arguments and is not final.
// The list is never destroyed, since data may still be saved while the program ends.
#define RECORD(T, ...)                                                                              \
    template <std::same_as<T> Record_>                                                              \
    const ::engine::FieldList& RecordFieldsOf(const Record_*) {                                     \
        struct Reach_ : T {                                                                         \
            ::engine::FieldList ListFields_() {                                                     \
                using ::engine::Renamed;                                                            \
                using ::engine::WriteOnly;                                                          \
                return ::engine::FieldList(static_cast<const T*>(this), #__VA_ARGS__, __VA_ARGS__); \
            }                                                                                       \
        };                                                                                          \
        static const auto& fields = *new auto(Reach_().ListFields_());                              \
        return fields;                                                                              \
    }

namespace engine {

struct Field {
    std::string Name;
    const DataType* Type;
    std::size_t Offset;
    bool IsReadBack;
    std::string JsonKey;   // ,"Name":

    void* In(void* record) const { return static_cast<std::byte*>(record) + Offset; }
    const void* In(const void* record) const { return static_cast<const std::byte*>(record) + Offset; }

    // Returns the field of a record, or null if it has another type.
    template <class T, class Record>
    T* As(Record& record) const {
        return Type == &DataTypeOf<std::remove_const_t<T>> ? static_cast<T*>(In(&record)) : nullptr;
    }
};

namespace detail {
template <class T>
struct MarkedField {
    T& Place;
    std::string_view Name;
    bool IsReadBack;
};
}   // namespace detail

template <class T>
detail::MarkedField<T> WriteOnly(T& field) {
    return {field, {}, false};
}

template <class T>
detail::MarkedField<T> Renamed(T& field, std::string_view name) {
    return {field, name, true};
}

// The fields of one record type in order of declaration.
class FieldList {
public:
    template <class Record, class... Fields>
    FieldList(const Record* record, std::string_view names, Fields&&... fields) {
        _fields.reserve(sizeof...(fields));
        (Add(record, names, fields), ...);
    }

    auto begin() const { return _fields.begin(); }
    auto end() const { return _fields.end(); }
    std::size_t size() const { return _fields.size(); }
    const Field& operator[](std::size_t place) const { return _fields[place]; }

    // Returns null for an unknown name.
    const Field* Find(std::string_view name) const;
    const Field* FindIgnoringCase(std::string_view name) const;

private:
    template <class T>
    void Add(const void* record, std::string_view& names, T& field) {
        Add(record, names, &field, DataTypeOf<T>, {}, true);
    }
    template <class T>
    void Add(const void* record, std::string_view& names, detail::MarkedField<T>& field) {
        Add(record, names, &field.Place, DataTypeOf<T>, field.Name, field.IsReadBack);
    }
    void Add(const void* record, std::string_view& names, const void* field, const DataType& type,
             std::string_view name, bool isReadBack);

    std::vector<Field> _fields;
};

template <ListedRecord T>
const FieldList& FieldsOf() {
    return RecordFieldsOf(static_cast<const T*>(nullptr));
}

}   // namespace engine
