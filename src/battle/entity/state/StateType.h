/*
 * Numbers the entity states; Sleep stays last because it sizes their table.
 */
#pragma once

namespace game::battle {

enum class StateType : int { Perpare, Idle, Move, Force, Death, Waiting, Hit, Sleep };

}   // namespace game::battle
