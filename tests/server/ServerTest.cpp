#include "server/GameServer.h"

#include "support/SignedClient.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using engine::Json;
using engine::ParseJson;

namespace {

class ServerTest : public testing::Test {
protected:
    static constexpr const char* appKey = "app_key_one";

    TempFolder folder;
    server::GameServer server{{.Folder = folder / "server", .DataKey = std::string(32, 'k'), .AppKey = appKey}};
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

TEST_F(ServerTest, RefusesWhatIsNotSignedOrNoRequest) {
    SignedClient stranger(server.Address(), "ann", "another key");
    EXPECT_EQ(stranger.Get("/api/mail/get")->status, 403);
    httplib::Client http(server.Address());
    EXPECT_EQ(http.Get("/api/mail/get?uid=ann")->status, 400);
    EXPECT_EQ(http.Get("/api/nothing")->status, 404);
    EXPECT_EQ(http.Post("/api/data/saveData", "nonsense", "text/plain")->status, 400);
    EXPECT_EQ(http.Post("/api/data/saveData", std::string(17 << 20, 'x'), "text/plain")->status, 413);
    EXPECT_EQ(http.Get("/api/data/loadData?uid=../ann")->status, 400);
}
