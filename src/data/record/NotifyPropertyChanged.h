#pragma once

#include "engine/core/Callback.h"
#include "engine/core/event/EventTable.h"
#include "engine/core/event/Subscription.h"
#include "engine/core/value/DataType.h"
#include "engine/core/value/Value.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class NotifyPropertyChanged;

// One stored value of a record, without its type. Declare a Property<T>.
class PropertyBase {
public:
    PropertyBase(const PropertyBase&) = delete;

    std::string_view Name() const { return _name; }

protected:
    // The name must be a literal, since it isn't copied. It is the key of the value in the stored JSON.
    PropertyBase(NotifyPropertyChanged* owner, std::string_view name, const engine::DataType& type, void* value);
    virtual ~PropertyBase() = default;

    // Whether a listener needs the old value of the next write.
    bool IsHeard() const;
    void Written(const engine::Value& oldValue);
    void Edited();
    bool IsEqual(const void* other) const;

private:
    friend class NotifyPropertyChanged;

    virtual engine::Value ToValue() const = 0;
    virtual bool Assign(const engine::Value& value, bool forced) = 0;   // false when it is of another type

    NotifyPropertyChanged* _owner;
    std::string_view _name;
    const engine::DataType* _type;
    void* _value;
};

struct PropertyChangedCallbackArgs {
    NotifyPropertyChanged& Sender;
    std::string_view PropertyName;
    engine::Value OldValue;
    engine::Value NewValue;
    bool Handled = false;   // for the callbacks among themselves
};

// A record of named properties that notifies listeners of every write. An unknown name or a value of another type
// throws std::invalid_argument and changes nothing.
class NotifyPropertyChanged {
public:
    using PropertyChangedCallbackHandler = engine::Callback<void(PropertyChangedCallbackArgs&)>;

    NotifyPropertyChanged();
    NotifyPropertyChanged(const NotifyPropertyChanged&) = delete;
    NotifyPropertyChanged& operator=(const NotifyPropertyChanged&) = delete;

    // Called after every write of the property, in order of addition, for as long as the subscription is kept.
    engine::Subscription RegisterPropertyChangedCallback(std::string_view propertyName,
                                                         PropertyChangedCallbackHandler callback);

    // Returns the whole record in its current state.
    std::string ToJSON() const;

    // Switched off, writes reach no callback of a property, and no listener of all properties.
    bool IsPropertyChangedCallbackInvokingEnabled = true;
    bool IsPropertyChangedEventInvokingEnabled = true;

    // Nothing in the game calls these yet.

    // By name, for callers that know the record only at run time.
    engine::Value GetValue(std::string_view propertyName) const;
    // Unless it is forced, a write of an equal value does nothing.
    void SetValue(const engine::Value& value, std::string_view propertyName, bool forceSetValue = true);
    // Called after every write of any property, after the callbacks of the one.
    engine::Subscription PropertyChanged(PropertyChangedCallbackHandler listener);

protected:
    virtual ~NotifyPropertyChanged();

    // The first callback of every property.
    virtual void OnPropertyChanged() {}

    virtual void WriteMembers(engine::JsonWriter& writer) const;
    void WriteProperty(engine::JsonWriter& writer, const PropertyBase& property) const;

    // Reads the values of known keys without notifying listeners. Returns false if one does not fit its property; the
    // record is then unusable.
    bool ReadProperties(const engine::Json& json);

    const std::vector<PropertyBase*>& Properties() const { return _properties; }

private:
    friend class PropertyBase;

    size_t PlaceOf(std::string_view name) const;   // their number for an unknown name
    PropertyBase& FindOrThrow(std::string_view name) const;
    void Tell(PropertyBase& property, const engine::Value& oldValue);

    std::vector<PropertyBase*> _properties;                        // in order of declaration
    engine::EventTable<PropertyChangedCallbackArgs&> _callbacks;   // by property, and under 0 for all of them
};

}   // namespace game
