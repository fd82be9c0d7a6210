#include "engine/json/Json.h"
#include "server/GameServer.h"

#include "data/save/SaveFormat.h"
#include "server/SaveChannel.h"
#include "support/SignedClient.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using engine::Json;
using engine::ParseJson;

namespace {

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
    EXPECT_EQ(SignedClient(server.Address(), "ann", "guess").Post("/api/auto_chess/set_area", {{"area", "4"}})->status,
              403);
    EXPECT_EQ(ann.Post("/api/auto_chess/set_area", {{"area", "many"}})->status, 400);
    EXPECT_EQ(ann.Get("/api/nothing")->status, 404);

    httplib::Client browser(server.Address());
    browser.set_default_headers({{"Origin", "http://example.org"}});
    EXPECT_EQ(browser.Get("/api/data/deleteData?uid=ann")->status, 403);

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
