#pragma once

#include "engine/core/task/Life.h"
#include "framework/manager/BaseManager.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace game {

struct TimeGiftPackCfg;
struct TimeGiftPackGroupCfg;

// What makes a group of packs appear: the first number of TimeGiftPackGroupCfg::Type.
enum class EGiftPackPushCondition {
    RankUp = 1,
    CombatFail,
    ResourceNotEnough,
    HeroUnlock,
    MaterialNotEnough,
    GuaranteeLow,
    FuncUnlock,
    ActiveEnd
};

enum class GiftPackEnd { Bought = 1, Expired };

// Offers packs for a limited time at moments when the player may want them, such as after a new rank or a run of
// defeats. A pack on offer has a button in the city and pops up once. After a purchase the next packs are larger, and
// after an expired offer they are smaller.
class GiftPackPushManager final : public BaseManager<GiftPackPushManager> {
public:
    // Tests an event against a group's condition: the second and third number of its Type.
    using ConditionCheck = std::function<bool(int p1, int p2)>;

    void Init() override;
    void EnterScene(BaseScene*) override;

    std::vector<int> GetNeedPushPacks() const;       // those on offer
    int64_t GetPushPackOpenTime(int packId) const;   // 0 if it is not on offer
    int64_t GetRemainSeconds(int packId) const;      // the same

    void OnConditionTrigger(EGiftPackPushCondition condition, const ConditionCheck& check);
    void AddPushPack(const TimeGiftPackCfg& pack);
    // Ends an offer and starts its cool-down. A pack that is cooling down already is left as it is.
    void OnGiftPackInvalid(int packId, GiftPackEnd end);

private:
    void InitGiftLevel();
    void Listen();
    void UpdataPushPackDict();
    void PushGroup(const TimeGiftPackGroupCfg& group);
    void ShowInCity(const TimeGiftPackCfg& pack);

    engine::Life _life;
};

}   // namespace game
