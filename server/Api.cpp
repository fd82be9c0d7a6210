#include "server/Api.h"

#include "engine/crypto/Digest.h"
#include "server/ChessLadder.h"
#include "server/Feedback.h"
#include "server/GiftCodes.h"
#include "server/Mail.h"
#include "server/Opponents.h"
#include "server/StartConfig.h"

#include <algorithm>

namespace server {
namespace {

using engine::JsonWriter;

struct Call {
    std::string_view method, path;
    std::string (*answer)(Store::Texts& texts, const Request& request, World& world);   // returns "data" as JSON
};

constexpr Call calls[] = {
    {"GET", "/api/config/sys_init", GetStartConfig},
    {"GET", "/api/battle/matching", FindOpponent},
    {"GET", "/api/auto_chess/matching", FindChessOpponents},
    {"GET", "/api/auto_chess/get_area", GetArea},
    {"POST", "/api/auto_chess/set_area", SetArea},
    {"POST", "/api/auto_chess/upd", AddChessPoints},
    {"GET", "/api/auto_chess/list", GetChessBoards},
    {"GET", "/api/mail/get", GetMails},
    {"POST", "/api/mail/award", AwardMails},
    {"POST", "/api/mail/del", DeleteMails},
    {"POST", "/api/mail/send_local_mail", SendPlayerMail},
    {"GET", "/api/giftCode/verify", RedeemGiftCode},
    {"POST", "/api/Feedback/report", TakeFeedback},
};

std::string Reply(std::string_view status, std::string_view data) {
    return JsonWriter().BeginObject().Key("status").Write(status).Key("data").WriteReady(data).EndObject().Take();
}

std::string Fail(const Refusal& refusal) {
    JsonWriter data;
    data.BeginObject().Key("error_code").Write(refusal.Code).Key("error").Write(refusal.what()).EndObject();
    return Reply("fail", data.Take());
}

}   // namespace

std::string Api::Answer(const Request& request) {
    const auto* call = std::ranges::find_if(
        calls, [&](const Call& c) { return c.method == request.Method && c.path == request.Path; });
    if (call == std::end(calls)) throw BadRequest(404, "there is no " + request.Path);
    CheckSignature(request);
    try {
        std::string data;
        _store.Run([&](Store::Texts& texts) { data = call->answer(texts, request, _world); });
        return Reply("success", data);
    } catch (const Refusal& refusal) {
        return Fail(refusal);
    }
}

// All fields but the signature, sorted by name.
void Api::CheckSignature(const Request& request) const {
    std::string text;
    for (const auto& [name, value] : request.Fields) {
        if (name == "sign") continue;
        if (!text.empty()) text += '&';
        text += name + '=' + value;
    }
    if (request.Text("sign") != engine::Md5(engine::Md5(text) + _appKey))
        throw BadRequest(403, "the signature is wrong");
}

}   // namespace server
