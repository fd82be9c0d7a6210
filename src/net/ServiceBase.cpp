/*
 * Turns a path and a list of fields into a signed request, sends it with retries, and unwraps the
 * server's reply. Get and Post add the common fields and the signature, then hand over to Request,
 * which waits for SendAndLog and lets DataOf choose between returning the data and throwing.
 * Download shares the retries and the cancelling, but neither signs nor unwraps. Each request
 * replaces _cancelGet, so Stop reaches only the one begun last.
 */
#include "net/ServiceBase.h"

#include "data/save/SaveParams.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/net/Http.h"
#include "framework/ZaveDedi.h"
#include "net/HotFixManager.h"
#include "net/ServiceConstant.h"
#include "net/ServiceErrors.h"
#include "net/SignUtils.h"

#include <stdexcept>

namespace game {
namespace {

using engine::HttpFields;
using engine::HttpRequest;
using engine::HttpResult;
using engine::Json;
using engine::Task;

constexpr const char* success = "success";
constexpr const char* refusal = "fail";

// An empty text becomes a value without text, which WithValue leaves out of the request.
ServiceValue Known(const std::string& text) { return text.empty() ? ServiceValue() : ServiceValue(text); }

HttpFields WithValue(const ServicePars& pars) {
    HttpFields fields;
    for (const auto& [name, value] : pars)
        if (value.Text()) fields.emplace_back(name, *value.Text());
    return fields;
}

// The host has no "/" at its end and the path begins with one, so "/mail/get" becomes
// "/api/mail/get" behind the host.
std::string AddressOf(const std::string& path) { return ServiceConstant::Host() + "/api" + path; }

// The worst case is four attempts of 6 seconds with three pauses of 2 between them: 24 + 6 = 30
// seconds.
HttpRequest WithPatience(HttpRequest request) {
    request.limitSeconds = ServiceBase::ID_REQUEST_TIMEOUT;
    request.retries = 3;
    request.pauseSeconds = 2;
    return request;
}

// Number 2 is logged as "Retry #1", since the first attempt is no retry.
void LogRetry(int number, int status, const std::string& error) {
    engine::Log(engine::LogLevel::Log, "Retry #", number - 1, " Status ", status, " Error: ", error);
}

// QA builds log each exchange. Fields and replies hold ids, signatures and gift codes, so only their sizes are logged.
Task<HttpResult> SendAndLog(HttpRequest request) {
    if (ServiceConstant::CurrentEnvironment() != APIEnvironment::QA) co_return co_await Send(std::move(request));
    // The query holds the fields and the signature, so the address is cut at "?"; without one,
    // find gives npos and the whole address stays. The text is built now because the request is
    // moved away below.
    const std::string what = request.method + " " + request.address.substr(0, request.address.find('?'));
    engine::Log(engine::LogLevel::Log, "request: ", what, ", ", request.body.size(), " bytes");
    HttpResult result = co_await Send(std::move(request));
    engine::Log(engine::LogLevel::Log, "reply: ", what, ", status ", result.status, ", ", result.body.size(), " bytes");
    co_return result;
}

// Returns a reference into object, which must outlive it. A field that is present but null is
// accepted.
const Json& Field(const Json& object, const char* name) {
    if (!object.is_object() || !object.contains(name))
        throw NetworkException(std::string("the reply has no \"") + name + "\"");
    return object.at(name);
}

// Both fields are required, whatever the status. {"status":"success","data":{"area":3}} gives
// {"area":3}; "fail" with error_code 1 throws a ServerException with that code, which
// MatchServerData tells apart. Any other status is a format error.
std::string DataOf(const std::string& reply) {
    const std::optional<Json> envelope = engine::ParseJson(reply);
    if (!envelope) throw NetworkException("the reply is no JSON");
    const Json& status = Field(*envelope, "status");
    const Json& data = Field(*envelope, "data");
    if (status == success) return engine::ToJsonText(data);
    if (status != refusal) throw DataFormatException(reply);
    throw ServerException(engine::FromJson<int>(Field(data, "error_code")),
                          engine::FromJson<std::string>(Field(data, "error")));
}

}   // namespace

// A name that the caller has already used is a mistake in the calling code, so it throws
// invalid_argument and not one of the network exceptions.
ServicePars ServiceBase::AddCommonParams(ServicePars pars) {
    const SaveParams& run = SaveParams::Ins();
    for (const auto& [name, value] :
         {std::pair("uid", &ZaveDedi::UID()), {"dev", &ZaveDedi::DevID()}, {"v", &run.AppVer}, {"os", &ZaveDedi::OS()}})
        if (!pars.Add(name, Known(*value)))
            throw std::invalid_argument(std::string("a request has a field of its own named ") + name);
    return pars;
}

// This is no coroutine: a LimitNetException or a clash of names is thrown by the call itself,
// before there is a task to await.
Task<std::string> ServiceBase::Get(std::string path, ServicePars pars) {
    if (HotFixManager::IsLimitNet()) throw LimitNetException();
    const ServicePars all = AddCommonParams(std::move(pars));
    HttpFields fields = WithValue(all);
    // The signature covers the full list, including fields without a value that are not sent. It
    // goes first here and last in Post.
    fields.insert(fields.begin(), {"sign", SignUtils::GetSign(all)});
    return Request(engine::Get(AddressOf(path) + "?" + engine::EncodeFields(fields)));
}

Task<std::string> ServiceBase::Post(std::string path, ServicePars pars) {
    if (HotFixManager::IsLimitNet()) throw LimitNetException();
    const ServicePars all = AddCommonParams(std::move(pars));
    HttpFields fields = WithValue(all);
    fields.emplace_back("sign", SignUtils::GetSign(all));
    return Request(engine::PostForm(AddressOf(path), fields));
}

Task<std::string> ServiceBase::Request(HttpRequest request) {
    // A fresh source, because one that Stop has cancelled would end this request at once.
    _cancelGet = engine::CancelSource();
    request = WithPatience(std::move(request));
    request.beforeRetry = LogRetry;
    const HttpResult result = co_await WithToken(SendAndLog(std::move(request)), _cancelGet);
    // Failures of the transfer end here, so DataOf sees only bodies of successful exchanges.
    if (!result.IsOk()) throw NetworkException(result.error);
    co_return DataOf(result.body);
}

// Does not ask IsLimitNet and sends no user fields. The file goes to path and its content is not
// examined, so the caller has to check it, as the table pack's digest check does.
Task<> ServiceBase::Download(std::string url, std::filesystem::path path) {
    _cancelGet = engine::CancelSource();
    HttpRequest request = WithPatience(engine::Download(std::move(url), std::move(path)));
    const HttpResult result = co_await WithToken(SendAndLog(std::move(request)), _cancelGet);
    if (!result.IsOk()) throw NetworkException(result.error);
}

}   // namespace game
