/*
 * Finds operations and classes by name and calls or makes them. An unknown name gives a warning
 * and an empty result instead of an exception.
 */
#include "engine/core/Registry.h"

#include "engine/core/Log.h"

namespace engine {

void Registry::AddOperation(std::string_view className, std::string_view name, Operation operation) {
    _operations[className].Set(name, std::move(operation));
}

Value Registry::Call(std::string_view className, std::string_view name, const Args& arguments) const {
    const auto* operations = _operations.Find(className);
    const Operation* operation = operations ? operations->Find(name) : nullptr;
    if (operation) return (*operation)(arguments);
    Log(LogLevel::Warning, "no operation ", className, ".", name);
    return {};
}

Value Registry::CallOn(void* object, const std::type_info& type, std::string_view name, const Args& arguments) const {
    const Method* nearest = nullptr;   // of the class itself, else of the base that is most derived
    void* nearestPart = nullptr;
    if (const std::vector<Method>* methods = _methods.Find(name)) {
        for (const Method& method : *methods) {
            void* part = detail::FindPart(object, type, *method.Type);
            // A later match replaces the nearest only if the nearest's type is a part of it. If
            // Node and its subclass Widget both have the method, Widget's wins in either order; of
            // two unrelated bases, the first in the list stays.
            if (!part || (nearest && !detail::FindPart(part, *method.Type, *nearest->Type))) continue;
            nearest = &method;
            nearestPart = part;
        }
    }
    // The method gets the pointer to its own class's part, which can differ from `object` under
    // multiple inheritance.
    if (nearest) return nearest->Call(nearestPart, arguments);
    Log(LogLevel::Warning, "no operation ", NameOf(type), ".", name);
    return {};
}

void* Registry::Make(std::string_view className, const std::type_info& base) const {
    const Class* found = _classes.Find(className);
    if (!found) {
        Log(LogLevel::Warning, "no class ", className);
        return nullptr;
    }
    void* made = found->Make();
    void* part = detail::FindPart(made, *found->Type, base);
    if (!part) {
        // Destroyed through its own class with the pointer that Make returned, since no one else
        // will receive the object.
        found->Destroy(made);
        Log(LogLevel::Warning, "class ", className, " is no ", NameOf(base));
    }
    return part;
}

}   // namespace engine
