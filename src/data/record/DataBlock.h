#pragma once

#include "data/record/Property.h"

#include <string>
#include <string_view>

namespace game {

// A persistent record of the player: one table of the local database and one entry of the server's copy. Declaring its
// members is all it takes:
//
//     class SeasonData : public DataBlock {
//     public:
//         SeasonData();   // in the .cpp: SeasonData::SeasonData() : DataBlock(DBNameConfig::SeasonDBName) {}
//         Property<int> JoinSeasonID{this, "JoinSeasonID"};
//         Property<int> SeasonMaxCupNum{this, "SeasonMaxCupNum"};
//     };
//
// The constructor stands in the block's .cpp file, or in PlainBlocks.cpp if there is no other code.
// GetData<SeasonData>() returns the one live block of the run. Values set by the constructor are the defaults: they
// don't mark the block as changed, and they stay if the stored block lacks their keys.
class DataBlock : public NotifyPropertyChanged {
public:
    // A block with a version migrates content that was stored under a lower one, see OnCompatible.
    explicit DataBlock(std::string_view name, int compatibleVer = -1);
    ~DataBlock() override;

    const std::string& Name() const { return _name; }
    int GetCompatibleVer() const { return _compatibleVer; }

    // The version under which the content was written. It is the number of the block's row.
    Property<int> Ver{this, "Ver"};

    // Marks the block as changed, after something that it holds was changed in place.
    void OnPropertyChanged() override;

    // Migrates a block that was stored under `oldVer`. `stored` is the original JSON. If it returns false, the block
    // keeps its old version and is migrated again at the next start.
    virtual bool OnCompatible(const engine::Json& stored, int oldVer);

    // Called once, when the block has become the live one. Its changes are saved.
    virtual void OnLoaded() {}

    // Whether changes mark the block for saving. On as soon as the block is the live one.
    void StartWatch() { _isWatched = true; }
    void StopWatch() { _isWatched = false; }

    // A block that is not enabled is never written.
    bool Enabled() const { return _isEnabled; }

    // Whether the server gets what is written.
    bool CheckNeedSaveToServer() const { return _isForServer; }
    void SetNeedSaveToServer(bool needSave) { _isForServer = needSave; }

    // Whether there is a change that is not written yet, and the unscaled time of the oldest one.
    bool CheckNeedSave() const { return _isChanged; }
    double GetTimeStamp() const { return _changedAt; }
    void ResetNeedSave() { _isChanged = false; }

    // Fills the block from its stored form. Returns false if that is invalid; the block is then unusable.
    bool Read(const engine::Json& stored);

    // Nothing in the game calls these yet.
    void StopSave() { _isEnabled = false; }

protected:
    void WriteMembers(engine::JsonWriter& writer) const override;

private:
    std::string _name;
    int _compatibleVer;
    double _changedAt = 0;
    bool _isWatched = false;
    bool _isEnabled = true;
    bool _isForServer = true;
    bool _isChanged = false;
};

}   // namespace game
