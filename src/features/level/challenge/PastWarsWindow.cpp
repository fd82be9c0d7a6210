#include "features/level/challenge/PastWarsWindow.h"

#include "features/level/challenge/ChallengeTagWindow.h"
#include "features/level/challenge/PastWarsManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/FightPastChallengeCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/XMonsterCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/tools/ClassFuncs.h"

#include <algorithm>

namespace game {

using engine::List;
using engine::UiComponent;
using Chapter = FightPastChallengeCfg;

namespace {

std::optional<int> NextLockLv() {
    std::optional<int> lowest;
    for (const Chapter& chapter : AllRows<Chapter>())
        if (!PastWarsManager::IsOpen(chapter)) lowest = std::min(chapter.LockLv, lowest.value_or(chapter.LockLv));
    return lowest;
}

int RowOf(const std::vector<const Chapter*>& chapters, int chapterId) {
    const auto found = std::ranges::find(chapters, chapterId, &Chapter::ID);
    return found == chapters.end() ? 0 : int(found - chapters.begin());
}

int RowWithWork(const std::vector<const Chapter*>& chapters) {
    for (const PastWarDefine state : {PastWarDefine::UnReceive, PastWarDefine::Cur})
        for (size_t row = 0; row < chapters.size(); ++row)
            if (PastWarsManager::HasStage(*chapters[row], state)) return int(row);
    return 0;
}

}   // namespace

void PastWarsPresenter::Open(std::optional<bool> isFromHub) {
    const std::vector<const Chapter*> open = PastWarsManager::OpenChapters();
    View().SetChapters(open, NextLockLv(), isFromHub ? RowOf(open, PastWarsManager::Ins().CurId) : RowWithWork(open));
}

void PastWarsPresenter::OnStageClick(int chapterId, int stage) {
    switch (PastWarsManager::GetStageState(chapterId, stage)) {
        case PastWarDefine::Received:
            break;
        case PastWarDefine::Lock:
            SimTools::ShowStringTipHud("FightPastChallenge_03");
            break;
        case PastWarDefine::Cur:
            PastWarsManager::Ins().StartCombat(chapterId, stage);
            View().ShowStage(GetRow<Chapter>(chapterId), stage);
            break;
        case PastWarDefine::UnReceive:
            RewardPopPresenter::Show(PastWarsManager::ReceiveReward(chapterId, stage));
            View().RefreshRows();
            if (auto* hub = GetWindow<ChallengeTagPresenter>()) hub->RefreshTagBtnState();
            break;
    }
}

void PastWarsView::OfferToGuide() {
    constexpr std::string_view window = "PastWars";
    const auto firstStage = [](BaseView& view) { return static_cast<PastWarsView&>(view).StageItem(0, 0); };
    CommonTools::AddClassFunc(window, "GetLevelBtnGuide", [firstStage](BaseView& view, const engine::Args&) {
        return firstStage(view) ? firstStage(view)->Child("icon") : nullptr;
    });
    CommonTools::AddClassFunc(window, "OnLevelBtnClickGuide", [firstStage](BaseView& view, const engine::Args&) {
        if (UiComponent* stage = firstStage(view)) stage->FireClick();
        return engine::Value();
    });
    CommonTools::AddGuideSight(window, "GetSkillGuide", "OnSkillClickGuide", "com_submit/com_sure/list_skill");
    CommonTools::AddGuideSight(window, "GetRewardGuide", "OnRewardClickGuide", "com_submit/com_sure/list_reward");
}

// The panel's "btn_done" has no handler, since the mode has no battle.
void PastWarsView::OnCreated() {
    _resBar.emplace(Part<UiComponent>("ResBar"));
    _resBar->SetShopCallback([this] { Close(); });   // the shop opens on a lower layer
    CloseOnClick("btn_return");
    for (const char* button : {"com_submit/btn_mask", "com_submit/com_sure/btn_close"})
        OnClick(button, [this] { Part("com_submit").SetVisible(false); });
    Part<List>("list").SetRow(
        [this](int index, engine::UiObject& row) { UpdateWarListItem(index, static_cast<UiComponent&>(row)); });
}

void PastWarsView::SetChapters(std::vector<const Chapter*> open, std::optional<int> nextLockLv, int firstRow) {
    _chapters = std::move(open);
    _nextLockLv = nextLockLv;
    Part("com_submit").SetVisible(false);
    RefreshRows();
    Part<List>("list").ScrollTo(firstRow, false, true);
}

void PastWarsView::RefreshRows() { Part<List>("list").SetCount(int(_chapters.size()) + _nextLockLv.has_value()); }

void PastWarsView::ShowStage(const Chapter& chapter, int stage) {
    auto& panel = Part<UiComponent>("com_submit");
    panel.Get("com_sure/title").SetTitle(Text(chapter.LevelName[size_t(stage)]));

    List& skills = panel.Get<List>("com_sure/list_skill");
    skills.ReturnAll();
    for (const int id : chapter.LevelBuff[size_t(stage)]) {
        const SkillListCfg& buff = GetRow<SkillListCfg>(id);
        UiComponent& item = skills.TakeItem();
        item.SetIcon(PathDF::Common + buff.SkillIcon);
        item.SetTitle(Text(buff.SkillName));
        item.Get("des").SetTitle(Text(buff.SkillText));
    }
    RewardList::FillFromBag(panel.Get<List>("com_sure/list_reward"), chapter.Reward[size_t(stage)]);

    panel.SetVisible(true);
    panel.GetTransition("Open").Play();
}

UiComponent* PastWarsView::StageItem(int row, int stage) const {
    auto* chapter = static_cast<UiComponent*>(Part<List>("list").ItemAt(row));
    return chapter ? static_cast<UiComponent*>(chapter->Get<List>("list").ItemAt(stage)) : nullptr;
}

void PastWarsView::UpdateWarListItem(int index, UiComponent& row) {
    const bool isEnd = index >= int(_chapters.size());
    row.GetController("isEnd").SetIndex(isEnd);
    if (isEnd) return row.Get("n5").SetTitle(Text("FightPastChallenge_04", _nextLockLv.value_or(0)));

    const Chapter& chapter = *_chapters[size_t(index)];
    row.SetTitle(engine::Format("{0}.{1}", chapter.ID, Text(chapter.Name)));
    List& stages = row.Get<List>("list");
    stages.SetRow([this, &chapter](int stage, engine::UiObject& object) {
        auto& item = static_cast<UiComponent&>(object);
        const auto column = size_t(stage);
        item.GetController("state").SetIndex(int(PastWarsManager::GetStageState(chapter.ID, stage)));
        item.SetIcon(PathDF::PastWarsWin + chapter.LevelBg[column]);
        item.Get("icon_tag").SetIcon(PathDF::PastWarsWin + chapter.LevelIcon[column]);
        item.Get("icon_boss").SetIcon(PathDF::XCommon + GetRow<XMonsterCfg>(chapter.BossShow[column]).HeadIcon);
        OnClick(item, &PastWarsPresenter::OnStageClick, chapter.ID, stage);
    });
    stages.SetCount(chapter.LevelDiff);
}

}   // namespace game
