#pragma once

#include "data/record/NotifyPropertyChanged.h"
#include "engine/math/Numbers.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <optional>
#include <type_traits>
#include <utility>

namespace game {

namespace detail {
template <class T>
constexpr bool IsOptional = false;
template <class T>
constexpr bool IsOptional<std::optional<T>> = true;

template <class T>
concept Number = std::is_arithmetic_v<T> && !std::is_same_v<T, bool>;
}   // namespace detail

// A stored value of a record. It reads like the value itself, and every write marks the record as changed:
//
//     class ShopData : public DataBlock {
//     public:
//         ShopData() : DataBlock("Shop_DB") {}
//         Property<int> Visits{this, "Visits"};
//         Property<int> Discount{this, "Discount", 10};       // what a new record holds
//         Property<std::vector<int>> Sold{this, "Sold"};
//         Property<std::optional<std::string>> Day{this, "Day"};   // not stored until it has a value
//     };
//
//     shop.Visits += 1;
//     shop.Sold.Edit().push_back(id);
//     for (int id : shop.Sold.Get()) ...
template <class T>
class Property final : public PropertyBase {
    using Amount = std::conditional_t<std::is_floating_point_v<T>, double, int64_t>;
    static constexpr bool IsNullable = std::is_class_v<T>;   // writing an empty Value by name clears it

public:
    Property(NotifyPropertyChanged* owner, std::string_view name, T value = T())
        : PropertyBase(owner, name, engine::DataTypeOf<T>, &_value), _value(std::move(value)) {}

    const T& Get() const { return _value; }
    operator const T&() const { return _value; }
    const T* operator->() const { return &_value; }

    // A write counts as a change even when the value was the same before.
    Property& operator=(T value) {
        const engine::Value oldValue = IsHeard() ? ToValue() : engine::Value();
        _value = std::move(value);
        Written(oldValue);
        return *this;
    }
    Property& operator=(const Property& other) { return *this = other._value; }

    // For changing a list, a map or a record in place. Call it again for each change: a later change through a kept
    // reference is only saved with the record's next change.
    T& Edit() {
        Edited();
        return _value;
    }

    // A number that would leave its range stops at the limit.
    Property& operator+=(Amount amount) requires detail::Number<T> { return *this = Moved(amount); }
    Property& operator-=(Amount amount) requires detail::Number<T> {
        return *this = Moved(amount == std::numeric_limits<Amount>::lowest() ? std::numeric_limits<Amount>::max()
                                                                             : -amount);
    }
    Property& operator++() requires detail::Number<T> { return *this += 1; }
    Property& operator--() requires detail::Number<T> { return *this -= 1; }

    // Numbers compare by themselves.
    template <class Other>
    requires std::is_class_v<T>
    friend bool operator==(const Property& property, const Other& other) { return property._value == other; }

private:
    T Moved(Amount amount) const {
        if constexpr (std::is_floating_point_v<T>) {
            return _value + static_cast<T>(amount);
        } else {
            using Limits = std::numeric_limits<T>;
            return static_cast<T>(
                std::clamp<int64_t>(engine::AddSaturated(_value, amount), Limits::min(), Limits::max()));
        }
    }

    engine::Value ToValue() const override {
        if constexpr (detail::IsOptional<T>) {
            return _value ? engine::Value(*_value) : engine::Value();
        } else {
            return engine::Value(_value);
        }
    }

    bool Assign(const engine::Value& value, bool forced) override {
        std::optional<T> found;
        if constexpr (detail::IsOptional<T>) {
            if (auto inner = value.Get<typename T::value_type>()) found.emplace(std::move(inner));
        } else if (auto given = value.Get<T>()) {
            if constexpr (std::is_same_v<decltype(given), T>)
                found = std::move(given);   // a shared record
            else
                found = std::move(*given);
        }
        if (value.IsNone() && IsNullable) found.emplace();
        if (found && (forced || !IsEqual(&*found))) *this = std::move(*found);
        return found.has_value();
    }

    T _value;
};

}   // namespace game
