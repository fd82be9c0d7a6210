#include "engine/net/Http.h"

#include "engine/core/Errors.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Completion.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Post.h"
#include "engine/core/task/Worker.h"
#include "engine/storage/Files.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <fmt/format.h>
#include <netdb.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <limits>
#include <memory>
#include <vector>

namespace engine {
namespace {

constexpr size_t largestAnswer = 64 << 20;   // in memory, unpacked

struct EasyCloser {
    void operator()(CURL* handle) const { curl_easy_cleanup(handle); }
};
using EasyHandle = std::unique_ptr<CURL, EasyCloser>;
struct ListCloser {
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};
struct FileCloser {
    void operator()(std::FILE* file) const { std::fclose(file); }
};

bool IsOnThisMachine(std::string_view address) {
    constexpr std::string_view hosts[] = {"http://127.0.0.1", "http://localhost", "http://[::1]"};
    return std::ranges::any_of(hosts, [&](std::string_view host) {
        return address.substr(0, address.find_first_of(":/", host.size())) == host;
    });
}

EasyHandle HandleFor(const std::string& address) {
    EasyHandle handle(curl_easy_init());
    curl_easy_setopt(handle.get(), CURLOPT_URL, address.c_str());
    curl_easy_setopt(handle.get(), CURLOPT_NOSIGNAL, 1L);
    // No proxy can reach this machine's own server, but the environment may name one for every address.
    if (IsOnThisMachine(address)) curl_easy_setopt(handle.get(), CURLOPT_PROXY, "");
    return handle;
}

class Transfer;

// All transfers of the run. They are polled once a frame, which costs nothing while none is open.
class Transfers {
public:
    Transfers() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        _multi = curl_multi_init();
        _poll = Loop::At(Step::Deliveries).Add(DeliveryOrder::Http, [this] { Poll(); });
    }
    ~Transfers() {
        curl_multi_cleanup(_multi);
        curl_global_cleanup();
    }

    void Add(Transfer& transfer, CURL* handle) {
        curl_multi_add_handle(_multi, handle);
        _open.push_back(&transfer);
    }
    void Remove(Transfer& transfer, CURL* handle) {
        curl_multi_remove_handle(_multi, handle);
        std::erase(_open, &transfer);
    }

private:
    void Poll();
    void EndLateOnes();

    CURLM* _multi = nullptr;
    std::vector<Transfer*> _open;
    Subscription _poll;
};
PerRun<Transfers> transfers;

// One attempt. It is stored in the frame of the task that awaits it, and destroyed with it.
class Transfer {
public:
    explicit Transfer(const HttpRequest& request) : _curl(HandleFor(request.address)), _request(request) {
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 10L);
        Set(CURLOPT_ACCEPT_ENCODING, "");
        Set(CURLOPT_ERRORBUFFER, _error);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::Write);
        Set(CURLOPT_WRITEDATA, this);
        if (request.limitSeconds > 0) _latest = Clock::RealTime() + request.limitSeconds;
        if (request.method != "GET") {
            Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
            Set(CURLOPT_POSTFIELDS, request.body.c_str());
            Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        }
        for (const auto& [name, value] : request.headers) AddHeader(name + ": " + value);
        AddHeader("Expect:");   // no extra round trip before a body
        Set(CURLOPT_HTTPHEADER, _headers.get());
        transfers->Add(*this, _curl.get());
    }
    ~Transfer() {
        if (Transfers* open = transfers.Existing()) open->Remove(*this, _curl.get());
        if (std::exchange(_file, nullptr)) std::remove(_part.c_str());
    }
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    Completion<>& Over() { return _over; }
    bool IsLate() const { return Clock::RealTime() >= _latest; }

    void End(CURLcode code) {
        long status = 0;
        curl_easy_getinfo(_curl.get(), CURLINFO_RESPONSE_CODE, &status);
        if (code == CURLE_OK)
            _result.status = int(status);
        else
            Fail(*_error ? _error : curl_easy_strerror(code));
        if (code == CURLE_OK && !_result.IsOk()) _result.error = "the server answered " + std::to_string(status);
        _over.Resolve();
    }

    void RunToEnd() {
        transfers->Remove(*this, _curl.get());
        Set(CURLOPT_TIMEOUT_MS, long(std::ceil(_request.limitSeconds * 1000)));
        End(curl_easy_perform(_curl.get()));
    }

    HttpResult TakeResult() { return std::move(_result); }

    // Returns a function for a worker that moves the file into place. That function owns the file from now on.
    std::function<Result<>()> TakeFile() {
        if (!_file) OpenFile();   // an empty body
        return [file = std::shared_ptr<std::FILE>(std::move(_file)), part = _part, place = _request.file]() mutable {
            const bool isWhole = file && std::fflush(file.get()) == 0;
            file.reset();
            Result<> kept = isWhole ? MoveIntoPlace(part, place) : Failure{"the file can't be written"};
            if (!kept) std::remove(part.c_str());
            return kept;
        };
    }

private:
    template <class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(_curl.get(), option, value);
    }

    void AddHeader(const std::string& line) {
        curl_slist* longer = curl_slist_append(_headers.get(), line.c_str());
        static_cast<void>(_headers.release());
        _headers.reset(longer);
    }

    void Fail(std::string why) {
        _result = {};
        _result.error = std::move(why);
    }

    // Opens a temporary file next to the target. Each has a unique name, since a worker may still be busy with the
    // previous one.
    void OpenFile() {
        static int lastNumber = 0;
        std::error_code ignored;   // a failure shows when the file is opened
        std::filesystem::create_directories(_request.file.parent_path(), ignored);
        _part = fmt::format("{}.part{}", _request.file.string(), ++lastNumber);
        _file.reset(std::fopen(_part.c_str(), "wb"));
    }

    static size_t Write(const char* data, size_t one, size_t size, void* self) {
        return static_cast<Transfer*>(self)->Take(data, one * size);
    }

    size_t Take(const char* data, size_t size) {
        long status = 0;
        curl_easy_getinfo(_curl.get(), CURLINFO_RESPONSE_CODE, &status);
        if (_request.file.empty() || status >= 300) {
            if (_result.body.size() + size > largestAnswer) return 0;   // which ends the transfer
            _result.body.append(data, size);
            return size;
        }
        if (!_file) OpenFile();
        return _file ? std::fwrite(data, 1, size, _file.get()) : 0;
    }

    EasyHandle _curl;
    std::unique_ptr<curl_slist, ListCloser> _headers;
    std::unique_ptr<std::FILE, FileCloser> _file;
    std::string _part;   // the file's name until it is whole
    const HttpRequest& _request;
    HttpResult _result;
    Completion<> _over;
    double _latest = std::numeric_limits<double>::infinity();
    char _error[CURL_ERROR_SIZE] = "";
};

void Transfers::Poll() {
    if (_open.empty()) return;
    int running = 0, left = 0;
    curl_multi_perform(_multi, &running);
    while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        char* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        // The waiting task resumes inside the call and destroys the transfer.
        reinterpret_cast<Transfer*>(transfer)->End(message->data.result);
    }
    EndLateOnes();
}

// After the others, so that an answer that came during a long frame still counts.
void Transfers::EndLateOnes() {
    const auto isLate = [](const Transfer* transfer) { return transfer->IsLate(); };
    for (auto late = std::ranges::find_if(_open, isLate); late != _open.end();) {
        (*late)->End(CURLE_OPERATION_TIMEDOUT);
        late = std::ranges::find_if(_open, isLate);
    }
}

bool IsWorthARetry(const HttpRequest& request, const HttpResult& result) {
    return request.retriesOn == HttpRequest::Retry::NoAnswer ? result.status == 0 : !result.IsOk();
}

Task<HttpResult> Attempt(const HttpRequest* request) {
    HttpResult result;
    std::function<Result<>()> keep;   // for a download: moves the file into place
    {
        Transfer transfer(*request);
        co_await transfer.Over();
        result = transfer.TakeResult();
        if (result.IsOk() && !request->file.empty()) keep = transfer.TakeFile();
    }
    if (!keep) co_return result;
    const Result<> kept = co_await Worker(keep);
    if (!kept) {
        result = {};
        result.error = kept.Error();
    }
    co_return result;
}

}   // namespace

Task<HttpResult> Send(HttpRequest request) {
    const OutsideWork open;
    for (int number = 1;; ++number) {
        HttpResult result = co_await Attempt(&request);
        if (number > request.retries || !IsWorthARetry(request, result)) co_return result;
        if (request.beforeRetry) request.beforeRetry(number, result.status, result.error);
        co_await DelayReal(request.pauseSeconds * 1000);
    }
}

HttpResult SendNow(const HttpRequest& request) {
    Transfer transfer(request);
    transfer.RunToEnd();
    return transfer.TakeResult();
}

HttpRequest Get(std::string address) {
    HttpRequest request;
    request.address = std::move(address);
    return request;
}

HttpRequest PostText(std::string address, std::string text) {
    HttpRequest request = Get(std::move(address));
    request.method = "POST";
    request.body = std::move(text);
    request.headers = {{"Content-Type", "text/plain; charset=utf-8"}};
    return request;
}

HttpRequest PostForm(std::string address, const HttpFields& fields) {
    HttpRequest request = PostText(std::move(address), EncodeFields(fields));
    request.headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
    return request;
}

HttpRequest Download(std::string address, std::filesystem::path file) {
    HttpRequest request = Get(std::move(address));
    request.file = std::move(file);
    return request;
}

std::string Encode(std::string_view text) {
    constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    constexpr char digits[] = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : text) {
        if (plain.find(c) != std::string_view::npos)
            encoded += c;
        else
            encoded.append({'%', digits[uint8_t(c) >> 4], digits[uint8_t(c) & 15]});
    }
    return encoded;
}

std::string EncodeFields(const HttpFields& fields) {
    std::string encoded;
    for (const auto& [name, value] : fields) {
        if (!encoded.empty()) encoded += '&';
        encoded += Encode(name) + '=' + Encode(value);
    }
    return encoded;
}

Task<std::optional<std::string>> Resolve(std::string host) {
    const auto lookUp = [host]() -> std::optional<std::string> {
        addrinfo* found = nullptr;
        addrinfo wanted{};
        wanted.ai_socktype = SOCK_STREAM;
        if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0) return std::nullopt;
        const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> all(found, &freeaddrinfo);
        char text[NI_MAXHOST];
        if (getnameinfo(found->ai_addr, found->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) != 0)
            return std::nullopt;
        return text;
    };
    return Worker(lookUp);
}

Task<std::optional<int>> Ping(std::string address) {
    const auto connect = [address]() -> std::optional<int> {
        const EasyHandle curl = HandleFor(address);
        curl_easy_setopt(curl.get(), CURLOPT_CONNECT_ONLY, 1L);
        curl_easy_setopt(curl.get(), CURLOPT_CONNECTTIMEOUT_MS, 5000L);
        if (curl_easy_perform(curl.get()) != CURLE_OK) return std::nullopt;
        double seconds = 0;
        curl_easy_getinfo(curl.get(), CURLINFO_CONNECT_TIME, &seconds);
        return int(seconds * 1000 + 0.5);
    };
    return Worker(connect);
}

}   // namespace engine
