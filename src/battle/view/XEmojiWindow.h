#pragma once

#include "battle/core/BattleDefine.h"
#include "framework/ui/Window.h"

#include <map>

namespace game::battle {

class XEmojiView;

// The list of emoji that the HUD's button opens, and the bubbles that show them over the captains.
class XEmojiPresenter final : public PresenterOf<XEmojiView> {
public:
    void ClickEmojiBtn();   // opens or closes the list
    void PlayerSendEmoji(int emotionId);
    // The computer opponent may answer the player's.
    void SendMainEmoji(ECamp camp, int emotionId);

    // Nothing in the game calls this yet.

    // Over that player's avatar in the auto-chess lobby.
    void SendAutoChessEmoji(int insId, int emotionId);
};

class XEmojiView final : public ViewOf<XEmojiPresenter> {
public:
    void SetUIConfig() override { SetConfig("X_EmotionWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;

    bool IsListOpen() const;
    void ShowList(bool isOpen);
    // Each key has one bubble, which a new emoji restarts. The position is in the window.
    void PlayPop(int key, engine::Vector2 position, int emotionId);

private:
    std::map<int, engine::UiComponent*> _coms;
};

}   // namespace game::battle
