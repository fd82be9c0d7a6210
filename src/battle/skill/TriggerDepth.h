#pragma once

namespace game::battle {

// Counts how deeply passive and next skills have set each other off inside one call, so that rows which do so in a
// circle can't overflow the stack:
//
//     const TriggerDepth depth;
//     if (depth.IsTooDeep(skillID)) return;
class TriggerDepth {
public:
    static constexpr int Limit = 10;

    TriggerDepth() { ++_depth; }
    ~TriggerDepth() { --_depth; }
    TriggerDepth(const TriggerDepth&) = delete;
    TriggerDepth& operator=(const TriggerDepth&) = delete;

    bool IsTooDeep(int skillID) const;   // logs each such skill once

private:
    static inline int _depth = 0;
};

}   // namespace game::battle
