/*
 * Tracks unsaved changes of a block and converts it from and to its stored JSON.
 */
#include "data/record/DataBlock.h"

#include "engine/core/Clock.h"
#include "engine/json/Json.h"

namespace game {

DataBlock::DataBlock(std::string_view name, int compatibleVer) : _name(name), _compatibleVer(compatibleVer) {}
DataBlock::~DataBlock() = default;

void DataBlock::OnPropertyChanged() {
    // Defaults and loaded values come before the watch and don't count. Changes at 10 and 12
    // seconds keep the time 10, until ResetNeedSave.
    if (!_isWatched || _isChanged) return;
    _isChanged = true;
    _changedAt = engine::Clock::UnscaledTime();
}

bool DataBlock::OnCompatible(const engine::Json&, int) { return true; }

bool DataBlock::Read(const engine::Json& stored) {
    // ReadProperties takes the JSON as an object without checking.
    if (!stored.is_object()) return false;
    return ReadProperties(stored);
}

// The version is written last, although every block declares it first.
void DataBlock::WriteMembers(engine::JsonWriter& writer) const {
    writer.Key("Name").Write(_name).Key("CompatibleVer").Write(_compatibleVer);
    for (const PropertyBase* property : Properties())
        if (property != &Ver) WriteProperty(writer, *property);
    WriteProperty(writer, Ver);
}

}   // namespace game
