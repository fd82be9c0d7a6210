#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

namespace engine {

// Owns objects of different classes with a common base, one of each class, in order of addition:
//     TypeList<BaseSystem> systems;
//     systems.Add<BulletSystem>(battle);
//     systems.Get<BulletSystem>()->Fire();
template <class Base>
class TypeList {
public:
    // Adds a T constructed from the arguments. Returns null, and adds nothing, if there is one of exactly that class.
    template <class T, class... Arguments>
    T* Add(Arguments&&... arguments) {
        if (Has(typeid(T))) return nullptr;
        auto made = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T* object = made.get();
        _entries.push_back({&typeid(T), std::move(made)});
        return object;
    }

    // Returns false, and destroys the object, if there is one of exactly its class.
    bool Add(std::unique_ptr<Base> object) {
        const std::type_info& type = typeid(*object);
        if (Has(type)) return false;
        _entries.push_back({&type, std::move(object)});
        return true;
    }

    // The object of exactly this class, else the first that is a T, else null.
    template <class T>
    T* Get() const {
        for (const Entry& entry : _entries) {
            if (*entry.Type == typeid(T)) return static_cast<T*>(entry.Object.get());
        }
        if constexpr (!std::is_final_v<T>) {
            for (const Entry& entry : _entries) {
                if (T* found = dynamic_cast<T*>(entry.Object.get())) return found;
            }
        }
        return nullptr;
    }

    // Removes the object that Get would find, and returns it.
    template <class T>
    std::unique_ptr<Base> Remove() {
        const Base* found = Get<T>();
        for (auto entry = _entries.begin(); entry != _entries.end(); ++entry) {
            if (entry->Object.get() != found) continue;
            std::unique_ptr<Base> object = std::move(entry->Object);
            _entries.erase(entry);
            return object;
        }
        return nullptr;
    }

    std::size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }
    void clear() { _entries.clear(); }

    // Returns a copy of the list, in order, so that objects can be added and removed while iterating.
    std::vector<Base*> All() const {
        std::vector<Base*> all;
        all.reserve(_entries.size());
        for (const Entry& entry : _entries) all.push_back(entry.Object.get());
        return all;
    }

private:
    struct Entry {
        const std::type_info* Type;
        std::unique_ptr<Base> Object;
    };

    bool Has(const std::type_info& type) const {
        return std::ranges::any_of(_entries, [&](const Entry& entry) { return *entry.Type == type; });
    }

    std::vector<Entry> _entries;
};

}   // namespace engine
