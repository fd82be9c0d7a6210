/*
 * Keeps the life of a piggy bank in PiggyBankData: its row, its start, how full it is and when it
 * was bought. The state itself isn't stored; CheckCurActivityState derives it from those times and
 * the clock at each call. A Check event can set CanStart, and StartActivity clears it and resets
 * the record for the next bank.
 */
#include "features/shop/offers/PiggyBankManager.h"

#include "data/blocks/PiggyBankData.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/text/Date.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "tables/PiggyBankCfg.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game {

using CommonTools::GetUtcTimeStamp;

namespace {

PiggyBankData& Data() { return GetData<PiggyBankData>(); }

}   // namespace

void PiggyBankManager::Init() {
    _life.Keep(ZaveDedi::EventMgr().Add(EventConfig::PiggyBank::Check, [this] { OnCheckActivity(); }));
}

PiggyBankManager::Status PiggyBankManager::CheckCurActivityState() const {
    const PiggyBankData& data = Data();
    if (data.StartTime->empty()) return {};
    // The midnight that began the current UTC day.
    const int64_t now = GetUtcTimeStamp(), midnight = engine::NextMidnight(now) - engine::SecondsPerDay;
    if (!data.BuyTime->empty()) {
        const int64_t bought = FromDateList(data.BuyTime);   // in the future if the clock was ahead
        return {PiggyBankState::Expired, midnight < bought && bought <= now};
    }

    const auto* row = AllRows<PiggyBankCfg>().Find(data.CId);
    // Without a row the end equals the start, and the bank counts as expired.
    const int64_t end = FromDateList(data.StartTime) + (row ? int64_t(row->ActivityTime) * 3600 : 0);
    if (row && now < end) return {PiggyBankState::Ing, true, int(end - now)};
    // A bank that ended at 01:00 still counts as today's at 15:00, but no longer after the next
    // midnight.
    return {PiggyBankState::Expired, midnight < end};
}

bool PiggyBankManager::CheckActivityCanStart() const { return Data().CanStart; }

// After the first two banks comes the next one, unless they were bought.
int PiggyBankManager::CheckNextActivityCId() const {
    const int stage = Data().CId;
    return (stage == 1 || stage == 2) && Data().BuyTime->empty() ? stage + 1 : 1;
}

void PiggyBankManager::StartActivity() {
    PiggyBankData& data = Data();
    // Must come before BuyTime is cleared, because the choice depends on it: a bought bank 1 is
    // followed by 1, an unbought one by 2.
    data.CId = CheckNextActivityCId();
    data.StartTime = ToDateList(GetUtcTimeStamp());
    data.BuyTime.Edit().clear();
    data.Schedul = 0;
    data.IsSimShowPop = false;
    data.CanStart = false;
}

// The sum stops at Full: 95 plus 10 gives 100. The window relies on this, as it compares the value
// with Full for equality.
void PiggyBankManager::AddActivitySchedul(int percent) { Data().Schedul = std::min(Data().Schedul + percent, Full); }

void PiggyBankManager::BuyActivity() { Data().BuyTime = ToDateList(GetUtcTimeStamp()); }

// Called when the player doesn't have enough diamonds.
void PiggyBankManager::OnCheckActivity() {
    if (Data().CanStart || !SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::PiggyBank)) return;
    // A bank that ran or was bought today blocks the next one until a check after midnight.
    if (!CheckCurActivityState().TodayExist) Data().CanStart = true;
}

}   // namespace game
