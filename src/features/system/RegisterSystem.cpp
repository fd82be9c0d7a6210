/*
 * Makes the mail module, the windows and two city entries known to the framework. Nothing is
 * opened here: the entries hold functions that show a window or ask a manager for the red dot when
 * they are called. The windows are registered by their presenter type, the same type that
 * ShowWindow is given.
 */
#include "features/system/RegisterSystem.h"

#include "data/player/SettingManager.h"
#include "features/system/ChangeNameWindow.h"
#include "features/system/FuncUnlockWindow.h"
#include "features/system/VersionUpdateWindow.h"
#include "features/system/mail/MailListWindow.h"
#include "features/system/mail/MailManager.h"
#include "features/system/mail/MailWindow.h"
#include "features/system/settings/AnnouncementWindow.h"
#include "features/system/settings/FacebookWindow.h"
#include "features/system/settings/FeedbackWindow.h"
#include "features/system/settings/GiftCodeWindow.h"
#include "features/system/settings/SetLanguageWindow.h"
#include "features/system/settings/SettingsWindow.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/CityEntries.h"

namespace game {

void RegisterSystem() {
    GameModuleManager::Register<MailManager>();

    UIManager::Register<AnnouncementPresenter>();
    UIManager::Register<ChangeNamePresenter>();
    UIManager::Register<FacebookPresenter>();
    UIManager::Register<FeedbackPresenter>();
    UIManager::Register<FuncUnlockPresenter>();
    UIManager::Register<GiftCodePresenter>();
    UIManager::Register<MailListPresenter>();
    UIManager::Register<MailPresenter>();
    UIManager::Register<SetLanguagePresenter>();
    UIManager::Register<SettingsPresenter>();
    UIManager::Register<VersionPreviewPresenter>();
    UIManager::Register<VersionUpdatePresenter>();

    // The id has to match the one in MailManager::NotifyChanged, which refreshes this entry
    // whenever the mailbox changes. With another id the red dot would no longer follow the mails.
    CityEntries::Register({.Id = "Mail",
                           .List = ECityListType::RightTop,
                           .Open = [](engine::Args) { ShowWindow<MailListPresenter>(); },
                           .HasRedDot = [] { return MailManager::Ins().CheckRedDot(); }});
    // The red dot is asked of SettingManager at the time of the call, so no state is kept here
    // that could become outdated.
    CityEntries::Register({.Id = "Setting",
                           .List = ECityListType::RightTop,
                           .Open = [](engine::Args) { ShowWindow<SettingsPresenter>(); },
                           .HasRedDot = [] { return SettingManager::Ins().CheckSettingBtnState(); }});
}

}   // namespace game
