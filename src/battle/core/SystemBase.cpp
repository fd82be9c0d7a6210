/*
 * The default loading step finishes at once, without waiting for anything.
 */
#include "battle/core/SystemBase.h"

namespace game::battle {

engine::Task<> SystemBase::OnLoading() { co_return; }

}   // namespace game::battle
