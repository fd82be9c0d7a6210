#pragma once

#include <cstdint>
#include <type_traits>
#include <typeinfo>

namespace engine {

// Base of everything that a Ref can point to: scene objects, components, windows, assets.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {}
    Referable& operator=(const Referable&) { return *this; }

protected:
    ~Referable() { ForgetRefs(); }

    // Makes all existing references null. Pools call it when they reuse an object.
    void ForgetRefs();

private:
    template <class T>
    friend class Ref;

    uint32_t Slot() const;

    mutable uint32_t _slot = 0;   // 0: no reference has been made yet
};

namespace detail {
struct SlotTable {
    uint32_t* generations = nullptr;
};
extern SlotTable refSlots;
[[noreturn]] void ThrowDeadRef(const std::type_info& pointerType);
}   // namespace detail

// A weak reference: it points to an object for as long as that lives, and is null afterwards. Dereferencing a null
// reference throws std::logic_error with the name of the type.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : _object(object) {
        if (!object) return;
        _slot = static_cast<const Referable*>(object)->Slot();
        _generation = detail::refSlots.generations[_slot];
    }
    Ref(T& object) : Ref(&object) {}
    template <class Derived, class = std::enable_if_t<std::is_convertible_v<Derived*, T*>>>
    Ref(const Ref<Derived>& other) : Ref(other.Get()) {}

    T* Get() const { return _object && detail::refSlots.generations[_slot] == _generation ? _object : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* object = Get();
        if (!object) detail::ThrowDeadRef(typeid(T*));
        return *object;
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }

private:
    T* _object = nullptr;
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};

}   // namespace engine
