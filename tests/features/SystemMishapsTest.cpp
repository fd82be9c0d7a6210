// Mail, gift codes, languages and names across programs, restarts and players.
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/task/Post.h"
#include "engine/text/Date.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/TextField.h"
#include "features/hero/HeroSystemManager.h"
#include "features/system/mail/MailManager.h"
#include "features/system/mail/MailWindow.h"
#include "features/system/settings/GiftCodeWindow.h"
#include "features/system/settings/SetLanguageWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "support/ChildProcess.h"
#include "support/RoadDriver.h"
#include "support/ServedTables.h"
#include "support/TempFolder.h"
#include "support/ZipFile.h"
#include "tools/windows/WindowCheck.h"

#include <gtest/gtest.h>

#include <ctime>
#include <map>

using namespace game;
using namespace std::chrono_literals;
using server::Fault;

namespace {

constexpr int mailGems = 50, codeGems = 11;

int Diamonds() { return SimDataManager::Ins().GetResItemNum(GameConfig::ItemId::Diamond); }

// Runs the server's program on the folder of the device's own server.
void Operate(const TempFolder& device, std::vector<std::string> words) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "r7_server";
    words.insert(words.begin(), {program, device / "shared/server"});
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    ASSERT_EQ(ChildProcess([&] { return execv(program.c_str(), arguments.data()); }).Wait(), 0);
}

std::string RowOf(const std::string& table, const std::string& id) {
    const size_t start = table.find('\n' + id + '^') + 1;
    return table.substr(start, table.find('\n', start) + 1 - start);
}

// The first start tells who the player is.
void SendMailAndCode(const TempFolder& device) {
    std::string player;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        player = ZaveDedi::UID();
    }
    Operate(device, {"mail", player, "Ahoy", "For you", "100002=20", "100002=30"});
    Operate(device, {"gift", "AHOY", "100002=11"});
}

// A busy server may take longer.
void StepAndAwaitAnswers(GameDriver& game, std::chrono::seconds time) {
    game.Step(time);
    game.WaitUntil([] { return !engine::OutsideWork::IsAnyOpen(); }, "the answers");
}

void ClaimMail(GameDriver& game) {
    StepAndAwaitAnswers(game, 1s);
    if (MailManager::Ins().GetUnexpiredMails().empty()) return;   // it was claimed, and has expired since
    MailPresenter& window = ShowWindow<MailPresenter>(MailManager::Ins().GetUnexpiredMails().at(0));
    game.Step(0.2s);
    window.ReceiveReward();
}

void RedeemCode(GameDriver& game) {
    GiftCodePresenter& window = ShowWindow<GiftCodePresenter>();
    game.Step(0.2s);
    window.OnSubmitClick("AHOY");
}

struct Gift {
    void (*Take)(GameDriver&);
    const char* Path;
    int Gems;
};
constexpr Gift gifts[] = {{ClaimMail, "/api/mail/award", mailGems}, {RedeemCode, "/api/giftCode/verify", codeGems}};

class AKillAfterTheAnswer : public testing::TestWithParam<int> {};

// Without digits, since countdowns go on.
std::map<std::string, std::string> TextsOfCachedWindows(GameDriver& game) {
    std::map<std::string, std::string> texts;
    for (const std::string tab : {"btn1", "btn2", "btn3"}) {
        game.Tap("MainTagWin/" + tab);
        game.Step(0.6s);
        for (const BasePersenter* window : ZaveDedi::UIMgr().GetOpenWindows())
            for (auto [path, text] : tools::ShownTexts(window->View())) {
                std::erase_if(text, [](char letter) { return letter >= '0' && letter <= '9'; });
                texts[tab + window->View().PackageName() + path] = text;
            }
    }
    return texts;
}

// Counts the shown texts that hold the name and don't read its mark-up.
int CountPlainly(const engine::UiObject& part, const std::string& name) {
    if (!part.IsShown()) return 0;
    if (const auto* text = dynamic_cast<const engine::TextField*>(&part);
        text && text->Text().find(name) != name.npos) {
        EXPECT_FALSE(text->HasMarkup()) << text->Name();
        return 1;
    }
    int count = 0;
    if (const auto* parent = dynamic_cast<const engine::UiComponent*>(&part))
        for (int i = 0; i < parent->ChildCount(); ++i) count += CountPlainly(*parent->ChildAt(i), name);
    return count;
}

}   // namespace

TEST(ServerGifts, ArriveAndPayOnceWhenTheFirstAnswerIsLost) {
    const TempFolder device;
    SendMailAndCode(device);
    GameDriver game(device.Path());
    game.EnterCity();
    for (const Gift& gift : gifts) {
        const int before = Diamonds();
        game.Server().Misbehave({.What = Fault::Kind::CutOff, .Path = gift.Path, .Times = 1});
        for (int attempt = 0; attempt < 2; ++attempt) {
            gift.Take(game);
            StepAndAwaitAnswers(game, 3s);
            EXPECT_EQ(Diamonds(), before + gift.Gems) << gift.Path;
        }
    }
}

// The game runs since before there was such a hero, so it doesn't know his card.
TEST(ServerGifts, WaitForTheTablesThatTheyNeed) {
    constexpr int card = 199999, hero = 514001;
    std::string items = TableText("Items"), heroes = TableText("Hero");
    items += RowOf(items, "100410").replace(0, 6, "199999");
    heroes += RowOf(heroes, "501001").replace(0, 6, "514001");
    heroes.replace(heroes.rfind("100410"), 6, "199999");
    const TempFolder device;
    const std::string pack = device / "new hero.zip";
    WriteZip(pack, {{"Items.bytes", Enciphered(items)}, {"Hero.bytes", Enciphered(heroes)}});

    const auto offer = [&](GameDriver& game) { Operate(device, {"tables", pack, "5", game.Server().Address()}); };
    const auto takeGifts = [](GameDriver& game) {
        for (const Gift& gift : gifts) {
            gift.Take(game);
            StepAndAwaitAnswers(game, 3s);
        }
        return SimDataManager::Ins().GetResItemNum(card);
    };
    {
        GameDriver game(device.Path());
        game.EnterCity();
        StepAndAwaitAnswers(game, 8s);   // the server knows a player from his first upload on
        offer(game);
        Operate(device, {"mail", ZaveDedi::UID(), "Ahoy", "For you", "199999=1"});
        Operate(device, {"gift", "AHOY", "199999=1"});
        Detach(MailManager::Ins().RefreshMailList());
        EXPECT_EQ(takeGifts(game), 0);
    }
    GameDriver game(device.Path());
    offer(game);   // this server has another port
    game.EnterCity();
    EXPECT_EQ(takeGifts(game), 2);
    EXPECT_TRUE(HeroSystemManager::Ins().GetHeroByCid(hero));
}

// The game is killed when the server has been asked, when the gift has been granted, and when it has been saved. The
// next start comes when the mail has expired.
TEST_P(AKillAfterTheAnswer, NeitherLosesNorDoublesAMailOrACode) {
    enum Moment { Asked, Granted, Saved };
    const TempFolder device;
    SendMailAndCode(device);
    for (const Gift& gift : gifts) {
        const auto takeAndDie = [&] {
            GameDriver game(device.Path());
            game.EnterCity();
            SimDataManager::Ins().ChangeResItemNum(GameConfig::ItemId::Diamond, -Diamonds(), "");
            game.Step(2s);
            while (LocalDataManager::Ins().IsWriting()) game.Frame();
            gift.Take(game);
            while (game.Server().Asked(gift.Path) == 0) game.Frame();
            while (GetParam() >= Granted && Diamonds() == 0) game.Frame();
            while (GetParam() >= Saved && LocalDataManager::Ins().IsWriting()) game.Frame();
            return raise(SIGKILL);
        };
        ASSERT_EQ(ChildProcess(takeAndDie).Wait(), -1);

        GameDriver game(device.Path());
        // The server's program has dated the mail by the computer's clock.
        engine::Clock::SetDeviceNow(std::time(nullptr) + 40 * engine::SecondsPerDay);
        game.EnterCity();
        gift.Take(game);
        game.Step(3s);
        EXPECT_EQ(Diamonds(), gift.Gems) << gift.Path;
    }
}
INSTANTIATE_TEST_SUITE_P(Moments, AKillAfterTheAnswer, testing::Range(0, 3));

TEST(LanguageChange, LeavesNoTextThatARestartWouldShowDifferently) {
    const TempFolder device;
    std::map<std::string, std::string> english, changed;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        GetData<PlayerDB>().MaxCupNum = 1;
        english = TextsOfCachedWindows(game);
        ShowWindow<SetLanguagePresenter>();
        game.Play("wait 1\ntap SelectLangWin/list/2/btn_choose\ntap SelectLangWin/btn_submit\nwait 1");
        game.EnterCity();
        changed = TextsOfCachedWindows(game);
    }
    GameDriver game(device.Path());
    game.EnterCity();
    EXPECT_NE(changed, english);
    EXPECT_EQ(changed, TextsOfCachedWindows(game));
}

TEST(PlayerName, ReachesAnOpponentAsItWasTyped) {
    const std::string name = "[b]น้ำ🦈<br>";
    const TempFolder device;
    const auto fight = [](RoadDriver& game) {
        game.EnterCity();
        GetData<PlayerDB>().CupNum = 45;
        GetData<PlayerDB>().ChallengeTimes = 3;
        game.Tap("MainLevelWin/btn_challenge");
        game.WaitUntil([] { return ZaveDedi::UIMgr().GetWindowWithName("Match"); }, "the versus screen");
        game.Step(1s);
    };
    const auto shownIn = [&](std::string_view window) {
        return CountPlainly(ZaveDedi::UIMgr().GetWindowWithName(window)->View(), name);
    };
    {
        RoadDriver first(device.Path(), "first");
        first.EnterCity();
        GetData<PlayerDB>().NickName = name;
        fight(first);
    }
    RoadDriver game(device.Path(), "second");
    fight(game);
    EXPECT_EQ(shownIn("Match"), 1);
    EXPECT_EQ(shownIn("XMain"), 1);
    game.Surrender();
    game.WaitUntil([] { return ZaveDedi::UIMgr().GetWindowWithName("BattleReport"); }, "the report");
    game.Step(1s);
    EXPECT_EQ(shownIn("BattleReport"), 1);
    game.ReadTheReport();
    game.GoHome();
    ZaveDedi::UIMgr().ShowWindowWithName("BattleLog");
    game.Step(1s);
    EXPECT_EQ(shownIn("BattleLog"), 1);
}
