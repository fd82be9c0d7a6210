/*
 * Shows the chapter's texts and picture, and swaps the music for as long as the window is open. A
 * tap leads through the close transition to the caller's callback and then to closing, where the
 * music is chosen again from the current scene.
 */
#include "features/level/ChapterInterludeWindow.h"

#include "engine/core/Callback.h"
#include "features/task/TaskManager.h"
#include "framework/language/LanguageManager.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/TaskMainCfg.h"

namespace game {

// If the chapter has no row it shows only the sea, so that the tutorial can go on.
void ChapterInterludePresenter::Open(engine::Callback<void()> onLeave) {
    _onLeave = std::move(onLeave);
    _isLeaving = false;
    if (const auto* chapter = FindRow<TaskMainCfg>(TaskManager::Ins().GetChapter())) View().RefreshView(*chapter);
    SoundManager::Ins().PlayBgm(SoundNameDefine::StorySound, true);
}

void ChapterInterludePresenter::OnClosed() {
    const BaseScene* scene = ZaveDedi::SceneMgr().CurScene();
    // With no current scene there is nothing to choose by, so the story music is left as it is.
    if (!scene) return;
    const bool isCity = scene->Type() == SceneType::SimScene;
    SoundManager::Ins().PlayBgm(isCity ? SoundNameDefine::BackgroundMusic : SoundNameDefine::BattleBackgroundMusic,
                                true);
}

void ChapterInterludePresenter::OnMaskClick() {
    // The order matters: a tap during the opening must not set the flag, or the later, valid tap
    // would be ignored.
    if (View().IsOpeningFinished() && !std::exchange(_isLeaving, true)) Spawn(_openLife, Leave());
}

engine::Task<> ChapterInterludePresenter::Leave() {
    co_await View().Content()->GetTransition("close").Play();
    // The callback is moved out before it runs, so the member is already empty during the call and
    // can't be invoked twice.
    if (const auto onLeave = std::exchange(_onLeave, {})) onLeave();
    Close();
}

void ChapterInterludeView::RefreshView(const TaskMainCfg& chapter) {
    const LanguageManager& texts = LanguageManager::Ins();
    Part("loader_mask").SetIcon(PathDF::ChapterInterludeWin + chapter.Picture);
    Part("text_chapter").SetTitle(texts.GetTaskString(chapter.SortLanguage));
    Part("text_title").SetTitle(texts.GetTaskString(chapter.NameLanguage));
    Part("text_story").SetTitle(texts.GetTaskString(chapter.StoryLanguage));
}

}   // namespace game
