#include "engine/core/value/Registry.h"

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

// That of the class itself, else of the base that is most derived.
Registry::MethodPlace Registry::FindMethod(void* object, const std::type_info& type, std::string_view name) const {
    MethodPlace nearest;
    const std::vector<Method>* methods = _methods.Find(name);
    if (!methods) return nearest;
    for (const Method& method : *methods) {
        void* part = detail::FindPart(object, type, *method.Type);
        if (part && !(nearest.Found && !detail::FindPart(part, *method.Type, *nearest.Found->Type)))
            nearest = {&method, part};
    }
    return nearest;
}

Value Registry::CallOn(void* object, const std::type_info& type, std::string_view name, const Args& arguments) const {
    const MethodPlace method = FindMethod(object, type, name);
    if (method.Found) return method.Found->Call(method.Part, arguments);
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
        found->Destroy(made);
        Log(LogLevel::Warning, "class ", className, " is no ", NameOf(base));
    }
    return part;
}

}   // namespace engine
