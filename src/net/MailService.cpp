/*
 * Fetches, awards, deletes and sends mails, each with a single server request, and turns
 * exceptions into an empty or false result. AwardMail and DelMail differ only in their path and
 * share Change, which sends the ids and reads back a list of statuses. No mails are kept here, so
 * those statuses are all that a caller learns of a change.
 */
#include "net/MailService.h"

#include "engine/core/Log.h"
#include "net/NetHooks.h"
#include "net/ReplyData.h"
#include "net/ServiceErrors.h"

#include <fmt/ranges.h>

namespace game {
namespace {

using engine::Log;
using engine::LogLevel;
using engine::Task;

}   // namespace

// An empty mailbox gives an empty list, while a failed request or a reply without "mail_list"
// gives nullopt. Callers must keep the two apart.
Task<std::optional<std::vector<Mail>>> MailService::GetMails(std::string language) {
    try {
        const ServicePars pars{{"language", language}};
        const std::string data = co_await Get("/mail/get", pars);
        co_return ReplyData(data).Get<std::vector<Mail>>("mail_list");
    } catch (const std::exception& error) {
        Log(LogLevel::Warning, error.what());
        co_return std::nullopt;
    }
}

Task<std::optional<std::vector<MailStatus>>> MailService::AwardMail(std::vector<std::string> uniqueIdList) {
    return Change("/mail/award", std::move(uniqueIdList));
}
Task<std::optional<std::vector<MailStatus>>> MailService::DelMail(std::vector<std::string> uniqueIdList) {
    return Change("/mail/del", std::move(uniqueIdList));
}

Task<std::optional<std::vector<MailStatus>>> MailService::Change(std::string path, std::vector<std::string> ids) {
    try {
        // All ids travel in one field: "a" and "b" become "a,b".
        const ServicePars pars{{"unique_id_list", fmt::format("{}", fmt::join(ids, ","))}};
        const std::string data = co_await Post(path, pars);
        co_return ReplyData(data).Get<std::vector<MailStatus>>("mail_status");
    } catch (const std::exception& error) {
        Log(LogLevel::Error, error.what());
        co_return std::nullopt;
    }
}

Task<bool> MailService::SendLocalMail(std::string frid, LocalMail mail) {
    const ServicePars pars{{"aim_frid", frid},     {"ts", mail.ts},   {"validTS", mail.valid_ts},
                           {"cap", mail.cap},      {"txt", mail.txt}, {"items", engine::ToJsonText(mail.items)},
                           {"canDel", mail.canDel}};
    try {
        co_await Post("/mail/send_local_mail", pars);
        co_return true;
    } catch (const ServerException& error) {
        // A refusal by the server is caught first and only logged. Other failures go to the next
        // handler, which also shows the player a network tip.
        Log(LogLevel::Warning, error.what());
    } catch (const std::exception& error) {
        NetHooks::Ins().ShowTip("NETWORK_PROMPT_NET_ERROR");
        Log(LogLevel::Warning, error.what());
    }
    co_return false;
}

}   // namespace game
