#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "engine/text/Parse.h"

#include <concepts>
#include <optional>
#include <string>

namespace game {

// A value of a request as the server reads it: 12, 0.8, True, text. An empty value is neither sent nor signed.
class ServiceValue {
public:
    ServiceValue() = default;
    ServiceValue(std::nullopt_t) {}
    ServiceValue(bool value) : _text(value ? "True" : "False") {}
    template <class Number>
    requires std::integral<Number> || std::floating_point<Number> ServiceValue(Number value)
        : _text(engine::ToText(value)) {}
    ServiceValue(const char* text) : _text(text) {}
    ServiceValue(std::string text) : _text(std::move(text)) {}

    const std::optional<std::string>& Text() const { return _text; }

private:
    std::optional<std::string> _text;
};

// The fields of a request in the order in which they are sent.
using ServicePars = engine::OrderedMap<std::string, ServiceValue>;

}   // namespace game
