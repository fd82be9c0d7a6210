#include "server/GiftCodes.h"

#include <set>
#include <stdexcept>

namespace server {
namespace {

constexpr int unknown = 70002;   // the game has a text for it

std::string CodeName(const std::string& code) { return "gift/" + code; }

bool IsCode(const std::string& code) {
    return !code.empty() && code.size() <= 64 && code.find_first_of(std::string("/\0", 2)) == code.npos;
}

}   // namespace

std::string RedeemGiftCode(Store::Texts& texts, const Request& request, World&) {
    const std::string& code = request.Text("code");
    const std::optional<std::string> items = IsCode(code) ? texts.Get(CodeName(code)) : std::nullopt;
    if (!items) throw Refusal(unknown, "there is no such code");
    return engine::JsonWriter().BeginObject().Key("items").WriteReady(*items).EndObject().Take();
}

void SetGiftCode(Store::Texts& texts, const std::string& code, const std::vector<Item>& items) {
    if (!IsCode(code)) throw std::invalid_argument("a code has 1 to 64 bytes, and no \"/\"");
    if (items.empty()) throw std::invalid_argument("a gift code needs an item");
    std::set<int> ids;
    for (const auto& [id, count] : items)
        if (!ids.insert(id).second) throw std::invalid_argument("item " + std::to_string(id) + " is listed twice");
    texts.Write(CodeName(code), items);
}

}   // namespace server
