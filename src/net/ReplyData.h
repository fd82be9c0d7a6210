#pragma once

#include "engine/json/Json.h"

#include <stdexcept>
#include <string>
#include <type_traits>

namespace game {

// The data of a server's reply. Get throws if the field is missing or of another type. Inside a record, fields may be
// missing.
class ReplyData {
public:
    explicit ReplyData(const std::string& text) {
        std::optional<engine::Json> json = engine::ParseJson(text);
        if (!json || !json->is_object()) throw std::runtime_error("the reply's data is no object");
        _json = *std::move(json);
    }

    template <class T>
    T Get(const std::string& name) const {
        const engine::Json& value = engine::Child(_json, name);
        const bool isRight = std::is_arithmetic_v<T> ? value.is_number() : value.is_array();
        if (!isRight) throw std::runtime_error("the reply's data has no proper \"" + name + "\"");
        return engine::FromJson<T>(value);
    }

    template <class T>
    T All() const {
        return engine::FromJson<T>(_json);
    }

private:
    engine::Json _json;
};

}   // namespace game
