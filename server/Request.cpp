#include "server/Request.h"

#include "engine/storage/Files.h"
#include "engine/text/Parse.h"

namespace server {

const std::string& Request::Text(const std::string& field) const {
    const auto found = Fields.find(field);
    if (found == Fields.end()) throw BadRequest(400, field + " is missing");
    return found->second;
}

int64_t Request::Number(const std::string& field) const {
    const std::optional<int64_t> number = engine::ParseInt64(Text(field));
    if (!number) throw BadRequest(400, field + " is not a whole number");
    return *number;
}

double Request::Fraction(const std::string& field) const {
    const std::optional<double> number = engine::ParseDouble(Text(field));
    if (!number) throw BadRequest(400, field + " is not a number");
    return *number;
}

const std::string& Request::Player() const {
    const std::string& name = Text("uid");
    CheckPlayer(name);
    return name;
}

void CheckPlayer(const std::string& name) {
    if (!engine::IsSafeFolderName(name) || name.size() > 64) throw BadRequest(400, "this is not a player id");
}

}   // namespace server
