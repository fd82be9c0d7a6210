/*
 * Builds a constant description of each stored C++ type at compile time, so that code holding only
 * an address can walk and fill the value. DataTypeOf picks a Describe: the general one sorts
 * numbers, texts, enumerations and classes, while the special ones cover containers and holders
 * and point to the descriptions of their items. The function pointers cast the address back to the
 * type they were made for, so a description must go with a value of exactly that type.
 */
#pragma once

#include "engine/core/FunctionRef.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/core/value/Enum.h"

#include <nlohmann/json_fwd.hpp>

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

class FieldList;
class JsonWriter;
using Json = nlohmann::ordered_json;

// The kind tells which members of DataType are set: Size for Int, Float and Enum; Item, Walk,
// Clear and Add for List, Map and Pointer; Fields for Record; Write and Read for Own. Bool, Text
// and Tree have the kind alone.
enum class DataKind : std::uint8_t { Bool, Int, Float, Text, Enum, List, Map, Pointer, Record, Tree, Own };

// Describes a C++ type, for code that has only the address of a value. So the code for JSON and tables is compiled once
// and not again for each record.
struct DataType {
    DataKind Kind;
    std::uint8_t Size = 0;   // of numbers and enumerations, in bytes
    bool IsSigned = false;
    const DataType* Key = nullptr;    // of a map
    const DataType* Item = nullptr;   // of a list, a map, an optional or a smart pointer

    // Lists, maps, optionals and smart pointers. Only maps have keys.
    void (*Walk)(const void* value, FunctionRef<void(const void* key, const void* item)> visit) = nullptr;
    void (*Clear)(void* value) = nullptr;
    // Hands fill the addresses of a default key and item to write into; the key is null except for
    // maps. A list or map takes in the result, while a Pointer replaces what it held.
    void (*Add)(void* value, FunctionRef<bool(void* key, void* item)> fill) = nullptr;   // nothing when fill says false

    // Null for other enumerations, so test it before the call.
    const EnumNames& (*Names)() = nullptr;    // of an enumeration made by ENUM
    // Being a function, it lets a record be described without evaluating the descriptions of its
    // fields.
    const FieldList& (*Fields)() = nullptr;   // of a record

    // Classes that have their own stored form.
    void (*Write)(const void* value, JsonWriter& writer) = nullptr;
    void (*Read)(void* value, const Json& json) = nullptr;

    // Reads or writes an integer or enumeration of any size. Values that don't fit are clamped.
    std::int64_t LoadInt(const void* value) const;
    void StoreInt(void* value, std::int64_t number) const;
};

// The pointer only selects the overload of RecordFieldsOf; the call in Describe passes null.
template <class T>
concept ListedRecord = requires(const T* record) {
    RecordFieldsOf(record);
};

// A class can store itself in a way of its own by these two operations.
template <class T>
concept StoresItself = requires(T& value, const T& constant, JsonWriter& writer, const Json& json) {
    constant.WriteJson(writer);
    value.ReadJson(json);
};

namespace detail {
template <class T>
struct Describe {
    static constexpr DataType Make() {
        // This must come before the integers, since std::is_integral_v is true for bool too.
        if constexpr (std::is_same_v<T, bool>) {
            return {.Kind = DataKind::Bool};
        } else if constexpr (std::is_integral_v<T>) {
            // For example, std::uint16_t gives Int with Size 2, unsigned.
            return {.Kind = DataKind::Int, .Size = sizeof(T), .IsSigned = std::is_signed_v<T>};
        } else if constexpr (std::is_floating_point_v<T>) {
            return {.Kind = DataKind::Float, .Size = sizeof(T)};
        } else if constexpr (std::is_same_v<T, std::string>) {
            return {.Kind = DataKind::Text};
        } else if constexpr (ListedEnum<T>) {
            // ENUM bases its enumerations on int, hence signed. The test comes before the one for
            // enumerations in general, which would lose the names.
            return {.Kind = DataKind::Enum, .Size = sizeof(T), .IsSigned = true, .Names = []() -> const EnumNames& {
                        return EnumNamesOf(T());
                    }};
        } else if constexpr (std::is_enum_v<T>) {
            return {.Kind = DataKind::Enum, .Size = sizeof(T), .IsSigned = std::is_signed_v<std::underlying_type_t<T>>};
        } else if constexpr (std::is_same_v<T, Json>) {
            return {.Kind = DataKind::Tree};
        } else if constexpr (StoresItself<T>) {
            // A class that has both operations and also lists its fields is stored by its own
            // operations, as this test comes first.
            return {
                .Kind = DataKind::Own,
                .Write = [](const void* value, JsonWriter& writer) { static_cast<const T*>(value)->WriteJson(writer); },
                .Read = [](void* value, const Json& json) { static_cast<T*>(value)->ReadJson(json); }};
        } else {
            static_assert(ListedRecord<T>, "this type has no stored form: list its fields with RECORD(T, ...)");
            return {.Kind = DataKind::Record,
                    .Fields = []() -> const FieldList& { return RecordFieldsOf(static_cast<const T*>(nullptr)); }};
        }
    }
};
}   // namespace detail

// There is one object for each type in the whole program, so its address can serve as Key or Item:
// for std::vector<int>, Item is the address of DataTypeOf<int>. A special Describe must be
// declared before its type is first described.
template <class T>
inline constexpr DataType DataTypeOf = detail::Describe<T>::Make();

namespace detail {
template <class T>
struct Describe<std::vector<T>> {
    using List = std::vector<T>;
    static constexpr DataType Make() {
        return {.Kind = DataKind::List,
                .Item = &DataTypeOf<T>,
                .Walk =
                    [](const void* value, FunctionRef<void(const void*, const void*)> visit) {
                        // The addresses lead into the vector itself, so visit must not add or
                        // remove items.
                        for (const T& item : *static_cast<const List*>(value)) visit(nullptr, &item);
                    },
                .Clear = [](void* value) { static_cast<List*>(value)->clear(); },
                .Add =
                    [](void* value, FunctionRef<bool(void*, void*)> fill) {
                        // The item is filled outside the vector, so a refusal or an exception in
                        // fill leaves the vector as it was.
                        T item{};
                        if (fill(nullptr, &item)) static_cast<List*>(value)->push_back(std::move(item));
                    }};
    }
};

// A set passes for a list: its keys are visited and filled as items, with a null key.
template <class K>
struct Describe<OrderedSet<K>> {
    using Set = OrderedSet<K>;
    static constexpr DataType Make() {
        return {.Kind = DataKind::List,
                .Item = &DataTypeOf<K>,
                .Walk =
                    [](const void* value, FunctionRef<void(const void*, const void*)> visit) {
                        for (const K& key : *static_cast<const Set*>(value)) visit(nullptr, &key);
                    },
                .Clear = [](void* value) { static_cast<Set*>(value)->clear(); },
                .Add =
                    [](void* value, FunctionRef<bool(void*, void*)> fill) {
                        K key{};
                        if (fill(nullptr, &key)) static_cast<Set*>(value)->Add(key);
                    }};
    }
};

template <class K, class V>
struct Describe<OrderedMap<K, V>> {
    using Map = OrderedMap<K, V>;
    static constexpr DataType Make() {
        static_assert(std::is_integral_v<K> || std::is_enum_v<K> || std::is_same_v<K, std::string>,
                      "the keys of a stored map are whole numbers, enumerations or texts");
        return {.Kind = DataKind::Map,
                .Key = &DataTypeOf<K>,
                .Item = &DataTypeOf<V>,
                .Walk =
                    [](const void* value, FunctionRef<void(const void*, const void*)> visit) {
                        for (const auto& entry : *static_cast<const Map*>(value)) visit(&entry.Key, &entry.Value);
                    },
                .Clear = [](void* value) { static_cast<Map*>(value)->clear(); },
                .Add =
                    [](void* value, FunctionRef<bool(void*, void*)> fill) {
                        // The key is known only after fill has run, so the pair is built first and
                        // then set.
                        K key{};
                        V item{};
                        if (fill(&key, &item)) static_cast<Map*>(value)->Set(key, std::move(item));
                    }};
    }
};

// A holder of one item or none.
template <class Holder, class T>
struct DescribePointer {
    static constexpr DataType Make() {
        return {.Kind = DataKind::Pointer,
                .Item = &DataTypeOf<T>,
                .Walk =
                    [](const void* value, FunctionRef<void(const void*, const void*)> visit) {
                        // An empty holder gets no visit. Taking the address of the dereferenced
                        // holder works alike for optionals and smart pointers.
                        if (const Holder& holder = *static_cast<const Holder*>(value)) visit(nullptr, &*holder);
                    },
                .Clear = [](void* value) { static_cast<Holder*>(value)->reset(); },
                .Add =
                    [](void* value, FunctionRef<bool(void*, void*)> fill) {
                        Holder& holder = *static_cast<Holder*>(value);
                        if constexpr (std::is_same_v<Holder, std::optional<T>>) {
                            holder.emplace();
                        } else {
                            holder = Holder(new T());
                        }
                        // The item is filled in place, after the former one was dropped, so a
                        // refusal leaves the holder empty and doesn't bring the old item back.
                        if (!fill(nullptr, &*holder)) holder.reset();
                    }};
    }
};

template <class T>
struct Describe<std::optional<T>> : DescribePointer<std::optional<T>, T> {};
// Sharing is not restored: each Add makes a new object for its own holder.
template <class T>
struct Describe<std::shared_ptr<T>> : DescribePointer<std::shared_ptr<T>, T> {};
template <class T>
struct Describe<std::unique_ptr<T>> : DescribePointer<std::unique_ptr<T>, T> {};
}   // namespace detail

}   // namespace engine
