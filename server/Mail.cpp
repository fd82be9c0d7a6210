#include "server/Mail.h"

namespace server {

std::string GetMails(Store::Texts&, const Request&) { return R"({"mail_list":[]})"; }

}   // namespace server
