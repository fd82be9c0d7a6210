#pragma once

#include "framework/scene/BaseScene.h"

namespace game {

// The city, with everything that happens outside of battles.
class MainScene final : public BaseScene {
public:
    void ConfigScene() override;
    engine::Task<> ShowTypeLoading(std::string preSceneName) override;
    void CloseTypeLoading() override;
    void OnEnter() override;
    engine::Task<> OnLoading() override;
    void OnLoadComplete() override;
    void OnExit() override;

    // Nothing in the game calls this yet. Removes the hero who only joins for the story from the roster.
    static void ClearPotatoStoryRole();

private:
    engine::Task<> InitSimUI();
    engine::Task<bool> CheckAccount();

    bool _hasCurtain = false;
};

}   // namespace game
