#include "server/Mail.h"

#include "engine/crypto/Digest.h"
#include "engine/json/Json.h"
#include "server/Players.h"

#include <algorithm>
#include <sstream>

namespace server {
namespace {

using engine::JsonWriter;

constexpr const char* fromPlayer = "676a81c3e1cd7e6a300ddf55";   // the receiver's game translates these
constexpr int taken = 2;
constexpr int unknownMail = 104;
constexpr int nobody = 3;

// Deleted mails are kept until they expire, because the game may retry a request that got no answer.
struct Mailbox {
    std::vector<Mail> Mails;
    std::vector<Mail> Deleted;
};
RECORD(Mailbox, Mails, Deleted)

struct MailStatus {
    std::string unique_id;
    bool status = false;
    int fail_reason = 0;
};
RECORD(MailStatus, unique_id, status, fail_reason)

std::string BoxName(const std::string& player) { return "mail/" + player; }

auto IsExpired(const Request& request) {
    return [now = request.Now()](const Mail& mail) { return !mail.forever && mail.valid_ts <= now; };
}

// Expired mails are only hidden at first, since the clock may be ahead only today. Returns whether it removed one.
bool ForgetOldMails(std::vector<Mail>& mails, const Request& request) {
    constexpr int kept = 30;
    const size_t count = mails.size();
    while (std::ranges::count_if(mails, IsExpired(request)) > kept)
        mails.erase(std::ranges::find_if(mails, IsExpired(request)));
    return mails.size() < count;
}

Mail* Find(std::vector<Mail>& mails, const std::string& id) {
    const auto found = std::ranges::find(mails, id, &Mail::unique_id);
    return found == mails.end() ? nullptr : &*found;
}

// `change` returns false for an unknown mail.
template <class Change>
std::string ChangeMails(Store::Texts& texts, const Request& request, Change change) {
    auto box = texts.Read<Mailbox>(BoxName(request.Player()));
    std::erase_if(box.Deleted, IsExpired(request));
    std::vector<MailStatus> results;
    std::istringstream ids(request.Text("unique_id_list"));
    for (std::string id; std::getline(ids, id, ',');) {
        const bool isKnown = change(box, id);
        results.push_back({id, isKnown, isKnown ? 0 : unknownMail});
    }
    texts.Write(BoxName(request.Player()), box);
    return JsonWriter().BeginObject().Key("mail_status").Write(results).EndObject().Take();
}

}   // namespace

std::string GetMails(Store::Texts& texts, const Request& request, World&) {
    auto box = texts.Read<Mailbox>(BoxName(request.Player()));
    if (ForgetOldMails(box.Mails, request)) texts.Write(BoxName(request.Player()), box);
    std::erase_if(box.Mails, IsExpired(request));
    return JsonWriter().BeginObject().Key("mail_list").Write(box.Mails).EndObject().Take();
}

std::string AwardMails(Store::Texts& texts, const Request& request, World&) {
    return ChangeMails(texts, request, [](Mailbox& box, const std::string& id) {
        Mail* mail = Find(box.Mails, id);
        if (mail) mail->status = taken;
        return mail != nullptr;
    });
}

std::string DeleteMails(Store::Texts& texts, const Request& request, World&) {
    return ChangeMails(texts, request, [](Mailbox& box, const std::string& id) {
        if (const Mail* mail = Find(box.Mails, id)) {
            box.Deleted.push_back(*mail);
            box.Mails.erase(box.Mails.begin() + (mail - box.Mails.data()));
        }
        return Find(box.Deleted, id) != nullptr;
    });
}

std::string SendPlayerMail(Store::Texts& texts, const Request& request, World&) {
    const std::string& receiver = request.Text("aim_frid");
    CheckPlayer(receiver);
    if (!ReadCards(texts).Find(receiver)) throw Refusal(nobody, "there is no such player");
    const auto items = engine::FromJsonText<std::vector<Item>>(request.Text("items"));
    const auto isNone = [](const Item& item) { return item.item_num < 1; };
    if (!items || std::ranges::any_of(*items, isNone)) throw BadRequest(400, "items is not a list of gifts");

    Mail mail;
    mail.mail_id = fromPlayer;
    mail.cap = request.Text("cap");
    mail.txt = request.Text("txt");
    mail.items = *items;
    mail.can_del = request.Text("canDel") == "True";
    mail.ts = request.Number("ts");
    mail.valid_ts = request.Number("validTS");
    // A mail that is sent again gets the same id.
    mail.unique_id = engine::Md5(request.Player() + "\n" + engine::ToJsonText(mail));
    PutIntoMailbox(texts, receiver, std::move(mail));
    return "{}";
}

void PutIntoMailbox(Store::Texts& texts, const std::string& player, Mail mail) {
    auto box = texts.Read<Mailbox>(BoxName(player));
    if (Find(box.Mails, mail.unique_id) || Find(box.Deleted, mail.unique_id)) return;
    box.Mails.push_back(std::move(mail));
    texts.Write(BoxName(player), box);
}

}   // namespace server
