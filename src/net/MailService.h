#pragma once

#include "data/blocks/MailData.h"
#include "net/ServiceBase.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

// The resulting status of one mail.
struct MailStatus {
    std::string unique_id;
    bool status = false;   // done
    int fail_reason = 0;
};
RECORD(MailStatus, unique_id, status, fail_reason)

// A mail that the game writes itself and the server delivers.
struct LocalMail {
    int ts = 0;         // now, in seconds
    int valid_ts = 0;   // until when it is shown
    std::string cap;    // the receiver's game translates both
    std::string txt;
    std::vector<Mail::Item> items;
    bool canDel = false;
};

// Mails that the server keeps. Failures are logged; there is no result then.
class MailService : public ServiceBase {
public:
    // In a language such as "zh-Hant".
    engine::Task<std::optional<std::vector<Mail>>> GetMails(std::string language);
    // Marks their items as taken. The game grants the items.
    engine::Task<std::optional<std::vector<MailStatus>>> AwardMail(std::vector<std::string> uniqueIdList);
    engine::Task<std::optional<std::vector<MailStatus>>> DelMail(std::vector<std::string> uniqueIdList);

    // Nothing in the game calls these yet.

    // Returns false when the server did not take it.
    engine::Task<bool> SendLocalMail(std::string frid, LocalMail mail);

private:
    engine::Task<std::optional<std::vector<MailStatus>>> Change(std::string path, std::vector<std::string> ids);
};

}   // namespace game
