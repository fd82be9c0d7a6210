#include "data/blocks/MailData.h"

#include "data/record/DBNameConfig.h"
#include "engine/json/Json.h"

namespace game {

MailData::MailData() : DataBlock(DBNameConfig::MailDBName, 1) {}

// At first only the ids of open claims were stored. The server still lists those mails.
bool MailData::OnCompatible(const engine::Json& stored, int) {
    for (const auto& id : engine::Get<std::vector<std::string>>(stored, "OpenClaims")) {
        Mail& claimed = Mails.Edit().emplace_back();
        claimed.unique_id = id;
        claimed.status = Mail::NotTaken;
        claimed.IsOnline = true;
    }
    return true;
}

}   // namespace game
