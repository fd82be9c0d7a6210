#pragma once

#include "data/blocks/MailData.h"
#include "engine/core/event/Hooks.h"
#include "engine/core/task/Task.h"
#include "framework/manager/BaseManager.h"
#include "net/MailService.h"

#include <optional>
#include <string>
#include <vector>

namespace game {

// The player's mailbox: the server's mails, which are fetched on each entry to the city, and local mails, which the
// game writes itself from rows of Email.csv and keeps in MailData.
class MailManager final : public BaseManager<MailManager> {
public:
    static constexpr int UnknownMail = 104, TakenMail = 105;   // MailStatus::fail_reason

    static bool HasItemsToTake(const Mail& mail) { return mail.status != Mail::Taken && !mail.items.empty(); }

    void EnterScene(BaseScene* scene) override;

    // Of overlapping refreshes only the newest takes effect. If the server fails, only the local mails are listed.
    engine::Task<> RefreshMailList();
    std::vector<Mail> GetUnexpiredMails() const;   // oldest first

    // Marks a mail as taken; the caller grants its items in the same frame. It succeeds once per mail. Returns nothing
    // if the server didn't answer. The mail can then be claimed again, also after the game was ended meanwhile.
    engine::Task<std::optional<MailStatus>> AwardMail(std::string uniqueId);
    // The list changes with the next refresh.
    engine::Task<> DelMail(std::vector<std::string> uniqueIds);

    void AddSeenMail(const std::string& uniqueId);
    bool IsMailSeen(const std::string& uniqueId) const;
    bool NeedsAttention(const Mail& mail) const { return !IsMailSeen(mail.unique_id) || HasItemsToTake(mail); }
    bool CheckRedDot() const;

    // Writes a mail in the current language. It is listed from the next refresh on. An unknown row does nothing.
    void CreateLocalMailFromID(int mailID, std::vector<Mail::Item> items, const std::vector<std::string>& args = {});
    void CreateLocalMail(Mail mail);   // gives it a new unique_id
    // Translates a mail between players when it arrives, and leaves all others as they are.
    static void ProcessLocalMail(Mail& mail);

    engine::HookList Changed;   // the list, or the state of a mail

    // Nothing in the game calls these yet.

    // Sends a mail with two arguments to another player, who reads it in his own language.
    engine::Task<> CreateOnlineMailFromID(std::string frid, int mailID, std::vector<Mail::Item> items,
                                          std::vector<std::string> args);
    void SendLimitNetMail();

private:
    void MarkTaken(const std::string& uniqueId);
    void NotifyChanged();

    std::vector<Mail> _mails;   // as of the last refresh. MailData decides which of them were taken
    int _refreshCount = 0;
    engine::Life _life;
};

}   // namespace game
