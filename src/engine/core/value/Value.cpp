#include "engine/core/value/Value.h"

#include "engine/core/value/TypeName.h"

#include <cxxabi.h>

namespace engine {

Value::Value() noexcept = default;
Value::Value(const Value&) = default;
Value::Value(Value&&) noexcept = default;
Value& Value::operator=(const Value&) = default;
Value& Value::operator=(Value&&) noexcept = default;
Value::~Value() = default;

bool Value::IsNone() const {
    const Handle* handle = std::get_if<Handle>(&_content);
    return handle ? !handle->Life : _content.index() == 0;
}

std::string Value::TypeName() const {
    struct Namer {
        std::string operator()(std::monostate) const { return "null"; }
        std::string operator()(bool) const { return "bool"; }
        std::string operator()(std::int64_t) const { return "int"; }
        std::string operator()(float) const { return "float"; }
        std::string operator()(double) const { return "double"; }
        std::string operator()(const std::string&) const { return "string"; }
        std::string operator()(const Small& small) const { return NameOf(*small.Type); }
        std::string operator()(const Object& object) const { return NameOf(*object.Type); }
        std::string operator()(const Handle& handle) const { return handle.Life ? NameOf(*handle.Type) : "null"; }
    };
    return std::visit(Namer(), _content);
}

void Value::Store(bool value) { _content = value; }
void Value::Store(std::int64_t value) { _content = value; }
void Value::Store(float value) { _content = value; }
void Value::Store(double value) { _content = value; }
void Value::Store(std::string value) { _content = std::move(value); }
void Value::Store(const Small& value) { _content = value; }
void Value::Store(const Handle& value) { _content = value; }

void Value::StoreObject(const std::type_info& type, const std::shared_ptr<const void>& owner, void* where,
                        bool isConst) {
    _content = Object{&type, std::shared_ptr<void>(owner, where), isConst};
}

const bool* Value::FindBool() const { return std::get_if<bool>(&_content); }
const std::string* Value::FindString() const { return std::get_if<std::string>(&_content); }
const Value::Object* Value::FindShared() const { return std::get_if<Object>(&_content); }

void* Value::FindObject(const std::type_info& type, bool isConst) const {
    if (const Object* object = std::get_if<Object>(&_content)) {
        return object->IsConst && !isConst ? nullptr : detail::FindPart(object->Where.get(), *object->Type, type);
    }
    if (const Handle* handle = std::get_if<Handle>(&_content)) {
        const bool isHidden = !handle->Life || (handle->IsConst && !isConst);
        return isHidden ? nullptr : detail::FindPart(handle->Where, *handle->Type, type);
    }
    const Small* small = std::get_if<Small>(&_content);
    return small && isConst && *small->Type == type ? const_cast<std::byte*>(small->Bytes) : nullptr;
}

std::optional<std::int64_t> Value::FindInt(std::int64_t min, std::int64_t max) const {
    const std::int64_t* found = std::get_if<std::int64_t>(&_content);
    return found && *found >= min && *found <= max ? std::optional(*found) : std::nullopt;
}

std::optional<double> Value::FindFloat() const {
    if (const float* found = std::get_if<float>(&_content)) return *found;
    if (const double* found = std::get_if<double>(&_content)) return *found;
    return std::nullopt;
}

void* detail::FindPart(void* object, const std::type_info& type, const std::type_info& part) {
    if (type == part) return object;
    const auto* target = dynamic_cast<const abi::__class_type_info*>(&part);
    return target && type.__do_upcast(target, &object) ? object : nullptr;
}

}   // namespace engine
