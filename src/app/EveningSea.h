#pragma once

namespace game {

// The sea at sunset, with our ship. It is there before anything else is.
void ShowEveningSea();

}   // namespace game
