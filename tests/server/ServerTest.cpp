#include "engine/json/Json.h"
#include "server/GameServer.h"

#include "data/save/SaveFormat.h"
#include "server/Fault.h"
#include "server/Mail.h"
#include "server/SaveChannel.h"
#include "support/SignedClient.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <atomic>
#include <list>

using engine::Json;
using engine::ParseJson;

namespace {

// A connection that sends whatever it is told to.
class RawClient {
public:
    explicit RawClient(const std::string& address) : _socket(socket(AF_INET, SOCK_STREAM, 0)) {
        const auto port = uint16_t(std::stoi(address.substr(address.rfind(':') + 1)));
        const sockaddr_in to{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
        EXPECT_EQ(connect(_socket, reinterpret_cast<const sockaddr*>(&to), sizeof to), 0);
    }
    ~RawClient() { close(_socket); }
    RawClient(const RawClient&) = delete;

    // Returns the status of the answer, without telling that the request is over.
    int Ask(std::string_view request) {
        Send(request);
        std::string line(12, ' ');   // "HTTP/1.1 200"
        return recv(_socket, line.data(), line.size(), MSG_WAITALL) == 12 ? std::stoi(line.substr(9)) : 0;
    }
    void Send(std::string_view bytes) { send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    bool IsWaiting() const {
        char byte = 0;
        return recv(_socket, &byte, 1, MSG_DONTWAIT | MSG_PEEK) < 0 && errno == EAGAIN;
    }

private:
    int _socket;
};

class ServerTest : public testing::Test {
protected:
    static constexpr const char* appKey = "app_key_one";
    inline static const std::string dataKey = std::string(32, 'k');

    TempFolder folder;
    server::GameServer server{{.Folder = folder / "server", .DataKey = dataKey, .AppKey = appKey}};
    SignedClient ann{server.Address(), "ann", appKey};
};

}   // namespace

TEST_F(ServerTest, AnswersTheFirstStartOfADevice) {
    EXPECT_EQ(ann.Get("/api/config/sys_init")->body,
              R"({"status":"success","data":{"need_upd":false,"snrw":false,"hot_fix":null,"user_data_status":0}})");
    EXPECT_EQ(ann.Get("/api/mail/get", {{"language", "en"}})->body, R"({"status":"success","data":{"mail_list":[]}})");
    EXPECT_EQ(ann.Get("/api/data/loadData")->body, R"({"code":1001,"message":"","data":""})");
    const auto time = ParseJson(ann.Get("/api/data/time")->body);
    EXPECT_GT(engine::Get<int64_t>(engine::Child(*time, "data"), "ts"), 1'600'000'000'000);
}

TEST_F(ServerTest, WhatIsRefusedChangesNothing) {
    httplib::Client http(server.Address());
    const auto save = [&](const std::string& player, const std::string& data) {
        const std::string batch = R"({"uid":")" + player + R"(","data":)" + data + "}";
        return http.Post("/api/data/saveData", game::ToBatch(batch, dataKey), "text/plain")->status;
    };
    ASSERT_EQ(save("ann", R"({"Season_DB":"mine"})"), 200);
    ASSERT_EQ(ann.Post("/api/auto_chess/set_area", {{"area", "3"}})->status, 200);

    const std::string signedByAnn = SignedClient::Sign({{"area", "4"}, {"uid", "ann"}}, appKey);
    const std::string signedForBen = SignedClient::Sign({{"area", "4"}, {"uid", "ben"}}, appKey);
    const auto setArea = [&](const std::string& form) {
        return http.Post("/api/auto_chess/set_area", form, "application/x-www-form-urlencoded")->status;
    };
    EXPECT_EQ(setArea("area=4&uid=ann"), 400) << "not signed";
    EXPECT_EQ(setArea("area=4&uid=ann&sign=" + signedForBen), 403) << "another player's signature";
    EXPECT_EQ(setArea("area=5&uid=ann&sign=" + signedByAnn), 403) << "changed on the way";
    EXPECT_EQ(setArea("area=4&area=5&uid=ann&sign=" + signedByAnn), 400);
    const std::string nameless = "--part\r\n\r\n4\r\n--part--\r\n";
    EXPECT_EQ(http.Post("/api/auto_chess/set_area", nameless, "multipart/form-data; boundary=part")->status, 400);
    EXPECT_EQ(SignedClient(server.Address(), "ann", "guess").Post("/api/auto_chess/set_area", {{"area", "4"}})->status,
              403);
    EXPECT_EQ(ann.Post("/api/auto_chess/set_area", {{"area", "many"}})->status, 400);
    EXPECT_EQ(ann.Get("/api/nothing")->status, 404);

    httplib::Client browser(server.Address());
    browser.set_default_headers({{"Origin", "http://example.org"}});
    EXPECT_EQ(browser.Get("/api/data/deleteData?uid=ann")->status, 403);

    for (const char* host : {"example.org", "localhost.example.org:80", "127.0.0.1.example.org", ""})
        EXPECT_EQ(http.Get("/api/data/deleteData?uid=ann", {{"Host", host}})->status, 403) << host;
    for (const char* host : {"localhost", "localhost:80", "[::1]:80"})
        EXPECT_EQ(http.Get("/api/data/time", {{"Host", host}})->status, 200) << host;

    const auto tables = [](int count) {
        std::string data = "{";
        for (int i = 0; i < count; ++i) data += "\"t" + std::to_string(i) + "\":\"1\",";
        data.back() = '}';
        return data;
    };
    std::string objects = "[{}";
    for (int i = 0; i < 20'000; ++i) objects += ",{}";
    EXPECT_EQ(save("ann", tables(4000)), 400);
    EXPECT_EQ(save("ann", tables(128)), 400) << "one too many with the one that is there";
    EXPECT_EQ(save("ann", "{\"" + std::string(600, 'n') + "\":\"1\"}"), 400);
    EXPECT_EQ(save("ann", R"({"Season_DB":)" + objects + "]}"), 400);
    EXPECT_EQ(save("ann", R"({"Self_DB":")" + objects + "]\"}"), 400);
    EXPECT_EQ(save("../ann", "{}"), 400);
    EXPECT_EQ(save("ann", "[]"), 400);
    EXPECT_EQ(save("ann", R"({"Season_DB":"cut)"), 400);
    for (const std::string& body : {std::string("nonsense"), std::string(), std::string(17 << 20, 'x')})
        EXPECT_GE(http.Post("/api/data/saveData", body, "text/plain")->status, 400);

    EXPECT_EQ(ann.Get("/api/auto_chess/get_area")->body, R"({"status":"success","data":{"area":3}})");
    server.Run([](const server::Store::Texts& texts) {
        EXPECT_EQ(ReadSaved(texts, "ann"), (server::SavedTables{{"Season_DB", "mine"}}));
    });
}

TEST_F(ServerTest, OnlyTheGameThatStartedAServerMayUseSavedData) {
    const server::GameServer own({.Folder = folder / "own", .DataKey = dataKey, .AppKey = appKey, .Secret = "mine"});
    httplib::Client http(own.Address());
    const std::string batch = game::ToBatch(R"({"uid":"ann","data":{}})", dataKey);
    for (const auto& [secret, status] : {std::pair{"", 403}, {"guess", 403}, {"mine", 200}}) {
        const httplib::Headers headers = {{"Game-Secret", secret}};
        EXPECT_EQ(http.Post("/api/data/saveData", headers, batch, "text/plain")->status, status);
        EXPECT_EQ(http.Get("/api/data/loadData?uid=ann", headers)->status, status);
        EXPECT_EQ(http.Get("/api/data/deleteData?uid=ann", headers)->status, status);
        EXPECT_EQ(http.Get("/api/data/time", headers)->status, 200);
    }
}

TEST_F(ServerTest, TheSizeLimitHoldsHoweverARequestIsSent) {
    const std::string time = "GET /api/data/time HTTP/1.1\r\nHost: localhost\r\n";
    const std::string form =
        "POST /api/Feedback/report HTTP/1.1\r\nHost: localhost\r\n"
        "Content-Type: application/x-www-form-urlencoded\r\n";
    const std::string tooMuch(0x50000, 'x');
    const auto ask = [&](const std::string& request) { return RawClient(server.Address()).Ask(request); };
    EXPECT_EQ(ask("GET /" + tooMuch), 414);
    EXPECT_EQ(ask(time + "A: " + tooMuch), 431);
    EXPECT_EQ(ask(form + "Transfer-Encoding: chunked\r\n\r\n50000\r\n" + tooMuch + "\r\n0\r\n\r\n"), 413);
    EXPECT_EQ(ann.Post("/api/Feedback/report", {{"text", tooMuch}})->status, 413);
}

TEST_F(ServerTest, SlowClientsHoldUpNobody) {
    std::list<RawClient> slow;
    for (int i = 0; i < 40; ++i) slow.emplace_back(server.Address()).Send("GET /api/data/time HTTP/1.1\r\nA");
    EXPECT_EQ(ann.Get("/api/data/time")->status, 200);
    EXPECT_TRUE(slow.front().IsWaiting()) << "it was answered before they were given up";
}

TEST_F(ServerTest, APlayerWithADamagedProfileKeepsNobodyFromPlaying) {
    const auto save = [&](const std::string& player, const std::string& profile) {
        server.Run([&](server::Store::Texts& texts) { WriteSaved(texts, player, {{"Self_DB", profile}}); });
    };
    const auto find = [&](const std::string& cup) {
        return ann.Get(
            "/api/battle/matching",
            {{"cup", cup}, {"limit", "0"}, {"type", "1"}, {"lower", "0"}, {"upper", "9"}, {"match_uid", "search1"}});
    };
    save("ben", R"({"Data":{"Nickname":"Ben","Cup":40}})");
    save("eve", R"({"Data":{"Nickname":"Eve","Cup":50}})");
    for (const char* damaged : {"", "{", "7", R"({"Data":[]})"}) {
        save("eve", damaged);
        EXPECT_EQ(engine::Get<std::string>(engine::Child(*ParseJson(find("50")->body), "data"), "uname"), "Ben");
        EXPECT_EQ(ann.Get("/api/auto_chess/matching")->status, 200);
    }
    for (const char* cup : {"-9223372036854775808", "9223372036854775807"}) EXPECT_EQ(find(cup)->status, 200);
    save("ann", R"({"Data":{"AutoChessCup":-2147483648}})");
    save("eve", R"({"Data":{"AutoChessCup":2147483647,"DressHeros":[{"Cid":501001}]}})");
    EXPECT_EQ(ann.Get("/api/auto_chess/matching")->status, 200);
}

TEST_F(ServerTest, TheLastMailsThatExpiredByAWrongClockComeBack) {
    std::atomic<int64_t> now = 1'797'408'000;
    server::GameServer other{
        {.Folder = folder / "other", .DataKey = dataKey, .AppKey = appKey, .NowMs = [&] { return now * 1000; }}};
    SignedClient ben(other.Address(), "ben", appKey);
    const auto countMails = [&] {
        const Json reply = ParseJson(ben.Get("/api/mail/get", {{"language", "en"}})->body).value();
        return engine::Child(engine::Child(reply, "data"), "mail_list").size();
    };
    other.Run([&](server::Store::Texts& texts) {
        for (int i = 0; i < 50; ++i) {
            server::Mail mail;
            mail.unique_id = std::to_string(i);
            mail.valid_ts = now + 86'400;
            PutIntoMailbox(texts, "ben", mail);
        }
    });
    EXPECT_EQ(countMails(), 50u);
    now += 365 * 86'400;
    EXPECT_EQ(countMails(), 0u);
    EXPECT_EQ(ben.Post("/api/mail/del", {{"unique_id_list", "none"}})->status, 200);
    now -= 365 * 86'400;
    EXPECT_EQ(countMails(), 30u);
}

TEST_F(ServerTest, AFailedStepLeavesNoTrace) {
    const auto fail = [](server::Store::Texts& texts) {
        texts.Set("half", "done");
        throw std::runtime_error("stop");
    };
    EXPECT_THROW(server.Run(fail), std::runtime_error);
    server.Run([](server::Store::Texts& texts) {
        EXPECT_FALSE(texts.Get("half"));
        EXPECT_THROW(texts.Set(std::string(600, 'n'), ""), std::length_error);
    });
}

// Otherwise a server that ends while it handles such a request would take an hour for it.
TEST(FaultList, ClearingAlsoEndsWaitsThatBeginLater) {
    server::FaultList faults;
    faults.Add({.What = server::Fault::Kind::Silent});
    ASSERT_TRUE(faults.Next("/api/mail/get"));
    faults.Clear();
    const auto start = std::chrono::steady_clock::now();
    faults.Wait(std::chrono::seconds(10));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(9));
}

TEST(FaultList, MadeUpPathsDontPileUp) {
    server::FaultList faults;
    for (int i = 0; i < 5000; ++i) faults.Next(std::to_string(i));
    EXPECT_EQ(faults.Asked("0"), 0);
    EXPECT_EQ(faults.Asked("4999"), 1);
}
