#include "features/shop/MonthCardTool.h"

#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "ui_common/tools/CommonTools.h"

namespace game::MonthCardTool {

bool IsMonthCardValid(MonthCardType type) {
    const PlayerDB& player = GetData<PlayerDB>();
    const int64_t deadline =
        type == MonthCardType::Diamond ? player.DiamondMonthCardDeadline.Get() : player.AdMonthCardDeadline.Get();
    return deadline != 0 && deadline >= CommonTools::GetUtcTimeStamp();
}

}   // namespace game::MonthCardTool
