/*
 * Plays a chain of dialogue lines in one window. Open collects the whole chain first and shows its
 * first line, and each tap then moves on by one. Running out of lines ends the story in the same
 * way as the skip button: the dialogue is hidden, a delayed close begins and the end action runs.
 * Opening a new story within that delay keeps the window open.
 */
#include "features/guide/StoryWindow.h"

#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "framework/language/LanguageManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/StoryCfg.h"

#include <algorithm>

namespace game {
namespace {

enum Side { Left = 1, Right };

// A story also ends at a missing line, or at one that it already contains.
std::vector<const StoryCfg*> CalStoryList(int firstId) {
    std::vector<const StoryCfg*> lines;
    for (int id = firstId; id != 0; id = lines.back()->NextID) {
        const StoryCfg* line = AllRows<StoryCfg>().Find(id);
        if (!line || std::ranges::count(lines, line) > 0) {
            engine::Log(engine::LogLevel::Error, "story ", firstId, ": line ", id, line ? " repeats" : " is missing");
            break;
        }
        lines.push_back(line);
    }
    return lines;
}

}   // namespace

void StoryPresenter::Open(int firstLineId, engine::Callback<void()> onEnd) {
    // This ends the delayed close of an earlier story, which would otherwise close the window
    // during the new one.
    _openLife.Renew();
    _lines = CalStoryList(firstLineId);
    _index = 0;
    _isClose = false;
    if (onEnd) _callback = std::move(onEnd);
    NewStroy();
}

void StoryPresenter::NewStroy() {
    if (_isClose) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::ClickTheButton);
    // The index moves on with the line shown, so after the last line it equals the list's size and
    // the next tap ends the story. An empty list ends at once.
    if (_index < _lines.size()) return View().SetView(_lines[_index++]);
    engine::Log(engine::LogLevel::Log, "无新剧情了");
    SkipClick();
}

// The end action may start the next story, so it runs last.
void StoryPresenter::SkipClick() {
    // The window stays for a moment after the end, so further taps can arrive. Only the first call
    // gets past this line.
    if (std::exchange(_isClose, true)) return;
    View().SetView(nullptr);
    Spawn(_openLife, DelayCloseView());
    // The action runs from a copy, because it may lead back to Open, which replaces _callback.
    if (const engine::Callback<void()> onEnd = _callback) onEnd();
}

engine::Task<> StoryPresenter::DelayCloseView() {
    constexpr double lingerMs = 300;
    co_await engine::DelayReal(lingerMs);
    Close();
}

void StoryView::OnCreated() {
    OnClick("btn_mask", &StoryPresenter::NewStroy);
    OnClick("btn_skip", &StoryPresenter::SkipClick);
}

void StoryView::SetView(const StoryCfg* line) {
    auto& dialogue = Part<engine::UiComponent>("dialogue");
    dialogue.SetVisible(line);
    Part("btn_skip").SetVisible(line);
    if (!line) return;
    if (line->Position != Left && line->Position != Right) return engine::Log(engine::LogLevel::Error, "传入方向有误");

    // Left selects page 0 of the controller and Right page 1.
    dialogue.GetController("status").SetIndex(line->Position == Right);
    dialogue.Get("portrait").SetIcon(PathDF::XCommon + line->Character);
    engine::UiObject& name = dialogue.Get("name");
    name.SetVisible(!line->NameKey.empty());
    if (name.IsVisible()) name.SetTitle(Text(line->NameKey));
    dialogue.Get("text").SetTitle(line->StoryLang.empty() ? ""
                                                          : LanguageManager::Ins().GetStoryString(line->StoryLang));
    dialogue.GetTransition("speak").Play();
}

}   // namespace game
