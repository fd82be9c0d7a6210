#pragma once

#include "engine/json/Json.h"

#include <string>
#include <string_view>

// Converts anything that has a JSON form to compact bytes (CBOR) and back. Nothing in the game uses it yet.
namespace game::SerializationTool {

// Null and no bytes stand for each other. FromBytes throws std::invalid_argument if the bytes are malformed.
std::string ToBytes(const engine::Json& json);
engine::Json FromBytes(std::string_view bytes);

// An empty optional or pointer gives no bytes.
template <class T>
std::string EnCode(const T& object) {
    return ToBytes(engine::ToJson(object));
}

// No bytes give the type's default value.
template <class T>
T DeCode(std::string_view bytes) {
    return bytes.empty() ? T() : engine::FromJson<T>(FromBytes(bytes));
}

}   // namespace game::SerializationTool
