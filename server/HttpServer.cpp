#include "server/HttpServer.h"

#include <arpa/inet.h>
#include <microhttpd.h>

#include <atomic>
#include <chrono>

namespace server {
namespace {

using Clock = std::chrono::steady_clock;
using Fields = decltype(Request::Fields);

constexpr size_t longestHead = 64 << 10, longestForm = 256 << 10, longestBody = 16 << 20;
constexpr size_t mostBodyBytes = 4 * longestBody;   // of all requests
constexpr unsigned mostClients = 256;
constexpr unsigned longestWait = 5;   // seconds for a whole body, and for each other step

std::atomic<size_t> bodyBytes = 0;

// One request, until its answer is sent.
struct Exchange {
    ~Exchange() { bodyBytes -= Question.Body.size(); }

    Request Question;
    size_t Limit = 0;   // of the body; 0 once it is too long
    Clock::time_point End = Clock::now() + std::chrono::seconds(longestWait);
    HttpAnswer Answer = {};
};

std::string_view Header(MHD_Connection* connection, const char* name) {
    const char* const value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
    return value ? value : "";
}

// A web page can make its own host name resolve to this machine, but the browser still sends that name.
bool IsLoopbackName(std::string_view host) {
    const size_t colon = host.find_last_not_of("0123456789");
    if (colon != host.npos && host[colon] == ':') host = host.substr(0, colon);
    return host == "127.0.0.1" || host == "localhost" || host == "[::1]";
}

bool IsFromBrowser(MHD_Connection* connection) {
    return !Header(connection, "Origin").empty() || !Header(connection, "Sec-Fetch-Site").empty() ||
           !IsLoopbackName(Header(connection, "Host"));
}

// Multipart forms are not read: the game sends none, and their parts may lack a name.
bool HasForm(MHD_Connection* connection) {
    return Header(connection, "Content-Type").starts_with(MHD_HTTP_POST_ENCODING_FORM_URLENCODED);
}

size_t LongestBody(MHD_Connection* connection) {
    if (IsFromBrowser(connection)) return 0;
    return HasForm(connection) ? longestForm : longestBody;
}

MHD_Result AddField(void* fields, MHD_ValueKind, const char* name, const char* value) {
    return static_cast<Fields*>(fields)->emplace(name, value ? value : "").second ? MHD_YES : MHD_NO;
}

// A long value comes in parts.
MHD_Result AddToField(void* fields, MHD_ValueKind, const char* name, const char*, const char*, const char*,
                      const char* part, uint64_t offset, size_t size) {
    const auto [field, isNew] = static_cast<Fields*>(fields)->try_emplace(name);
    field->second.append(part, size);
    return isNew || offset > 0 ? MHD_YES : MHD_NO;
}

// Returns false if a field is malformed or given twice.
bool ReadFields(MHD_Connection* connection, Request& request) {
    const int count = MHD_get_connection_values(connection, MHD_GET_ARGUMENT_KIND, AddField, &request.Fields);
    if (size_t(count) != request.Fields.size()) return false;
    if (!HasForm(connection)) return true;
    MHD_PostProcessor* const form = MHD_create_post_processor(connection, 1024, AddToField, &request.Fields);
    const MHD_Result isRead = MHD_post_process(form, request.Body.data(), request.Body.size());
    return MHD_destroy_post_processor(form) == MHD_YES && isRead == MHD_YES;
}

// Returns false if the client is too slow.
bool AddToBody(Exchange& exchange, std::string_view part) {
    std::string& body = exchange.Question.Body;
    if (body.size() + part.size() > exchange.Limit || bodyBytes + part.size() > mostBodyBytes) {
        exchange.Limit = 0;   // the rest is read all the same, because the client only listens after it
    } else {
        body += part;
        bodyBytes += part.size();
    }
    return Clock::now() < exchange.End;
}

HttpAnswer Answer(MHD_Connection* connection, Exchange& exchange, const HttpServer::Handler& handler) {
    Request& request = exchange.Question;
    if (IsFromBrowser(connection)) return {403};
    if (exchange.Limit == 0) return {413};
    if (!ReadFields(connection, request)) return {400, "a field is malformed or given twice"};
    request.Secret = Header(connection, "Game-Secret");
    return handler(request);
}

ssize_t Send(void* body, uint64_t from, char* to, size_t most) {
    const size_t count = static_cast<std::string*>(body)->copy(to, most, from);
    return count > 0 ? ssize_t(count) : MHD_CONTENT_READER_END_WITH_ERROR;
}

// Called with the head of a request, then with each part of its body, and at its end.
MHD_Result Take(void* handler, MHD_Connection* connection, const char* path, const char* method, const char*,
                const char* part, size_t* size, void** state) {
    if (!*state) {
        *state = new Exchange{{method, path}, LongestBody(connection)};
        return MHD_YES;
    }
    auto& exchange = *static_cast<Exchange*>(*state);
    if (*size > 0) return AddToBody(exchange, {part, std::exchange(*size, 0)}) ? MHD_YES : MHD_NO;

    HttpAnswer& answer = exchange.Answer;
    answer = Answer(connection, exchange, *static_cast<const HttpServer::Handler*>(handler));
    MHD_Response* const response =
        MHD_create_response_from_callback(answer.Body.size() + answer.IsCutOff, 32 << 10, Send, &answer.Body, nullptr);
    MHD_add_response_header(response, "Connection", "close");
    const MHD_Result isQueued = MHD_queue_response(connection, unsigned(answer.Status), response);
    MHD_destroy_response(response);
    return isQueued;
}

void End(void*, MHD_Connection*, void** state, MHD_RequestTerminationCode) { delete static_cast<Exchange*>(*state); }

}   // namespace

HttpServer::HttpServer(int port, Handler handler) : _handler(std::move(handler)) {
    if (port != uint16_t(port)) throw std::runtime_error("there is no port " + std::to_string(port));
    const sockaddr_in address{AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
    _daemon = MHD_start_daemon(MHD_USE_AUTO_INTERNAL_THREAD | MHD_USE_THREAD_PER_CONNECTION, 0, nullptr, nullptr, Take,
                               &_handler, MHD_OPTION_SOCK_ADDR, &address, MHD_OPTION_NOTIFY_COMPLETED, End, nullptr,
                               MHD_OPTION_CONNECTION_LIMIT, mostClients, MHD_OPTION_CONNECTION_MEMORY_LIMIT,
                               longestHead, MHD_OPTION_CONNECTION_TIMEOUT, longestWait, MHD_OPTION_END);
    if (!_daemon) throw std::runtime_error("the game server can't open its port");
}

HttpServer::~HttpServer() { MHD_stop_daemon(_daemon); }

int HttpServer::Port() const { return MHD_get_daemon_info(_daemon, MHD_DAEMON_INFO_BIND_PORT)->port; }

}   // namespace server
