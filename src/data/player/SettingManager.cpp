/*
 * Keeps the player's language, sound switches and share rewards in the SettingData block and
 * passes them on to the language, font, sound and SDK code. Init applies what is stored, so the
 * block has to be loaded by then. After that each setter writes the block first and then applies
 * the result from it or from the language in use. The share states are worked out from the stored
 * values on every call, and the daily step resets them.
 */
#include "data/player/SettingManager.h"

#include "data/blocks/CommunityData.h"
#include "data/player/PlayerHooks.h"
#include "data/player/PlayerManager.h"
#include "data/player/SettingData.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "framework/define/CommonConfig.h"
#include "framework/language/LanguageManager.h"
#include "framework/language/LastLanguage.h"
#include "framework/sound/SoundManager.h"
#include "framework/time/TimeManager.h"

namespace game {
namespace {

SettingData& Data() { return GetData<SettingData>(); }

SettingManager::ShareState StateOf(const std::vector<int>& sharedAt, bool isRewarded) {
    using enum SettingManager::ShareState;
    // The reward flag wins over the list, so a taken reward counts as Rewarded even if no share
    // time is stored.
    return isRewarded ? Rewarded : sharedAt.empty() ? NotShared : Shared;
}

}   // namespace

void SettingManager::Init() {
    TimeManager::Ins().AddStep(DailyStep::Settings, [this](const NewDay&) { DailyChange(); });
    const int forced = CommonConfig::Ins().InitLanguage;
    // A negative number forces nothing. A forced language is also stored, so it replaces the
    // player's choice for later starts.
    if (forced >= 0) Data().LangueType = forced;
    SetLanguageType(LanguageEnum(Data().LangueType.Get()));
    // SetLanguageType sets the font only on a change, and the language in use starts as English,
    // so a player with English would otherwise start without this call.
    SetLanguageFont(_languageType);   // also when it was the same
    RefreshSound();
}

bool SettingManager::SetLanguageType(LanguageEnum type) {
    // A type without a name is no known language: the language in use and the stored setting then
    // stay as they are.
    const bool isChanged = type != _languageType && !engine::NameOf(type).empty();
    if (isChanged) {
        _languageType = type;
        Data().LangueType = int(type);
        SetLanguageFont(type);
    } else if (type != _languageType) {
        engine::Log(engine::LogLevel::Error, "无语言类型为：", int(type), " 的语言配置！");
    } else {
        engine::Log(engine::LogLevel::Log, "当前语言与设置语言一致，无需设置！");
    }
    // Reached in all three cases, with the language in use and not the argument, so a refused type
    // passes the old language on again.
    LanguageManager::Ins().SetLanguageType(_languageType);
    SetLastLanguage(_languageType);
    PlayerHooks::Ins().SetSdkLanguage(GetLanguageEnum());
    return isChanged;
}

void SettingManager::SetBgmActive(bool isActive) {
    // The switch is stored as 1 or 0. RefreshSound reads it back from the block, so the write must
    // come first.
    Data().Bgm = isActive;
    RefreshSound();
}

void SettingManager::SetEftActive(bool isActive) {
    Data().Eft = isActive;
    RefreshSound();
}

bool SettingManager::GetBgmActive() const { return Data().Bgm == 1; }
bool SettingManager::GetEftActive() const { return Data().Eft == 1; }

void SettingManager::RefreshSound() { SoundManager::Ins().SetActive(Data().Bgm != 0, Data().Eft != 0); }

SettingManager::ShareState SettingManager::GetShareFacebookState() const {
    return StateOf(Data().FirstShareFacebookData, Data().IsGetShareFacebookReward);
}

SettingManager::ShareState SettingManager::GetShareDiscardState() const {
    return StateOf(Data().FirstShareDiscardData, Data().IsGetShareDiscardReward);
}

bool SettingManager::GetAnnouncmentBtnReddotState() const {
    return PlayerManager::Ins().CanReceiveAnnouncementReward();
}
bool SettingManager::GetVersionPreviewBtnReddotState() const {
    return PlayerManager::Ins().CanReceiveVersionPreviewReward();
}
bool SettingManager::GetCodeBtnReddotState() const { return !PlayerManager::Ins().CheckCodeBtnClick(); }

bool SettingManager::CheckSettingBtnState() const {
    // A share counts until its reward is taken, so the dot also shows while the player hasn't
    // shared at all.
    return GetCodeBtnReddotState() || GetShareDiscardState() != ShareState::Rewarded ||
           GetShareFacebookState() != ShareState::Rewarded || !GetData<CommunityData>().HasSendFeedback() ||
           GetAnnouncmentBtnReddotState();
}

// A reward is there to be taken again, for a game that is shared again.
void SettingManager::DailyChange() {
    SettingData& data = Data();
    // Tested first because an assignment counts as a change even if the value is equal, and would
    // mark the block for saving every day.
    if (!data.FirstShareFacebookData->empty()) {
        data.FirstShareFacebookData = {};
        data.IsGetShareFacebookReward = false;
    }
    if (!data.FirstShareDiscardData->empty()) {
        data.FirstShareDiscardData = {};
        data.IsGetShareDiscardReward = false;
    }
}

}   // namespace game
