#include "server/Feedback.h"

namespace server {
namespace {

constexpr const char* listName = "feedback";
constexpr size_t mostKept = 1000;

}   // namespace

std::string TakeFeedback(Store::Texts& texts, const Request& request, World&) {
    std::vector<Feedback> all = ReadFeedback(texts);
    const Feedback fresh{request.Player(), request.Now(), request.Text("connect_us"), request.Text("connect_email")};
    const auto isAskedAgain = [&](const Feedback& known) {
        return known.Player == fresh.Player && known.Text == fresh.Text;
    };
    if (!all.empty() && isAskedAgain(all.back())) return "{}";
    if (all.size() == mostKept) all.erase(all.begin());
    all.push_back(fresh);
    texts.Write(listName, all);
    return "{}";
}

std::vector<Feedback> ReadFeedback(const Store::Texts& texts) { return texts.Read<std::vector<Feedback>>(listName); }

}   // namespace server
