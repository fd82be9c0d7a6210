/*
 * Asks the server about one code and reads the rewards from "items"; a reply without that array
 * throws as well.
 */
#include "net/GiftCodeService.h"

#include "net/ReplyData.h"

namespace game {

engine::Task<std::vector<Mail::Item>> GiftCodeService::Verify(std::string code) {
    const ServicePars pars{{"code", code}};
    const std::string data = co_await Get("/giftCode/verify", pars);
    co_return ReplyData(data).Get<std::vector<Mail::Item>>("items");
}

}   // namespace game
