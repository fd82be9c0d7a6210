#pragma once

#include "data/blocks/SelfData.h"
#include "engine/core/task/Cancel.h"
#include "engine/core/task/Task.h"
#include "framework/manager/BaseManager.h"
#include "net/CombatMatchService.h"

#include <functional>
#include <optional>
#include <vector>

namespace game {

struct HatchMonsterTypeCfg;

// Prepares both sides of a ladder battle: the player's own profile, by which others meet him, and the opponents that
// the server found for him.
class MatchDataManager final : public BaseManager<MatchDataManager> {
public:
    void Init() override;
    void EnterScene(BaseScene* scene) override;

    // The own profile. Each of these stores it.
    SelfData& GetSelfData() const;
    void RefreshSelfData();    // all but the attributes
    void UpdateDressHeros();   // after a change of the line-up
    void UpdateHerosAttr();

    // Looks for an opponent on the main ladder, except at low ranks. A failure is logged and keeps the previous
    // opponent. Without one, the battle generates its own.
    engine::Task<> MatchServerData(engine::CancelToken token = {});
    // The opponents of an auto-chess battle. Throws what CombatMatchService throws.
    engine::Task<std::vector<OpponentMatchData>> ChessMatchServerData();

    std::optional<std::vector<OpponentMatchData>> OpponentDataList;
    const OpponentMatchData* OpponentData() const;   // the first one, or null
    void Clear() { OpponentDataList.reset(); }       // after the battle

    // The kind of monsters that hatch in the next battle; null before the first draw.
    const HatchMonsterTypeCfg* HatchMonsterType = nullptr;
    void RefreshHatchMonsterType() { HatchMonsterType = RandomHatchMonsterTypeCfg(); }
    static const HatchMonsterTypeCfg* RandomHatchMonsterTypeCfg();

private:
    OpponentMatchData OwnCopy() const;
};

}   // namespace game
