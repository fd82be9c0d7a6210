/*
 * Posts both texts as form fields; the reply's data is dropped and failures reach the caller.
 */
#include "net/FeedbackService.h"

namespace game {

engine::Task<> FeedbackService::Report(std::string content, std::string email) {
    const ServicePars pars{{"connect_us", content}, {"connect_email", email}};
    co_await Post("/Feedback/report", pars);
}

}   // namespace game
