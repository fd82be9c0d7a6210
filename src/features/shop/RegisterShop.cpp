#include "features/shop/RegisterShop.h"

#include "battle/core/BattleHooks.h"
#include "features/shop/ADTool.h"

namespace game {

void RegisterShop() { battle::BattleHooks::Ins().ShowAd = ADTool::ShowRewardedVideo; }

}   // namespace game
