#pragma once

#include "data/record/DataBlock.h"

#include <memory>
#include <vector>

namespace game {

struct TalentCfg;

// A talent of the player. Each change saves the block.
struct TalentData {
    TalentData() = default;
    explicit TalentData(int id) : Id(id) {}

    int Lv = 1;
    int Id = 0;
    bool IsUnlock = false;
    std::vector<int> GroupIndexs = {-1, -1, -1};   // its index in each group; -1: none

    int Level() const { return IsUnlock ? Lv : 0; }
    int GroupIndex() const;   // in the current group
    bool IsEquip() const { return GroupIndex() >= 0; }
    int PlaceIn(int group) const;
    bool IsOnGroup(int group) const { return PlaceIn(group) >= 0; }

    const TalentCfg* Config() const;         // the row of its level; null if the table no longer has it
    const TalentCfg* NextLvConfig() const;   // of the next level; at the highest one, of that
    int Quality() const;
    bool IsCanUpgrade() const;

    void Unlock();
    void Upgrade(int levels);
    void EquipOnbody(int index);
    void UnEquip() { EquipOnbody(-1); }

    // Derived values are stored too, for other readers of the save, but are not read back.
    void WriteJson(engine::JsonWriter& writer) const;
    void ReadJson(const engine::Json& json);
};

// Passive upgrades that are bought with items. Three groups have three slots each; one group is in use. Nothing in the
// game calls its functions yet.
class TalentSystemData : public DataBlock {
    using TalentList = std::vector<std::shared_ptr<TalentData>>;

public:
    static constexpr int TotalFiledCount = 3;   // slots in a group

    TalentSystemData();   // with every talent of the table, locked
    Property<engine::OrderedMap<int, std::shared_ptr<TalentData>>> _AllTelents{this, "_AllTelents"};
    Property<int> CurrentGroup{this, "CurrentGroup", 1};   // 0 to 2
    Property<int> RandomCount{this, "RandomCount", 1};     // number of the next draw, which decides its price

    void SetCurrGroup(int index) { CurrentGroup = index >= 0 && index <= 2 ? index : 0; }

    // Returns null when there is no such talent.
    std::shared_ptr<TalentData> GetTelent(int id) const { return _AllTelents->Get(id); }
    std::shared_ptr<TalentData> GetTelentByDebrisId(int itemId) const;   // the one that is paid with this item

    // Locked ones that the player can pay are paid and unlocked first. By the SortValue of the table.
    TalentList GetAllTelents();
    int GetTotalLevel();
    TalentList GetTalentOnBody() const;                                                     // in the current group
    engine::OrderedMap<int, std::shared_ptr<TalentData>> GetTelentGroup(int group) const;   // by slot
    std::vector<int> GetTalentList() const;   // of the current group; 503 is talent 5 at level 3

    // Returns false when the player can't pay or, for an upgrade, at the highest level.
    bool TelentsUnlock(TalentData& talent);
    bool TelentsUpgrade(TalentData& talent);

    void SetRandomCount(int count);   // stays within the table
    void RandomOnce() { SetRandomCount(RandomCount + 1); }
    std::vector<int> FirstRandomCost() const;   // item and count, or nothing
    std::vector<int> CommonRandomCost() const;

    // Whether there is something to do: for one slot, for a draw, or at all.
    bool IsHasFieldRedPoint(int index) const;
    bool IsHasRandomRedPoint() const;
    bool IsHasSystemRedPoint() const;

    void SaveData() { OnPropertyChanged(); }

    // Level 0 counts as level 1. Returns null if the table has no such row.
    static const TalentCfg* GetTalentCfg(int talentId, int lv);
    static bool IsHaveLv(int talentId, int lv) { return lv > 0 && GetTalentCfg(talentId, lv); }
    static std::shared_ptr<TalentData> CreateTelent(int cid) { return std::make_shared<TalentData>(cid); }

    // The talent ids that a draw can give. It starts empty and is not saved.
    std::vector<int>& GetRandomLib() { return _randomLib; }

private:
    std::vector<int> _randomLib;
};

}   // namespace game
