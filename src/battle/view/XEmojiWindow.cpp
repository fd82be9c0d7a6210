#include "battle/view/XEmojiWindow.h"

#include "battle/board/XBackpackManager.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/XGameConfig.h"
#include "battle/view/ViewTools.h"
#include "battle/view/XMainWindow.h"
#include "engine/scene/Node.h"
#include "engine/text/Parse.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/package/UiPackage.h"
#include "framework/event/EventController.h"
#include "framework/ui/WindowKit.h"

namespace game::battle {
namespace {

constexpr std::string_view emojiPackage = "X_EmotionWin", emojiPrefix = "emotion_";

std::string PictureOf(int emotionId) { return PathDF::XEmotion + emojiPrefix + std::to_string(emotionId); }

}   // namespace

void XEmojiPresenter::ClickEmojiBtn() { View().ShowList(!View().IsListOpen()); }

void XEmojiPresenter::PlayerSendEmoji(int emotionId) {
    SendMainEmoji(ECamp::Player, emotionId);
    View().ShowList(false);
}

void XEmojiPresenter::SendMainEmoji(ECamp camp, int emotionId) {
    if (camp == ECamp::None) return;
    const engine::Node* treasure =
        camp == ECamp::Player ? XBackpackManager::GetPlayerTreasure() : XBackpackManager::GetEnemyTreasure();
    if (treasure) {
        const engine::Vector3 position = treasure->Position() + engine::Vector3{0, 0.2f, 0};
        View().PlayPop(-int(camp), engine::UiRoot::Get().FromWorld(position), emotionId);
    }
    if (camp == ECamp::Player)
        ZaveDedi::StrEventMgr().Notify(BattleEmoji::EmojiEvent, {XGameConfig::EmojiEvent::PlayerEmoji});
}

void XEmojiPresenter::SendAutoChessEmoji(int insId, int emotionId) {
    auto* hud = ZaveDedi::UIMgr().GetWindow<XMainPresenter>();
    const std::optional<engine::Vector2> avatar = hud ? hud->View().Lobby().GetChessAvatorPos(insId) : std::nullopt;
    if (avatar) View().PlayPop(insId, *avatar, emotionId);
}

void XEmojiView::OnCreated() {
    auto& list = Part<engine::List>("list");
    list.ReturnAll();
    for (const std::string& item : engine::UiPackage::Items(emojiPackage)) {
        const auto id =
            item.starts_with(emojiPrefix) ? engine::ParseInt(item.substr(emojiPrefix.size())) : std::nullopt;
        if (!id) continue;
        engine::UiComponent& button = list.TakeItem();
        button.SetIcon(PictureOf(*id));
        OnClick(button, &XEmojiPresenter::PlayerSendEmoji, *id);
    }
    ShowList(false);
}

bool XEmojiView::IsListOpen() const { return Content()->GetController("state").Index() == 1; }

void XEmojiView::ShowList(bool isOpen) { Content()->GetController("state").SetIndex(isOpen); }

void XEmojiView::PlayPop(int key, engine::Vector2 position, int emotionId) {
    engine::UiComponent*& bubble = _coms[key];
    if (!bubble) bubble = &Content()->Add(engine::UiPackage::Make(emojiPackage, "Comp_Pop"));
    bubble->SetScale(1.5f);
    position.y = std::max(position.y, bubble->Height() * bubble->ScaleY());   // stays on the screen
    PlacePivotAt(*bubble, position);
    bubble->Get("body/icon").SetIcon(PictureOf(emotionId));
    bubble->GetTransition("anim").Play();
}

}   // namespace game::battle
