#pragma once

#include "engine/math/Vector.h"
#include "framework/ui/Window.h"

#include <string>

namespace game {

class FeedbackView;

// Sends the player's rating and message to the developers. The first one is rewarded with diamonds.
class FeedbackPresenter final : public PresenterOf<FeedbackView> {
public:
    void OnOpened() override;

    void StarClick(int star);
    // The reward flies from `position`.
    void Submit(const std::string& des, const std::string& email, engine::Vector2 position);

private:
    int _star = 0;   // 1 to 5 once the player has chosen
};

class FeedbackView final : public ViewOf<FeedbackPresenter> {
public:
    void SetUIConfig() override { SetConfig("FeedbackWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetStars(int count);
    void SetAwardLab(bool isShown);
    void ResetDesText();

private:
    engine::UiObject& Star(int number) const;
};

}   // namespace game
