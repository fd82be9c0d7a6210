#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game {

class StoryView;
struct StoryCfg;

// Shows a story from Story.csv, one line for each tap.
class StoryPresenter final : public PresenterOf<StoryView> {
public:
    // Starts the story, also in a window that is open or about to close. `onEnd` is called once, when the last line has
    // been passed or the story is skipped.
    void Open(int firstLineId, engine::Callback<void()> onEnd);
    bool TakesNewArgs() const override { return true; }

    void NewStroy();   // shows the next line
    void SkipClick();

private:
    engine::Task<> DelayCloseView();

    std::vector<const StoryCfg*> _lines;
    size_t _index = 0;   // of the next line
    engine::Callback<void()> _callback;
    bool _isClose = false;
};

class StoryView final : public ViewOf<StoryPresenter> {
public:
    void SetUIConfig() override { SetConfig("StoryWin", UILayer::TopWin, CacheTime::Max); }
    void OnCreated() override;

    void SetView(const StoryCfg* line);   // null hides the dialogue
};

}   // namespace game
