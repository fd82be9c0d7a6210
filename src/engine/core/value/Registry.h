#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "engine/core/value/TypeName.h"
#include "engine/core/value/Value.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

namespace engine {

// Finds classes and their operations by name, for what tables and saved texts call:
//     registry.AddClass<MailPresenter>();
//     registry.AddOperation("GetGuideBtn", &MailView::GetGuideBtn);
//     std::unique_ptr<BasePersenter> window = registry.Create<BasePersenter>("MailPresenter");
//     Value button = registry.Call(*view, "GetGuideBtn", {"2"});
// Unknown names are logged and return null.
class Registry {
public:
    using Operation = std::function<Value(const Args&)>;

    template <class T>
    void AddClass(std::string_view name = NameOf<T>());

    // Also returns null if the class of that name doesn't derive from Base.
    template <class Base>
    std::unique_ptr<Base> Create(std::string_view className) const;

    // An operation that needs no object.
    void AddOperation(std::string_view className, std::string_view name, Operation operation);

    // A method of a class and of all classes derived from it. Its parameters are taken from the arguments in order; a
    // missing one is 0, false, empty or null.
    template <class T, class Result, class... Parameters>
    void AddOperation(std::string_view name, Result (T::*operation)(Parameters...));
    template <class T, class Result, class... Parameters>
    void AddOperation(std::string_view name, Result (T::*operation)(Parameters...) const);

    Value Call(std::string_view className, std::string_view name, const Args& arguments = {}) const;

    template <class T>
    requires std::is_polymorphic_v<T> Value Call(T& object, std::string_view name, const Args& arguments = {})
    const { return CallOn(dynamic_cast<void*>(&object), typeid(object), name, arguments); }

    // Whether Call would find it.
    template <class T>
    requires std::is_polymorphic_v<T>
    bool HasOperation(T& object, std::string_view name) const {
        return FindMethod(dynamic_cast<void*>(&object), typeid(object), name).Found != nullptr;
    }

private:
    struct Class {
        const std::type_info* Type;
        void* (*Make)();
        void (*Destroy)(void*);
    };
    struct Method {
        const std::type_info* Type;
        std::function<Value(void* object, const Args&)> Call;
    };

    template <class T, class Result, class... Parameters, class Pointer>
    void AddMethod(std::string_view name, Pointer operation);
    void* Make(std::string_view className, const std::type_info& base) const;
    struct MethodPlace {
        const Method* Found = nullptr;
        void* Part = nullptr;   // of the object, that the method belongs to
    };
    MethodPlace FindMethod(void* object, const std::type_info& type, std::string_view name) const;
    Value CallOn(void* object, const std::type_info& type, std::string_view name, const Args& arguments) const;

    OrderedMap<std::string, Class> _classes;
    OrderedMap<std::string, OrderedMap<std::string, Operation>> _operations;   // by class, then by name
    OrderedMap<std::string, std::vector<Method>> _methods;                     // by name
};

template <class T>
void Registry::AddClass(std::string_view name) {
    _classes.Set(name,
                 {&typeid(T), []() -> void* { return new T(); }, [](void* made) { delete static_cast<T*>(made); }});
}

template <class Base>
std::unique_ptr<Base> Registry::Create(std::string_view className) const {
    static_assert(std::has_virtual_destructor_v<Base>);
    return std::unique_ptr<Base>(static_cast<Base*>(Make(className, typeid(Base))));
}

template <class T, class Result, class... Parameters>
void Registry::AddOperation(std::string_view name, Result (T::*operation)(Parameters...)) {
    AddMethod<T, Result, Parameters...>(name, operation);
}

template <class T, class Result, class... Parameters>
void Registry::AddOperation(std::string_view name, Result (T::*operation)(Parameters...) const) {
    AddMethod<T, Result, Parameters...>(name, operation);
}

template <class T, class Result, class... Parameters, class Pointer>
void Registry::AddMethod(std::string_view name, Pointer operation) {
    auto call = [operation]<std::size_t... I>(T & object, const Args& arguments, std::index_sequence<I...>)->Value {
        const auto run = [&]() -> Result {
            return (object.*operation)(Arg<std::remove_cvref_t<Parameters>>(arguments, I, {})...);
        };
        if constexpr (std::is_void_v<Result>) {
            run();
            return {};
        } else {
            return Value(run());
        }
    };
    _methods[name].push_back({&typeid(T), [call](void* object, const Args& arguments) {
                                  return call(*static_cast<T*>(object), arguments,
                                              std::index_sequence_for<Parameters...>());
                              }});
}

}   // namespace engine
