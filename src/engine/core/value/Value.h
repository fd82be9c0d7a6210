#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Recycling.h"
#include "engine/core/Ref.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

class Value;

// The arguments of windows, events and operations: `ShowWindowWithName("FuncUnlock", {"CheckIn7"})`.
using Args = RecycledVector<Value>;

namespace detail {
template <class T>
constexpr bool IsText = std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view> ||
                        std::is_same_v<T, const char*> || std::is_same_v<T, char*>;

template <class T>
struct SharedItem;
template <class T>
struct SharedItem<std::shared_ptr<T>> {
    using Type = T;
};
template <class T>
concept IsShared = requires {
    typename SharedItem<T>::Type;
};

template <class T>
constexpr bool IsOptional = false;
template <class T>
constexpr bool IsOptional<std::optional<T>> = true;

template <class T>
constexpr bool IsFunction = false;
template <class Signature>
constexpr bool IsFunction<std::function<Signature>> = true;
template <class Signature>
constexpr bool IsFunction<Callback<Signature>> = true;

// What keeps a lambda of this signature.
template <class Signature>
std::function<Signature> FunctionFor(const std::function<Signature>&);
template <class... Parameters>
Callback<void(Parameters...)> FunctionFor(const std::function<void(Parameters...)>&);

template <class T>
constexpr bool IsRef = false;
template <class T>
constexpr bool IsRef<Ref<T>> = true;

template <class T>
concept IsCallable = !IsFunction<T> && requires(T function) {
    std::function(function);
};

// Stored in place, without an allocation: vectors, ids and other small plain structs.
template <class T>
constexpr bool IsSmall = std::is_trivially_copyable_v<T> && sizeof(T) <= 16 && alignof(T) <= 8;

// Types that can be null are returned as they are, all others as an optional.
template <class T>
using Found =
    std::conditional_t<std::is_pointer_v<T> || IsRef<T> || IsShared<T> || IsFunction<T> || std::is_same_v<T, Value>, T,
                       std::optional<T>>;
}   // namespace detail

// Holds any copyable value and remembers its type: a number, an enumeration, a string, a vector, a list, a lambda, a
// record (copied), a shared record, or a raw pointer. A null pointer makes an empty value. A pointer to a Referable
// becomes null when the object is destroyed; other objects behind a raw pointer must outlive the value.
//
// Integers and enumerations of all kinds convert into each other, as do float and double; nothing else converts: a
// float parameter is passed as 5.0f. Objects are found as their own class and as every public base.
class Value {
public:
    Value() noexcept;
    Value(std::nullptr_t) noexcept : Value() {}
    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;
    ~Value();

    // A list of values within a value must be explicit, `Value(args)`: braces around Args must stay a copy.
    template <class T>
    requires(!std::is_same_v<std::decay_t<T>, Value> &&
             std::copy_constructible<std::decay_t<T>>) explicit(std::is_same_v<std::decay_t<T>, Args>) Value(T&& from)
        : Value() {
        Set<std::decay_t<T>>(std::forward<T>(from));
    }

    bool IsNone() const;

    // `Get<int>()` returns an optional; `Get<Node*>()`, `Get<std::shared_ptr<HeroData>>()` and
    // `Get<Callback<void()>>()` return the type itself, which is null if the value holds something else.
    // A function is found by its exact signature. `Get<const HeroData*>()` looks at a record without copying it.
    template <class T>
    detail::Found<T> Get() const;

    // For messages: "int", "float", "string", "HeroData", "null".
    std::string TypeName() const;

private:
    struct Small {
        const std::type_info* Type;
        alignas(8) std::byte Bytes[16];
    };
    struct Object {
        const std::type_info* Type;    // of the whole object
        std::shared_ptr<void> Where;   // owns nothing when made from a bare pointer
        bool IsConst;
    };
    struct Handle {
        const std::type_info* Type;   // of the whole object
        void* Where;
        Ref<Referable> Life;
        bool IsConst;
    };

    template <class T, class From>
    void Set(From&& from);
    template <class T>
    void SetObject(T* object, const std::shared_ptr<const void>& owner);

    // These are not inline, so that std::variant is compiled only once.
    void Store(bool value);
    void Store(std::int64_t value);
    void Store(float value);
    void Store(double value);
    void Store(std::string value);
    void Store(const Small& value);
    void Store(const Handle& value);
    void StoreObject(const std::type_info& type, const std::shared_ptr<const void>& owner, void* where, bool isConst);

    const bool* FindBool() const;
    const std::string* FindString() const;
    const Object* FindShared() const;
    // Returns the object as the given class, or null.
    void* FindObject(const std::type_info& type, bool isConst) const;
    std::optional<std::int64_t> FindInt(std::int64_t min, std::int64_t max) const;
    std::optional<double> FindFloat() const;

    std::variant<std::monostate, bool, std::int64_t, float, double, std::string, Small, Object, Handle> _content;
};

// Returns the argument at an index like `Value::Get`; null or nullopt if there are fewer.
template <class T>
detail::Found<T> Arg(std::span<const Value> args, std::size_t index) {
    return index < args.size() ? args[index].Get<T>() : detail::Found<T>();
}

// The same with a fallback: `int page = Arg<int>(args, 1, 0);`
template <class T>
T Arg(std::span<const Value> args, std::size_t index, std::type_identity_t<T> fallback) {
    auto found = Arg<T>(args, index);
    if constexpr (std::is_same_v<decltype(found), std::optional<T>>) {
        return found ? *std::move(found) : std::move(fallback);
    } else {
        return found ? std::move(found) : std::move(fallback);
    }
}

namespace detail {
// Returns the base-class part of an object, or null. Works on classes that are known only at run time.
void* FindPart(void* object, const std::type_info& type, const std::type_info& part);
}   // namespace detail

template <class T, class From>
void Value::Set(From&& from) {
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, float> || std::is_same_v<T, double>) {
        Store(from);
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
        Store(static_cast<std::int64_t>(from));
    } else if constexpr (detail::IsText<T>) {
        if constexpr (std::is_pointer_v<T>) {
            if (const char* text = from) Store(std::string(text));
        } else {
            Store(std::string(std::forward<From>(from)));
        }
    } else if constexpr (detail::IsCallable<T>) {
        using Function = decltype(detail::FunctionFor(std::function(from)));
        Set<Function>(Function(std::forward<From>(from)));
    } else if constexpr (std::is_pointer_v<T>) {
        SetObject(from, nullptr);
    } else if constexpr (detail::IsOptional<T>) {
        if (from) Set<typename T::value_type>(*std::forward<From>(from));
    } else if constexpr (detail::IsRef<T>) {
        SetObject(from.Get(), nullptr);
    } else if constexpr (detail::IsShared<T>) {
        SetObject(from.get(), from);
    } else if constexpr (detail::IsSmall<T>) {
        Small small{&typeid(T), {}};
        new (small.Bytes) T(from);
        Store(small);
    } else {
        const auto copy = std::make_shared<T>(std::forward<From>(from));
        SetObject(copy.get(), copy);
    }
}

template <class T>
void Value::SetObject(T* object, const std::shared_ptr<const void>& owner) {
    static_assert(sizeof(T) > 0, "include the header of the class: a pointer to it is kept together with its type");
    if (!object) return;
    using Plain = std::remove_const_t<T>;
    void* whole = const_cast<Plain*>(object);
    const std::type_info* type = &typeid(T);
    if constexpr (std::is_polymorphic_v<T>) {
        whole = dynamic_cast<void*>(const_cast<Plain*>(object));
        type = &typeid(*object);
    }
    if constexpr (std::is_convertible_v<Plain*, Referable*>) {
        if (!owner) {
            Store(Handle{type, whole, Ref<Referable>(const_cast<Plain*>(object)), std::is_const_v<T>});
            return;
        }
    }
    StoreObject(*type, owner, whole, std::is_const_v<T>);
}

template <class T>
detail::Found<T> Value::Get() const {
    if constexpr (std::is_same_v<T, Value>) {
        return *this;
    } else if constexpr (std::is_same_v<T, bool>) {
        const bool* found = FindBool();
        return found ? std::optional(*found) : std::nullopt;
    } else if constexpr (std::is_floating_point_v<T>) {
        const std::optional<double> found = FindFloat();
        return found ? std::optional(static_cast<T>(*found)) : std::nullopt;
    } else if constexpr (std::is_enum_v<T>) {
        const auto found = Get<std::underlying_type_t<T>>();
        return found ? std::optional(static_cast<T>(*found)) : std::nullopt;
    } else if constexpr (std::is_integral_v<T>) {
        using Limits = std::numeric_limits<T>;
        constexpr std::int64_t max = sizeof(T) == 8 ? INT64_MAX : static_cast<std::int64_t>(Limits::max());
        const std::optional<std::int64_t> found =
            FindInt(sizeof(T) == 8 ? INT64_MIN : static_cast<std::int64_t>(Limits::min()), max);
        return found ? std::optional(static_cast<T>(*found)) : std::nullopt;
    } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>) {
        const std::string* found = FindString();
        return found ? std::optional<T>(*found) : std::nullopt;
    } else if constexpr (std::is_pointer_v<T>) {
        using Class = std::remove_pointer_t<T>;
        return static_cast<T>(FindObject(typeid(Class), std::is_const_v<Class>));
    } else if constexpr (detail::IsRef<T>) {
        return Get<decltype(T().Get())>();
    } else if constexpr (detail::IsShared<T>) {
        using Class = typename detail::SharedItem<T>::Type;
        Class* found = Get<Class*>();
        const Object* object = FindShared();
        return found && object && object->Where.use_count() ? T(object->Where, found) : T();
    } else {
        const T* found = Get<const T*>();
        return found ? detail::Found<T>(*found) : detail::Found<T>();
    }
}

}   // namespace engine
