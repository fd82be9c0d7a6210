#include "engine/core/Log.h"
#include "net/ServiceErrors.h"
#include "net/SignUtils.h"
#include "support/HttpPeer.h"
#include "support/OnlineGame.h"

#include <fmt/format.h>

using game::DataFormatException;
using game::NetworkException;
using game::ServerException;
using game::ServiceBase;
using game::ServicePars;
using game::SignUtils;
using server::Fault;

namespace {

class Services : public ServiceBase {};
class MoreServices : public Services {};

class ServiceTest : public testing::Test {
protected:
    // What a Get gives when the server answers this.
    std::string Get(std::string body, int status = 200) {
        game.server->Behave();
        game.server->Misbehave({.What = Fault::Kind::Instead, .Path = "/api/x", .Status = status, .Body = body});
        try {
            return game.Wait(service.Get("/x"));
        } catch (const ServerException& error) {
            return fmt::format("server {} {}", error.ErrorCode, error.what());
        } catch (const DataFormatException& error) {
            return fmt::format("format {}", error.what());
        } catch (const NetworkException& error) {
            return fmt::format("network {}", error.what());
        }
    }

    OnlineGame game;
    Services& service = game.Service<Services>();
};

}   // namespace

TEST_F(ServiceTest, SignsWhatItSends) {
    const auto sign = [](const std::string& text) {
        return SignUtils::GetMD5(SignUtils::GetMD5(text) + game::ServiceConstant::Appkey());
    };
    EXPECT_EQ(SignUtils::GetMD5("a=1"), "3872c9ae3f427af0be0ead09d07ae2cf");
    EXPECT_EQ(SignUtils::GetSign({}), sign(""));
    EXPECT_EQ(SignUtils::GetSign({{"none", std::nullopt}}), sign(""));
    EXPECT_EQ(SignUtils::GetSign(
                  {{"tag", int64_t(1767225600)}, {"rank_value", -3}, {"check", true}, {"up", 0.8f}, {"b", ""}}),
              sign("b=&check=True&rank_value=-3&tag=1767225600&up=0.8"));

    HttpPeer peer;
    peer.Answer("HTTP/1.1 200 OK\r\nContent-Length: 30\r\n\r\n{\"status\":\"success\",\"data\":42}\n", true);
    game::ServiceConstant::SetHost(peer.Address(""));
    const ServicePars pars{{"tag", 7}, {"code", "a b&é"}, {"absent", std::nullopt}};
    const std::string signature = sign("code=a b&é&dev=device1&os=Android&tag=7&uid=player7&v=3.5.1");

    EXPECT_EQ(game.Wait(service.Get("/x/y", pars)), "42");
    const std::string common = "uid=player7&dev=device1&v=3.5.1&os=Android";
    EXPECT_TRUE(peer.Received().starts_with("GET /api/x/y?sign=" + signature + "&tag=7&code=a%20b%26%C3%A9&" + common +
                                            " HTTP"))
        << peer.Received();
    EXPECT_EQ(game.Wait(service.Post("/x/y", pars)), "42");
    EXPECT_TRUE(peer.Received().starts_with("POST /api/x/y HTTP")) << peer.Received();
    EXPECT_TRUE(peer.Received().ends_with("\r\n\r\ntag=7&code=a%20b%26%C3%A9&" + common + "&sign=" + signature));

    EXPECT_THROW(game.Wait(service.Get("/x", {{"uid", "somebody"}})), std::invalid_argument);
}

TEST_F(ServiceTest, TellsFailuresApart) {
    EXPECT_EQ(Get(R"({"status":"success","data":{"area": 3}})"), R"({"area":3})");
    EXPECT_EQ(Get(R"({"status":"fail","data":{"error_code":7,"error":"x"}})"), "server 7 x");
    EXPECT_EQ(Get(R"({"status":"busy","data":{}})"), R"(format [ServerError]: {"status":"busy","data":{}})");
    EXPECT_EQ(Get("no", 500), "network [NetworkError]: the server answered 500");
    for (const char* unreadable : {"no", "[]", R"({"status":"success"})", R"({"status":"fail","data":{"error":"x"}})"})
        EXPECT_TRUE(Get(unreadable).starts_with("network [NetworkError]: ")) << unreadable;
}

TEST_F(ServiceTest, TheAddressMayEndWithASlash) {
    setenv("R7_HOST_QA", (game.server->Address() + "/").c_str(), true);
    game::ServiceConstant::SetEnvironment(game::APIEnvironment::QA);
    unsetenv("R7_HOST_QA");
    EXPECT_EQ(game.Wait(service.Get("/auto_chess/get_area")), R"({"area":0})");
}

TEST_F(ServiceTest, AsksASilentServerFourTimes) {
    std::vector<std::string> retries;
    const engine::LogListener listener([&](engine::LogLevel, std::string_view line) {
        if (line.starts_with("Retry")) retries.emplace_back(line.substr(0, line.find(" Error")));
    });
    game.server->Misbehave({.What = Fault::Kind::Silent});
    game.IsInHurry = true;
    const double start = engine::Clock::UnscaledTime();
    EXPECT_THROW(game.Wait(service.Get("/config/sys_init")), NetworkException);
    EXPECT_NEAR(engine::Clock::UnscaledTime() - start, 30, 1);
    EXPECT_EQ(retries, (std::vector<std::string>{"Retry #0 Status 0", "Retry #1 Status 0", "Retry #2 Status 0"}));

    retries.clear();
    game.IsInHurry = false;
    Get("no", 503);
    EXPECT_TRUE(retries.empty()) << "it has answered";
}

TEST_F(ServiceTest, StoppingEndsTheLatestRequestOfEachService) {
    game.server->Misbehave({.What = Fault::Kind::Late, .LateMs = 100});
    const engine::Task<std::string> earlier = service.Get("/config/sys_init");
    const engine::Task<std::string> latest = service.Get("/config/sys_init");
    const engine::Task<std::string> other = game.Service<MoreServices>().Get("/config/sys_init");
    game::ServiceManager::Ins().StartAll();
    EXPECT_FALSE(latest.IsDone());
    game::ServiceManager::Ins().StopAll();
    EXPECT_TRUE(latest.IsDone() && other.IsDone());
    EXPECT_FALSE(earlier.IsDone());
}

TEST_F(ServiceTest, IsFoundByItsClassOrByWhatItIs) {
    auto& manager = game::ServiceManager::Ins();
    manager.CreateService<Services>();
    EXPECT_EQ(manager.GetService<Services>(), &service);
    EXPECT_EQ(manager.GetService<ServiceBase>(), &service);
    EXPECT_EQ(manager.GetService<MoreServices>(), nullptr);
}

TEST_F(ServiceTest, OnlyQaLogsRequestsAndNeverWhoSentThem) {
    std::string log;
    const engine::LogListener listener([&](engine::LogLevel, std::string_view line) { log += line; },
                                       engine::LogListener::Scope::ThisThread);
    const std::string answer = R"({"status":"success","data":"friend9"})";
    Get(answer);
    EXPECT_NE(log.find("/api/x, status 200"), log.npos) << log;
    for (const char* secret : {"player7", "device1", "sign=", "friend9"}) EXPECT_EQ(log.find(secret), log.npos) << log;

    log.clear();
    game::ServiceConstant::SetEnvironment(game::APIEnvironment::Release);
    game::ServiceConstant::SetHost(game.server->Address());
    Get(answer);
    EXPECT_EQ(log.find("/api/x"), log.npos) << log;
}
