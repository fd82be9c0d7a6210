/*
 * Merges the server's mails with those stored in MailData, and carries out claims so that an
 * interrupted one can be finished later. RefreshMailList builds _mails, which the other methods
 * and the windows read. MailData holds local mails and those online mails whose claim was begun:
 * AwardMail stores such a mail before it asks the server, and its stored status then outweighs the
 * server's. NotifyChanged tells the red dot and the open windows about a new state.
 */
#include "features/system/mail/MailManager.h"

#include "data/player/PlayerDB.h"
#include "data/player/SettingManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/collection/StableSort.h"
#include "engine/math/Random.h"
#include "engine/text/Date.h"
#include "framework/language/Text.h"
#include "framework/scene/BaseScene.h"
#include "framework/table/Rows.h"
#include "net/ServiceManager.h"
#include "tables/EmailCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <tuple>

namespace game {

using engine::Task;

namespace {

constexpr std::string_view playerMailId = "676a81c3e1cd7e6a300ddf55";   // the server's id of mails between players
constexpr char playerMailSplit = '|';
constexpr int limitNetMailId = 10000;

MailService& Service() { return *ServiceManager::Ins().GetService<MailService>(); }

std::vector<Mail>& EditLocalMails() { return GetData<MailData>().Mails.Edit(); }

int Now() { return int(CommonTools::GetUtcTimeStamp()); }

// Returns a pointer into the vector, or null. Adding or erasing mails can invalidate it.
template <class Mails>
auto* Find(Mails& mails, const std::string& uniqueId) {
    const auto found = std::ranges::find(mails, uniqueId, &Mail::unique_id);
    return found == mails.end() ? nullptr : &*found;
}

const Mail* FindStored(const std::string& uniqueId) { return Find(GetData<MailData>().Mails.Get(), uniqueId); }

// A stored mail of the server that was claimed but not granted yet. It doesn't expire.
bool IsOpenClaim(const Mail& stored) { return stored.IsOnline && MailManager::HasItemsToTake(stored); }

int EndOf(const EmailCfg& row, int sentAt) {
    // Calculated in 64 bits and capped: a ShowTime of 30000 days is 2592000000 seconds, which is
    // too much for an int.
    const int64_t end = sentAt + int64_t{row.ShowTime} * engine::SecondsPerDay;
    return int(std::min<int64_t>(end, std::numeric_limits<int>::max()));
}

bool IsExpired(const Mail& mail) { return !mail.forever && mail.valid_ts <= Now(); }

// If the text has a placeholder without an argument, it is returned unchanged.
std::string BodyOf(std::string_view key, std::span<const std::string> args) {
    const std::string text = Text(key);
    if (args.empty()) return text;
    // Checks the placeholders before anything is formatted. With two arguments {1} passes, while
    // {2} makes the function return the raw text.
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1)) {
        size_t index = 0;
        // If no number follows the brace, index stays 0.
        std::from_chars(text.data() + at + 1, text.data() + text.size(), index);
        if (index < args.size()) continue;
        engine::Log(engine::LogLevel::Error, "邮件文本格式化错误: ", key, " has no argument ", index);
        return text;
    }
    const std::vector<engine::FormatArg> values(args.begin(), args.end());
    return engine::Format(text, std::span(values));
}

// Expired mails are only hidden at first, since the clock may be ahead only today.
bool IsGone(const Mail& stored) { return IsExpired(stored) && !IsOpenClaim(stored); }

void ForgetOldMails() {
    // With 33 such mails, the three that were stored first are erased. Mails that haven't expired
    // don't count, nor do open claims.
    constexpr int kept = 30;
    const std::vector<Mail>& mails = GetData<MailData>().Mails.Get();
    while (std::ranges::count_if(mails, IsGone) > kept) EditLocalMails().erase(std::ranges::find_if(mails, IsGone));
}

// Stores the mail before the server is asked, so that its items can still be granted if the game ends before the
// answer. If saving fails, the mail is claimed anyway.
void OpenClaim(const Mail& mail) {
    EditLocalMails().push_back(mail);
    std::ignore = LocalDataManager::Ins().WriteNow();
}

void CloseClaim(const std::string& uniqueId) {
    std::erase_if(EditLocalMails(), [&](const Mail& mail) { return mail.unique_id == uniqueId; });
}

std::vector<std::string> SplitPlayerMail(const std::string& text) {
    // Starts with one part, so a text without a separator comes back whole.
    std::vector<std::string> parts(1);
    for (const char letter : text) {
        if (letter == playerMailSplit)
            parts.emplace_back();
        else
            parts.back() += letter;
    }
    return parts;
}

}   // namespace

void MailManager::EnterScene(BaseScene* scene) {
    if (scene && scene->Type() == SceneType::SimScene) Spawn(_life, RefreshMailList());
}

Task<> MailManager::RefreshMailList() {
    // If another refresh starts while this one waits, the counter moves on and this one drops its
    // older answer.
    const int refresh = ++_refreshCount;
    std::optional<std::vector<Mail>> online = co_await Service().GetMails(SettingManager::Ins().GetLanguageEnum());
    if (refresh != _refreshCount) co_return;

    // If the request fails, the list starts empty and the stored mails are still added below.
    _mails = std::move(online).value_or(std::vector<Mail>());
    for (Mail& mail : _mails) {
        // Has to come before the mail is copied to the stored ones, so that the copy has the
        // finished text too.
        ProcessLocalMail(mail);
        mail.IsOnline = true;
        // The status on this device wins: a mail marked as taken here stays taken even if the
        // server still offers it. The rest of the stored copy is renewed from the server's.
        if (const Mail* stored = FindStored(mail.unique_id)) {
            mail.status = stored->status;
            *Find(EditLocalMails(), mail.unique_id) = mail;
        }
    }
    ForgetOldMails();
    // Adds the local mails, and begun claims that the server no longer lists.
    for (const Mail& stored : GetData<MailData>().Mails.Get())
        if (!IsGone(stored) && !Find(_mails, stored.unique_id)) _mails.push_back(stored);
    // Mails with the same time keep their order, the server's before the stored ones.
    engine::StableSortBy(_mails, [](const Mail& mail) { return mail.ts; });
    NotifyChanged();
}

std::vector<Mail> MailManager::GetUnexpiredMails() const {
    std::vector<Mail> mails = _mails;
    // Checked again on each call, since a mail can expire after the last refresh. One with a begun
    // claim stays, so that the claim can be finished.
    std::erase_if(mails, [](const Mail& mail) {
        const Mail* stored = FindStored(mail.unique_id);
        return IsExpired(mail) && !(stored && IsOpenClaim(*stored));
    });
    return mails;
}

// Grants nothing itself: a true status tells the caller that the claim succeeded, a false one
// carries the reason for the refusal, and nullopt means that the server gave no usable answer.
Task<std::optional<MailStatus>> MailManager::AwardMail(std::string uniqueId) {
    const Mail* mail = Find(_mails, uniqueId);
    if (!mail) co_return MailStatus{uniqueId, false, UnknownMail};
    if (mail->status == Mail::Taken) co_return MailStatus{uniqueId, false, TakenMail};

    if (mail->IsOnline) {
        const std::vector<std::string> ids{uniqueId};
        // A stored copy means that an earlier claim was begun and its outcome didn't arrive.
        const bool isRepeated = FindStored(uniqueId) != nullptr;
        if (!isRepeated) OpenClaim(*mail);
        // `mail` must not be used after this wait, because a refresh may have replaced _mails. The
        // stored mail is therefore looked up again below.
        const std::optional<std::vector<MailStatus>> reply = co_await Service().AwardMail(ids);
        // The stored copy stays, so the next attempt counts as a repetition.
        if (!reply || reply->empty()) co_return std::nullopt;
        // The server accepts a claim again. If it has forgotten the mail by now, it may have accepted the claim before.
        const Mail* claimed = FindStored(uniqueId);
        // Another call may have completed the same claim during the wait. Refusing here keeps the
        // items from being granted twice.
        if (claimed && claimed->status == Mail::Taken) co_return MailStatus{uniqueId, false, TakenMail};
        // Example: the first answer is lost and the server then drops the mail, so the second
        // attempt gets UnknownMail and still counts as a success. On a first attempt, the same
        // reason is a refusal.
        const bool isForgotten = isRepeated && claimed && reply->front().fail_reason == UnknownMail;
        if (!reply->front().status && !isForgotten) {
            // Without the stored copy, a later attempt is a first one again.
            CloseClaim(uniqueId);
            co_return reply->front();
        }
    }
    MarkTaken(uniqueId);
    co_return MailStatus{uniqueId, true, 0};
}

// Leaves _mails unchanged, so the caller has to refresh the list afterwards. The ids are taken by
// value because the coroutine needs them across its wait.
Task<> MailManager::DelMail(std::vector<std::string> uniqueIds) {
    const auto isChosen = [&](const Mail& mail) { return std::ranges::count(uniqueIds, mail.unique_id) > 0; };
    std::erase_if(EditLocalMails(), isChosen);
    std::vector<std::string> online;
    for (const Mail& mail : _mails)
        if (mail.IsOnline && isChosen(mail)) online.push_back(mail.unique_id);
    co_await Service().DelMail(online);
}

void MailManager::AddSeenMail(const std::string& uniqueId) {
    // A mail already seen causes no notification, which spares the windows a rebuild.
    if (IsMailSeen(uniqueId)) return;
    GetData<PlayerDB>().MailSeenList.Edit().Set(uniqueId, 0);
    NotifyChanged();
}

bool MailManager::IsMailSeen(const std::string& uniqueId) const {
    return GetData<PlayerDB>().MailSeenList->Has(uniqueId);
}

bool MailManager::CheckRedDot() const {
    return std::ranges::any_of(_mails, [this](const Mail& mail) { return NeedsAttention(mail); });
}

void MailManager::CreateLocalMailFromID(int mailID, std::vector<Mail::Item> items,
                                        const std::vector<std::string>& args) {
    const EmailCfg* row = FindRow<EmailCfg>(mailID);
    if (!row) return;
    Mail mail;
    mail.mail_id = std::to_string(row->ID);
    // Title and text are looked up now and stored as finished text.
    mail.cap = Text(row->Title);
    mail.txt = BodyOf(row->Text, args);
    mail.items = std::move(items);
    mail.can_del = row->CanDelete == 1;
    mail.ts = Now();
    mail.valid_ts = EndOf(*row, mail.ts);
    mail.status = Mail::NotTaken;
    mail.forever = row->IsForever == 1;
    CreateLocalMail(std::move(mail));
}

// Overrides the caller's id and origin. The mail is just stored; it joins _mails at the next
// refresh.
void MailManager::CreateLocalMail(Mail mail) {
    mail.unique_id = engine::NewGuid();
    mail.IsOnline = false;
    EditLocalMails().push_back(std::move(mail));
}

void MailManager::ProcessLocalMail(Mail& mail) {
    if (mail.mail_id != playerMailId) return;
    const std::vector<std::string> parts = SplitPlayerMail(mail.txt);
    // CreateOnlineMailFromID writes the text as "key|first|second". "k|A|5" gives the text of k
    // with the arguments A and 5. A text with fewer parts or no key is left as it came.
    if (parts.size() < 3 || parts[0].empty()) return;
    mail.cap = Text(mail.cap);
    mail.txt = BodyOf(parts[0], std::span(parts).subspan(1, 2));
}

Task<> MailManager::CreateOnlineMailFromID(std::string frid, int mailID, std::vector<Mail::Item> items,
                                           std::vector<std::string> args) {
    const EmailCfg* row = FindRow<EmailCfg>(mailID);
    if (!row) co_return;
    if (args.size() < 2) {
        engine::Log(engine::LogLevel::Error, "CreateOnlineMailFromID 邮件参数不足");
        co_return;
    }
    LocalMail mail;
    mail.ts = Now();
    mail.valid_ts = EndOf(*row, mail.ts);
    // Title and text are sent as keys, so that the receiving game looks them up itself in
    // ProcessLocalMail.
    mail.cap = row->Title;
    mail.txt = std::string(row->Text) + playerMailSplit + args[0] + playerMailSplit + args[1];
    mail.items = std::move(items);
    mail.canDel = true;
    co_await Service().SendLocalMail(frid, mail);
}

void MailManager::SendLimitNetMail() { CreateLocalMailFromID(limitNetMailId, {}); }

void MailManager::MarkTaken(const std::string& uniqueId) {
    // The stored copy must change as well, since the next refresh takes the status from there.
    for (std::vector<Mail>* mails : {&_mails, &EditLocalMails()})
        if (Mail* mail = Find(*mails, uniqueId)) mail->status = Mail::Taken;
    NotifyChanged();
}

void MailManager::NotifyChanged() {
    CityEntries::Refresh("Mail");
    Changed.Call();
}

}   // namespace game
