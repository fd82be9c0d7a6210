#pragma once

#include "engine/math/Vector.h"

#include <optional>

namespace game {

// What a map step of the tutorial points at, and what it does to the battle.
struct GuideMapAction {
    enum class Place { OwnGate, EnemyGate, EnemyCaptain, Middle, Cell };

    static const GuideMapAction* Find(int stepId);   // null for a step without one

    // Called when the step appears. Returns the world position to highlight, or nullopt if the map doesn't have it.
    std::optional<engine::Vector3> RefreshView() const;
    void OnClickMap() const;
    // Whether the player can still summon on the cell. While touches go through, he may spend his silver elsewhere.
    bool IsPossible() const;

    int StepId = 0;
    Place Target = Place::Middle;
    int Cell = 0;           // the index of the player's cell, for Place::Cell
    bool Pauses = false;    // when it appears
    bool Resumes = false;   // when it is tapped
    bool LetsTouchesThrough = false;
};

}   // namespace game
