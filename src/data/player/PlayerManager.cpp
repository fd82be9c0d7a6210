#include "data/player/PlayerManager.h"

#include "data/DataManager.h"
#include "data/analytics/Analytics.h"
#include "data/hero/HeroSystemData.h"
#include "data/items/ItemsData.h"
#include "data/player/IntradayData.h"
#include "data/player/PlayerDB.h"
#include "data/record/DateList.h"
#include "data/save/AppVersion.h"
#include "data/save/SaveParams.h"
#include "data/save/ServerDataManager.h"
#include "data/save/ServerErrorCode.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "framework/ZaveDedi.h"
#include "framework/time/TimeManager.h"

#include <algorithm>

namespace game {
namespace {

constexpr size_t nameLength = 6;   // of the part behind "Player"

std::string CurrentVersion() { return GetVersion(SaveParams::Ins().AppVer); }

}   // namespace

PlayerManager::PlayerManager() = default;
PlayerManager::~PlayerManager() = default;

void PlayerManager::Init() { GetRegistTimestamp(); }

void PlayerManager::EnterScene(BaseScene*) { UpdateAvatorUnlockState(); }

PlayerDB& PlayerManager::PlayerData() const { return GetData<PlayerDB>(); }

game::IntradayData& PlayerManager::IntradayData() const { return GetData<game::IntradayData>(); }

void PlayerManager::DailyChange() {
    PlayerDB& player = PlayerData();
    player.LastLoginTime = TimeManager::GetCurDay();
    ++player.LoginDays;
    player.BuyTicketWithDiamondTimes = 0;
    player.ShowAnnouncement = 1;
    ResetPlayerDataDaily();
    IntradayData().ResetData();
}

void PlayerManager::ResetPlayerDataDaily() {
    PlayerDB& player = PlayerData();
    player.AdDimondTimes = 0;
    player.FreeDimondTimes = 0;
    player.FreeGoldTimes = 0;
    player.AdGoldTimes = 0;
    player.AdTicketTimes = 0;
}

int64_t PlayerManager::GetRegistTimestamp() {
    auto& registered = PlayerData().RegistTime;
    const int64_t now = TimeManager::GetCurSeconds();
    if (registered->empty() || FromDateList(registered) > now) registered = ToDateList(now);
    return FromDateList(registered);
}

int PlayerManager::GetLv() const { return PlayerData().Lv; }

int PlayerManager::GetHeroLvSum() const {
    int sum = 0;
    for (const auto& [uid, hero] : GetData<HeroSystemData>().AllHeros.Get())
        if (hero->GetDressedIndex() >= 0) sum += hero->Lv;
    return sum;
}

std::string PlayerManager::GetPlayerName() {
    auto& name = PlayerData().NickName;
    if (!name->empty()) return name;

    std::string id = Analytics::Uid();
    if (id.size() < nameLength) id = ZaveDedi::UID();
    if (id.empty()) {
        engine::Log(engine::LogLevel::Error, "uid为空，使用随机数作为uid");
        id = std::to_string(engine::SharedRandom().Range(100'000, 100'000'000));
    }
    name = "Player" + id.substr(id.size() - std::min(id.size(), nameLength));
    return name;
}

bool PlayerManager::CheckGuideComplete(int guideId) const { return PlayerData().CheckConditionGuideId(guideId); }

bool PlayerManager::CheckCodeBtnClick() const { return PlayerData().IsCodeDiscardClick; }

bool PlayerManager::CanReceiveAnnouncementReward() {
    PlayerDB& player = PlayerData();
    const auto& rewarded = player.AnnouncementRewardVersion.Get();
    if (!player.NewPlayerVersion.Get() && !rewarded) player.NewPlayerVersion = CurrentVersion();
    if (player.NewPlayerVersion == CurrentVersion()) return false;
    return !rewarded || IsNewVer(*rewarded, CurrentVersion());
}

bool PlayerManager::CanReceiveVersionPreviewReward() const {
    const auto& rewarded = PlayerData().VersionPreviewRewardVersion.Get();
    return !rewarded || IsNewVer(*rewarded, CurrentVersion());
}

engine::Task<> PlayerManager::ChangeAccount() {
    const bool hasServerAll = co_await ServerDataManager::Ins().SaveAndWait();
    if (hasServerAll) {
        if (const auto cleaned = LocalDataManager::Ins().CleanLocalData(); !cleaned)
            engine::Log(engine::LogLevel::Warning, "the player's data stays on this device: ", cleaned.Error());
    }
    // A reload at the next start would replace what the server has not got yet.
    const EServerErrorCode code = hasServerAll ? EServerErrorCode::SaveUserRelogin : EServerErrorCode::Relogin;
    SaveParams::Ins().ExitApp(int(code));
}

int PlayerManager::GetEXP() const { return GetData<ItemsData>().GetNumById(DataManager::GlobalInt("PlayerExp")); }

}   // namespace game
