/*
 * Builds samples of the settings, mail, feedback and other system windows. Small functions write
 * the player, setting or mail data and return the arguments, while OpenSharePanel and
 * WriteFeedback change a window that is already open. Nothing here undoes those writes, so the
 * order of the list matters where two samples need different data.
 */
#include "data/player/PlayerDB.h"
#include "data/player/SettingManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/TextInput.h"
#include "features/system/mail/MailManager.h"
#include "features/system/settings/FeedbackWindow.h"
#include "features/system/settings/SettingsWindow.h"
#include "framework/ui/WindowKit.h"
#include "tools/windows/WindowSamples.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

Args Nothing() { return {}; }

Args FullMailbox() {
    MailManager& mails = MailManager::Ins();
    // Sent first, because back() below needs at least one mail in the list.
    mails.SendLimitNetMail();
    mails.AddSeenMail(GetData<MailData>().Mails->back().unique_id);
    for (int i = 0; i < 3; ++i) mails.CreateLocalMailFromID(10000, {{100001, 500}});
    // By now the last mail is one of the three local ones, so the list shows seen and unseen mails
    // of both origins.
    mails.AddSeenMail(GetData<MailData>().Mails->back().unique_id);
    // The refresh is not waited for; the arguments are returned at once.
    Detach(mails.RefreshMailList());
    return {};
}

Args Letter(std::vector<Mail::Item> items, int status) {
    MailManager::Ins().CreateLocalMailFromID(10000, std::move(items));
    // A copy: the status changes only in the mail passed to the window, and the stored one keeps
    // its own. Reading back() relies on the mail just created being the last in the list.
    Mail mail = GetData<MailData>().Mails->back();
    mail.status = status;
    return {mail};
}

Args MusicOff() {
    SettingManager::Ins().SetBgmActive(false);
    return {};
}

Args RenamedBefore() {
    GetData<PlayerDB>().ChangeNameTimes = 1;
    return {};
}

Args AfterUpdate() {
    GetData<PlayerDB>().NewPlayerVersion = "0.0";
    return {};
}

void OpenSharePanel() { GetWindow<SettingsPresenter>()->View().Part("ShareFriend").SetVisible(true); }

// The stars go through the presenter, as a click would, but the text is set directly on the input
// control.
void WriteFeedback() {
    auto* window = GetWindow<FeedbackPresenter>();
    window->StarClick(4);
    window->View().Part<engine::TextInput>("action/title_feedback").SetText(Text("fan_page_2"));
}

}   // namespace

// "free" stands before "paid" and "empty" before "full", because RenamedBefore and FullMailbox
// leave their changes behind.
std::vector<WindowSample> SystemSamples() {
    return {{"Settings", "music_off", MusicOff},
            {"Settings", "share", Nothing, false, OpenSharePanel},
            {"SetLanguage", "list", Nothing},
            {"ChangeName", "free", Nothing},
            {"ChangeName", "paid", RenamedBefore},
            {"MailList", "empty", Nothing},
            {"MailList", "full", FullMailbox},
            {"Mail", "gift",
             [] {
                 return Letter({{100001, 500}, {100002, 20}, {100130, 1}}, 1);
             }},
            {"Mail", "taken",
             [] {
                 return Letter({{100001, 500}}, Mail::Taken);
             }},
            {"GiftCode", "empty", Nothing},
            {"Feedback", "written", Nothing, false, WriteFeedback},
            {"Facebook", "first", Nothing},
            {"Announcement", "update", AfterUpdate},
            {"VersionPreview", "gift", Nothing},
            {"VersionUpdate", "forced", Nothing},
            {"FuncUnlock", "check_in", [] { return Args{std::string("CheckIn7")}; }}};
}

}   // namespace tools
