#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

namespace game {

class ChapterInterludeView;
struct TaskMainCfg;

// Shows the story of the current chapter over a picture, with its own music. The tutorial opens it.
class ChapterInterludePresenter final : public PresenterOf<ChapterInterludeView> {
public:
    // `onLeave` is called once when the player has tapped it away, just before it closes.
    void Open(engine::Callback<void()> onLeave);
    void OnClosed() override;
    void OnMaskClick();

private:
    engine::Task<> Leave();

    engine::Callback<void()> _onLeave;
    bool _isLeaving = false;
};

class ChapterInterludeView final : public ViewOf<ChapterInterludePresenter> {
public:
    void SetUIConfig() override { SetConfig("ChapterInterludeWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override { OnClick("btn_mask", &ChapterInterludePresenter::OnMaskClick); }
    void RefreshView(const TaskMainCfg& chapter);
};

}   // namespace game
