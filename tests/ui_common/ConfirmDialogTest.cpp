#include "ui_common/dialogs/ConfirmDialogWindow.h"

#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"
#include "support/GameDriver.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace game;

namespace {

constexpr const char *yes = "btn_confirm", *no = "btn_cancle", *tick = "Checkbox/checkbox";

engine::Task<> Ask(ConfirmDialog dialog, std::string* answers) {
    const engine::Completion<ConfirmAnswer> answered = ConfirmDialogTool::ShowConfirmDialog(std::move(dialog));
    const ConfirmAnswer answer = co_await answered;
    *answers += fmt::format("{}{} ", answer.IsConfirmed ? "yes" : "no", answer.IsTicked ? " ticked" : "");
}

engine::Task<> AskTwice(std::string* answers) {
    const ConfirmDialog question;
    co_await Ask(question, answers);
    co_await Ask(question, answers);
}

}   // namespace

TEST(ConfirmDialog, AnswersWithTheButtonAndTheBox) {
    struct Case {
        ConfirmDialog Dialog;
        std::vector<const char*> Taps;
        std::string Answer;
    };
    const Case cases[] = {
        {{}, {yes}, "yes "},
        {{}, {no}, "no "},
        {{.OnlyConfirm = true}, {yes}, "yes "},
        {{.IsShowCheckBox = true}, {tick, yes}, "yes ticked "},
        {{.IsShowCheckBox = true}, {tick, tick, yes}, "yes "},
        {{.IsShowCheckBox = true}, {tick, no}, "no "},
        {{.IsSelectCheckbox = true}, {yes}, "yes ticked "},   // hidden, but asked for
    };
    GameDriver game;
    game.EnterCity();
    engine::Life life;
    for (const Case& each : cases) {
        std::string answers;
        Spawn(life, Ask(each.Dialog, &answers));
        for (const char* button : each.Taps) game.Tap(std::string("ConfirmDialogWin/") + button);
        game.WaitUntil([&] { return !answers.empty(); }, "an answer");
        EXPECT_EQ(answers, each.Answer);
    }
}

TEST(ConfirmDialog, QuestionsWaitForOneAnother) {
    GameDriver game;
    game.EnterCity();
    engine::Life life;
    std::string answers;
    Spawn(life, Ask({.Title = "1"}, &answers));
    Spawn(life, Ask({.Title = "2"}, &answers));
    Spawn(life, Ask({.Title = "3"}, &answers));
    game.Tap("ConfirmDialogWin/btn_confirm");
    game.WaitUntil([&] { return answers == "yes "; }, "the first answer");
    game.WaitFor<ConfirmDialogPresenter>();
    game.Step(std::chrono::milliseconds(100));
    ZaveDedi::UIMgr().HideWindow<ConfirmDialogPresenter>();   // by something else than its buttons
    game.WaitUntil([&] { return answers == "yes no "; }, "the second answer");
    game.Tap("ConfirmDialogWin/btn_confirm");
    game.WaitUntil([&] { return answers == "yes no yes "; }, "the third answer");

    // A change of scenes takes all windows away.
    Spawn(life, Ask({.Title = "4"}, &answers));
    game.Step(std::chrono::milliseconds(100));
    ZaveDedi::UIMgr().CleanAll();
    EXPECT_EQ(answers, "yes no yes no ");
    Spawn(life, Ask({.Title = "5"}, &answers));
    game.Tap("ConfirmDialogWin/btn_confirm");
    game.WaitUntil([&] { return answers == "yes no yes no yes "; }, "the fifth answer");
}

TEST(ConfirmDialog, AnAnswerMayLeadToTheNextQuestion) {
    GameDriver game;
    game.EnterCity();
    engine::Life life;
    std::string answers;
    Spawn(life, AskTwice(&answers));
    game.Tap("ConfirmDialogWin/btn_cancle");
    game.Step(std::chrono::seconds(1));
    ASSERT_EQ(answers, "no ");
    game.Tap("ConfirmDialogWin/btn_confirm");
    game.Step(std::chrono::seconds(1));
    EXPECT_EQ(answers, "no yes ");
    EXPECT_FALSE(game.Find<ConfirmDialogPresenter>());
}
