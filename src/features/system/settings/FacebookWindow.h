#pragma once

#include "engine/math/Vector.h"
#include "framework/ui/Window.h"

namespace game {

class FacebookView;

// Invites the player to the community page, and rewards the first visit. Nothing in the game opens it at present.
class FacebookPresenter final : public PresenterOf<FacebookView> {
public:
    void OnOpened() override;
    void Skip(engine::Vector2 position);   // the reward flies from there
};

class FacebookView final : public ViewOf<FacebookPresenter> {
public:
    void SetUIConfig() override { SetConfig("FacebookWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetAwardLab(bool isShown);
};

}   // namespace game
