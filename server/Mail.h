#pragma once

#include "server/Request.h"
#include "server/World.h"

#include <string>
#include <vector>

// The players' mailboxes.
namespace server {

std::string GetMails(Store::Texts& texts, const Request& request, World& world);
// The game grants the items; the server only marks them as taken.
std::string AwardMails(Store::Texts& texts, const Request& request, World& world);
std::string DeleteMails(Store::Texts& texts, const Request& request, World& world);
// From one player to another, written by the game.
std::string SendPlayerMail(Store::Texts& texts, const Request& request, World& world);

struct Item {
    int item_id = 0;
    int item_num = 0;
};
RECORD(Item, item_id, item_num)

struct Mail {
    std::string mail_id;     // kind
    std::string unique_id;   // of this one
    std::string cap;
    std::string txt;
    std::vector<Item> items;
    bool can_del = true;
    int64_t ts = 0;         // when it was sent
    int64_t valid_ts = 0;   // when it expires
    int status = 1;         // 2: the items were taken
    bool forever = false;
};
RECORD(Mail, mail_id, unique_id, cap, txt, items, can_del, ts, valid_ts, status, forever)

// Does nothing if the mailbox already had a mail with this unique_id.
void PutIntoMailbox(Store::Texts& texts, const std::string& player, Mail mail);

}   // namespace server
