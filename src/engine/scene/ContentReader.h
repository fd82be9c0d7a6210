#pragma once

#include "engine/core/FunctionRef.h"
#include "engine/core/Ref.h"
#include "engine/core/value/DataType.h"
#include "engine/core/value/Enum.h"
#include "engine/draw/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Vector.h"

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class Component;
class Node;

// One JSON file of the game's content. Unexpected values are logged as "file:line: expected …" and skipped; everything
// else is read. Include engine/json/Json.h to inspect a value yourself.
class ContentReader {
public:
    // The text must outlive the reader.
    ContentReader(std::string_view text, std::string file);
    ~ContentReader();

    // Null if the file is not valid JSON, which is logged.
    const Json& Root() const { return *_root; }
    const std::string& File() const { return _file; }

    void Expected(std::string_view what, const Json& at) const;

    // Called for every element of a list.
    void ForEach(const Json& list, FunctionRef<void(const Json&)> visit) const;

    // A reference to an object of the same data, resolved once all objects exist. `set` receives the object and returns
    // whether it suits the field.
    struct Link {
        const Json* At;
        void* Field;
        bool (*Set)(void* field, Node& target);
    };
    void AddLink(const Link& link);
    size_t LinkCount() const;
    void SetLinks(Node& root, size_t first);   // those added since LinkCount returned `first`

private:
    std::string_view _text;
    std::string _file;
    std::unique_ptr<Json> _root;
    std::vector<Link> _links;
};

// How a field of each type is written. A class brings its own by another overload beside it.
void ReadContent(ContentReader& reader, const Json& json, bool& value);
void ReadContent(ContentReader& reader, const Json& json, std::string& value);
void ReadContent(ContentReader& reader, const Json& json, Vector2& value);   // [x, y], or one number for both
void ReadContent(ContentReader& reader, const Json& json, Vector3& value);   // [x, y, z], [x, y], or one for all
void ReadContent(ContentReader& reader, const Json& json, Color& value);     // "#rrggbb" or "#rrggbbaa"
void ReadContent(ContentReader& reader, const Json& json, Curve& value);     // [[time, value], …], see the source
std::optional<double> ReadNumber(ContentReader& reader, const Json& json, bool isWhole);
std::optional<int> ReadEnum(ContentReader& reader, const Json& json, const EnumNames& names);
std::optional<size_t> ReadListSize(ContentReader& reader, const Json& json);

template <class T>
requires std::is_arithmetic_v<T>
void ReadContent(ContentReader& reader, const Json& json, T& value) {
    if (const auto number = ReadNumber(reader, json, std::integral<T>)) value = static_cast<T>(*number);
}

// By name.
template <ListedEnum T>
void ReadContent(ContentReader& reader, const Json& json, T& value) {
    if (const auto number = ReadEnum(reader, json, EnumNamesOf(T()))) value = static_cast<T>(*number);
}

template <class T>
void ReadContent(ContentReader& reader, const Json& json, std::vector<T>& value) {
    const std::optional<size_t> size = ReadListSize(reader, json);
    if (!size) return;
    value.assign(*size, T());
    size_t index = 0;
    reader.ForEach(json, [&](const Json& element) { ReadContent(reader, element, value[index++]); });
}

template <class T>
void ReadContent(ContentReader& reader, const Json& json, std::optional<T>& value) {
    ReadContent(reader, json, value.emplace());
}

// The path of an object from the root of the data, "" for the root itself; for a component, that of its object.
template <class T>
void ReadContent(ContentReader& reader, const Json& json, Ref<T>& value) {
    reader.AddLink({&json, &value, [](void* field, auto& target) {
                        T* found;
                        if constexpr (std::same_as<T, Node>)
                            found = &target;
                        else
                            found = target.template Get<T>();
                        *static_cast<Ref<T>*>(field) = found;
                        return found != nullptr;
                    }});
}

}   // namespace engine
