#pragma once

#include <cstdint>
#include <type_traits>

namespace engine {

// Base of everything that others remember without owning it: scene objects, components, windows, assets.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {}
    Referable& operator=(const Referable&) { return *this; }

protected:
    ~Referable() { ForgetRefs(); }

    // Every reference made so far tests as none from now on; pools call it when an object starts another life.
    void ForgetRefs();

private:
    template <class T>
    friend class Ref;

    uint32_t Slot() const;

    mutable uint32_t _slot = 0;   // 0: nobody has asked yet
};

namespace detail {
struct SlotTable {
    uint32_t* generations = nullptr;
};
extern SlotTable refSlots;
}   // namespace detail

// Points to an object for as long as it lives, and tests as none afterwards, for good.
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
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }

private:
    T* _object = nullptr;
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};

}   // namespace engine
