#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <string>
#include <vector>

namespace game {

struct Mail {
    static constexpr int NotTaken = 1, Taken = 2;

    struct Item {
        int item_id = 0;
        int item_num = 0;
    };

    std::string mail_id;     // of its template, or of the server
    std::string unique_id;   // of this one
    std::string cap;
    std::string txt;
    std::vector<Item> items;
    bool can_del = false;
    int ts = 0;         // when it was sent, in seconds
    int valid_ts = 0;   // until when it is shown
    int status = 0;     // whether its items were taken
    bool forever = false;
    bool IsOnline = false;   // came from the server

    bool operator==(const Mail& other) const { return unique_id == other.unique_id; }
};
RECORD(Mail::Item, item_id, item_num)
RECORD(Mail, mail_id, unique_id, cap, txt, items, can_del, ts, valid_ts, status, forever, IsOnline)

class MailData : public DataBlock {
public:
    MailData();
    // The game's own mails, and each mail of the server that the player has begun to claim. Their status tells whether
    // the items were granted. The server marks a mail as taken before that.
    Property<std::vector<Mail>> Mails{this, "Mails"};

    bool OnCompatible(const engine::Json& stored, int oldVer) override;
};

}   // namespace game
