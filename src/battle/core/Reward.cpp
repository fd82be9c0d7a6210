/*
 * Sorts a reward by its id: ids from ItemsMin to ItemsMax, both included, are looked up among the
 * items and the rest among the drops, so one row pointer always stays null.
 */
#include "battle/core/Reward.h"

#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "tables/DropCfg.h"
#include "tables/ItemsCfg.h"

namespace game::battle {

Reward::Reward(int id, int num, bool isPassAward) : Id(id), Num(num), IsPassAward(isPassAward) {
    if (id >= GameConfig::IdArea::ItemsMin && id <= GameConfig::IdArea::ItemsMax) {
        Type = LevelDropType::Items;
        ItemsCfg = FindRow<game::ItemsCfg>(id);
    } else {
        Type = LevelDropType::Battle;
        DropCfg = FindRow<game::DropCfg>(id);
    }
}

}   // namespace game::battle
