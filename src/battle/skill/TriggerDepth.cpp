/*
 * Refuses work once an eleventh guard is alive, since a depth of exactly 10 still passes. The set
 * of logged IDs keeps a looping skill from flooding the log.
 */
#include "battle/skill/TriggerDepth.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/collection/OrderedMap.h"

namespace game::battle {

bool TriggerDepth::IsTooDeep(int skillID) const {
    if (_depth <= Limit) return false;
    static engine::PerRun<engine::OrderedSet<int>> logged;
    if (logged->Add(skillID))
        engine::Log(engine::LogLevel::Error, "Skill ", skillID, " is part of a chain of triggers that doesn't end");
    return true;
}

}   // namespace game::battle
