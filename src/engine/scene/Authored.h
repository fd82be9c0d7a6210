#pragma once

#include "engine/core/value/MacroList.h"
#include "engine/scene/ContentReader.h"

#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

// Lists the fields that content sets by name, beside the class and in its namespace; copies of an object copy them too.
// All other members start afresh in each copy.
//     class Spinner : public Component {
//     public:
//         float Speed = 90;
//         Ref<Node> Target;   // "Body/Weapon": a path from the root of the data
//     };
//     AUTHORED(Spinner, Speed, Target)
// Fields of a base class are listed as well. The class can be made without arguments and is not final.
#define AUTHORED(T, ...)                                                                                 \
    template <std::same_as<T> Class_>                                                                    \
    const ::engine::AuthoredFields& AuthoredFieldsOf(const Class_*) {                                    \
        struct Reach_ : T {                                                                              \
            ::engine::AuthoredFields ListFields_() {                                                     \
                return ::engine::AuthoredFields(static_cast<const T*>(this), #__VA_ARGS__, __VA_ARGS__); \
            }                                                                                            \
        };                                                                                               \
        static const ::engine::AuthoredFields fields = Reach_().ListFields_();                           \
        return fields;                                                                                   \
    }

namespace engine {

// The counterpart in the copy that is being made, or null for an object outside it.
Node* TwinOf(const Node& original);
Component* TwinOf(const Component& original);

template <class T>
void RelinkContent(Ref<T>& reference) {
    if (T* original = reference.Get())
        if (auto* twin = TwinOf(*original)) reference = static_cast<T*>(twin);
}

template <class T>
concept Authored = requires(const T* object) {
    AuthoredFieldsOf(object);
};

template <Authored T>
void RelinkContent(T& value) {
    AuthoredFieldsOf(static_cast<const T*>(nullptr)).Relink(&value);
}
template <class T>
requires requires(T& element) { RelinkContent(element); }
void RelinkContent(std::vector<T>& list) {
    for (T& element : list) RelinkContent(element);
}

// What can be done with a field of one type.
struct FieldAccess {
    void (*Read)(ContentReader& reader, const Json& json, void* field);
    void (*Copy)(void* to, const void* from);
    void (*Relink)(void* field);   // null if the type refers to no scene objects
    const std::type_info* Type;
};

struct AuthoredField : FieldAccess {
    std::string Name;
    std::size_t Offset;

    void* In(void* object) const { return static_cast<std::byte*>(object) + Offset; }
    const void* In(const void* object) const { return static_cast<const std::byte*>(object) + Offset; }
};

class AuthoredFields {
public:
    template <class T, class... Fields>
    AuthoredFields(const T* object, std::string_view names, Fields&... fields) {
        (Add(object, names, &fields, AccessTo<Fields>), ...);
    }
    ~AuthoredFields();

    const std::vector<AuthoredField>& List() const { return _fields; }
    const AuthoredField* Find(std::string_view name) const;

    void Read(ContentReader& reader, const Json& json, void* object) const;
    void Copy(void* to, const void* from) const;
    void Relink(void* object) const;   // points its references into the copy that is being made

private:
    template <class T>
    static constexpr FieldAccess AccessTo{
        [](ContentReader& reader, const Json& json, void* place) {
            ReadContent(reader, json, *static_cast<T*>(place));
        },
        [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); },
        []() -> void (*)(void*) {
            if constexpr (requires(T & field) { RelinkContent(field); })
                return [](void* place) { RelinkContent(*static_cast<T*>(place)); };
            else
                return nullptr;
        }(),
        &typeid(T)};

    // Takes the field's name from the front of `names`.
    void Add(const void* object, std::string_view& names, const void* field, const FieldAccess& access);

    std::vector<AuthoredField> _fields;
};

// A struct within a component is written as a JSON object.
template <Authored T>
void ReadContent(ContentReader& reader, const Json& json, T& value) {
    AuthoredFieldsOf(static_cast<const T*>(nullptr)).Read(reader, json, &value);
}

}   // namespace engine
