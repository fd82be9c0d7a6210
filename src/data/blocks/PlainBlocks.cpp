// The constructors of the blocks that need no other code. In their headers, a new table name would compile every user
// of a block again.
#include "data/blocks/ArenaData.h"
#include "data/blocks/BattleRecord.h"
#include "data/blocks/BillData.h"
#include "data/blocks/ChessData.h"
#include "data/blocks/CommunityData.h"
#include "data/blocks/DailyGiftPackData.h"
#include "data/blocks/GiftPackPushData.h"
#include "data/blocks/OperationActivityData.h"
#include "data/blocks/PiggyBankData.h"
#include "data/blocks/PvPData.h"
#include "data/blocks/RedDotData.h"
#include "data/blocks/SeasonData.h"
#include "data/blocks/SelfData.h"
#include "data/blocks/StoryData.h"
#include "data/blocks/TConfigData.h"
#include "data/blocks/VirusHomeData.h"
#include "data/player/SettingData.h"
#include "data/record/DBNameConfig.h"
#include "data/save/SaveToServerFlag.h"

namespace game {

// The base is complete before the Property members of the header are built, which matters because
// each of them is given this. The constructors here pass just a name and leave out the second
// argument that MailData gives.
ArenaData::ArenaData() : DataBlock(DBNameConfig::ArenaSystemDBName) {}
// The constant is spelled with DNname, unlike its neighbours.
BattleRecord::BattleRecord() : DataBlock(DBNameConfig::BattleRecordDNname) {}
BillData::BillData() : DataBlock(DBNameConfig::BillDBName) {}
ChessData::ChessData() : DataBlock(DBNameConfig::ChessDBName) {}
CommunityData::CommunityData() : DataBlock(DBNameConfig::CommunityDBName) {}
DailyGiftPackData::DailyGiftPackData() : DataBlock(DBNameConfig::DailyGiftPackDBName) {}
// The constant has GifPack, without the t of the class.
GiftPackPushData::GiftPackPushData() : DataBlock(DBNameConfig::GifPackPushDBName) {}
OperationActivityData::OperationActivityData() : DataBlock(DBNameConfig::OperationActivityDBName) {}
PiggyBankData::PiggyBankData() : DataBlock(DBNameConfig::PiggyBankDBName) {}
// DailyReset clears the two counters but leaves PvPDayChallengeDate alone, so the new day has to
// be written separately.
PvPData::PvPData() : DataBlock(DBNameConfig::PvPSystemDBName) {}
RedDotData::RedDotData() : DataBlock(DBNameConfig::RedDotDBName) {}
SeasonData::SeasonData() : DataBlock(DBNameConfig::SeasonDBName) {}
// A new Friend has no Id, and without one it equals only itself.
SelfData::SelfData() : DataBlock(DBNameConfig::SelfDBName) {}
StoryData::StoryData() : DataBlock(DBNameConfig::StoryDBName) {}
TConfigData::TConfigData() : DataBlock(DBNameConfig::ConfigDBName) {}
VirusHomeData::VirusHomeData() : DataBlock(DBNameConfig::VirusHomeDBName) {}
SettingData::SettingData() : DataBlock(DBNameConfig::LocalSetting) {}
// Inside this constructor the bare name would mean the class, so the constant needs its
// DBNameConfig prefix.
SaveToServerFlag::SaveToServerFlag() : DataBlock(DBNameConfig::SaveToServerFlag) {}

}   // namespace game
