#include "server/GiftCodes.h"

#include <set>
#include <stdexcept>

namespace server {
namespace {

constexpr int unknown = 70002;   // the game has a text for it

std::string CodeName(const std::string& code) { return "gift/" + code; }

}   // namespace

std::string RedeemGiftCode(Store::Texts& texts, const Request& request, World&) {
    const std::string& code = request.Text("code");
    const bool isName = !code.empty() && code.size() <= 64 && code.find_first_of(std::string("/\0", 2)) == code.npos;
    const std::optional<std::string> items = isName ? texts.Get(CodeName(code)) : std::nullopt;
    if (!items) throw Refusal(unknown, "there is no such code");
    return engine::JsonWriter().BeginObject().Key("items").WriteReady(*items).EndObject().Take();
}

void SetGiftCode(Store::Texts& texts, const std::string& code, const std::vector<Item>& items) {
    std::set<int> ids;
    for (const auto& [id, count] : items)
        if (!ids.insert(id).second) throw std::invalid_argument("item " + std::to_string(id) + " is listed twice");
    texts.Write(CodeName(code), items);
}

}   // namespace server
