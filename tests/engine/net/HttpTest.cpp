#include "engine/net/Http.h"

#include "engine/core/task/Loop.h"
#include "engine/core/task/Worker.h"
#include "engine/crypto/Compression.h"
#include "engine/storage/Files.h"
#include "support/HttpPeer.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

using namespace engine;

namespace {

class HttpTest : public testing::Test {
protected:
    Loop loop{Loop::Time::Virtual};
    HttpPeer peer;

    // Plays frames until the task is over. A frame that waits for a silent peer never ends.
    template <class T>
    T Finish(Task<T> task) {
        std::optional<T> result;
        Life life;
        const auto keep = [](Task<T> waited, std::optional<T>* to) -> Task<> { *to = co_await std::move(waited); };
        Spawn(life, keep(std::move(task), &result));
        for (const double end = Clock::RealTime() + 60; !result && Clock::RealTime() < end;) {
            loop.Frame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        if (!result) throw std::runtime_error("the task never ended");
        return *result;
    }
};

struct PeerCase {
    const char* name;
    const char* answer;   // as the peer writes it; then it closes, or says nothing more
    bool closes;
    int status;
    const char* body;
};

class HttpPeerTest : public HttpTest, public testing::WithParamInterface<PeerCase> {};

}   // namespace

TEST_P(HttpPeerTest, EndsOnceWithTheRightResultAndNoFrameWaits) {
    const PeerCase& c = GetParam();
    peer.Answer(c.answer, c.closes);
    HttpRequest request = Get(peer.Address("/x"));
    request.limitSeconds = 6;
    const HttpResult result = Finish(Send(request));
    EXPECT_EQ(result.status, c.status);
    EXPECT_EQ(result.body, c.body);
    EXPECT_EQ(result.error.empty(), c.status == 200);
}

INSTANTIATE_TEST_SUITE_P(
    Peers, HttpPeerTest,
    testing::Values(PeerCase{"Fine", "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nhi", true, 200, "hi"},
                    PeerCase{"Refusing", "HTTP/1.1 503 No\r\nContent-Length: 2\r\n\r\nno", true, 503, "no"},
                    PeerCase{"Silent", "", false, 0, ""},
                    PeerCase{"CutOff", "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhi", true, 0, ""},
                    PeerCase{"Slow", "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhi", false, 0, ""},
                    PeerCase{"Rubbish", "\x01\x02 what?\r\n\r\n", true, 0, ""}),
    [](const auto& given) { return std::string(given.param.name); });

TEST_F(HttpTest, ASmallAnswerMayNotUnpackToAHugeOne) {
    const std::string packed = Gzip(std::string(65 << 20, 'x'));
    peer.Answer("HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\n\r\n" + packed, true);
    EXPECT_EQ(Finish(Send(Get(peer.Address("/x")))).status, 0);
}

TEST_F(HttpTest, ADeadPeerIsAskedAgainWithPauses) {
    std::string notes;
    HttpRequest request = Get("http://127.0.0.1:1/");
    request.retries = 2;
    request.pauseSeconds = 0.05;
    request.beforeRetry = [&](int number, int status, const std::string& error) {
        notes += std::to_string(number) + ":" + std::to_string(status) + (error.empty() ? "?" : "!") + " ";
    };
    const auto start = Clock::RealTime();
    EXPECT_EQ(Finish(Send(request)).status, 0);
    EXPECT_GE(Clock::RealTime() - start, 0.1);
    EXPECT_EQ(notes, "1:0! 2:0! ");
}

TEST_F(HttpTest, AFormArrivesInItsOrderAndEncoded) {
    peer.Answer("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n", true);
    EXPECT_TRUE(Finish(Send(PostForm(peer.Address("/p"), {{"b", "1&2"}, {"a", "é"}}))).IsOk());
    EXPECT_TRUE(peer.Received().ends_with("\r\n\r\nb=1%262&a=%C3%A9")) << peer.Received();
}

TEST_F(HttpTest, ADownloadTakesItsPlaceOnlyWhenWhole) {
    const TempFolder folder;
    const auto file = folder / "http-download" / "pack.zip";
    ASSERT_TRUE(WriteFile(file, "old"));
    peer.Answer("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nne", true);
    EXPECT_FALSE(Finish(Send(Download(peer.Address("/f"), file))).IsOk());
    EXPECT_EQ(*ReadFile(file), "old");
    peer.Answer("HTTP/1.1 200 OK\r\nContent-Length: 3\r\n\r\nnew", true);
    EXPECT_TRUE(Finish(Send(Download(peer.Address("/f"), file))).IsOk());
    EXPECT_EQ(*ReadFile(file), "new");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1);
}

TEST_F(HttpTest, AProxyIsOnlyAskedForOtherMachines) {
    constexpr const char* names[] = {"http_proxy", "no_proxy"};
    setenv(names[0], peer.Address("").c_str(), true);
    setenv(names[1], "example.com", true);
    peer.Answer("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nproxy", true);
    const std::pair<const char*, bool> cases[] = {{"http://localhost:1/x", false},
                                                  {"http://localhost/", false},
                                                  {"http://localhost", false},
                                                  {"http://127.0.0.1:1/x", false},
                                                  {"http://[::1]:1/", false},
                                                  {"http://example.org/", true},
                                                  {"http://localhost.example.org/", true},
                                                  {"http://127.0.0.10.example.org/", true}};
    for (const auto& [address, isAsked] : cases)
        EXPECT_EQ(Finish(Send(Get(address))).body == "proxy", isAsked) << address;
    for (const char* name : names) unsetenv(name);
}

TEST_F(HttpTest, ADestroyedRequestIsForgotten) {
    peer.Answer("", false);
    { const Task<HttpResult> task = Send(Get(peer.Address("/"))); }
    EXPECT_FALSE(OutsideWork::IsAnyOpen());
    loop.Frame(0.01);
}

TEST_F(HttpTest, WorkersAnswerOnTheMainThread) {
    const auto work = [](std::thread::id starter) -> Task<bool> {
        const auto worker = co_await Worker([] { return std::this_thread::get_id(); });
        co_return worker != starter&& std::this_thread::get_id() == starter;
    };
    EXPECT_TRUE(Finish(work(std::this_thread::get_id())));
    EXPECT_TRUE(Finish(Resolve("127.0.0.1")).has_value());
    EXPECT_FALSE(Finish(Ping("http://127.0.0.1:1/")).has_value());
}
