#include "battle/view/RegisterViews.h"

#include "battle/view/BattleReportWindow.h"
#include "battle/view/SkillSelectionWindow.h"
#include "battle/view/StatisticsWindow.h"
#include "battle/view/XBannerWindow.h"
#include "battle/view/XBossInfoWindow.h"
#include "battle/view/XCaptainSkillWindow.h"
#include "battle/view/XDetailWindow.h"
#include "battle/view/XEmojiWindow.h"
#include "battle/view/XMainWindow.h"
#include "battle/view/XPauseWindow.h"
#include "battle/view/XReliveWindow.h"
#include "battle/view/XRoleDetailWindow.h"
#include "battle/view/XSurrenderWindow.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/UIManager.h"
#include "ui_common/rewards/RewardAnimWindow.h"
#include "ui_common/tools/ClassFuncs.h"

namespace game::battle {
namespace {

// A step of the tutorial: one function returns what to highlight, the other does what the tap on it does.
template <class View>
void AddGuideStep(std::string_view window, std::string_view getName, engine::UiObject* (View::*get)() const,
                  std::string_view tapName, void (View::*tap)()) {
    CommonTools::AddClassFunc(window, getName, [get](BaseView& view, const engine::Args&) -> engine::Value {
        return (static_cast<View&>(view).*get)();
    });
    CommonTools::AddClassFunc(window, tapName, [tap](BaseView& view, const engine::Args&) {
        (static_cast<View&>(view).*tap)();
        return engine::Value();
    });
}

void AddGuideSteps() {
    AddGuideStep("XMain", "GetGuideUpBtn", &XMainView::GetGuideUpBtn, "OnGuideUpBtn", &XMainView::OnGuideUpBtn);
    AddGuideStep("XMain", "GetGuideMySummon", &XMainView::GetGuideMySummon, "OnGuideMySummon",
                 &XMainView::OnGuideMySummon);
    AddGuideStep("XMain", "GetCaptainGuideBtn", &XMainView::GetCaptainGuideBtn, "OnCaptainGuideBtn",
                 &XMainView::OnCaptainGuideBtn);
    CommonTools::AddClassFunc("XMain", "GetExpIconObj", [](BaseView& view, const engine::Args&) -> engine::Value {
        return &static_cast<XMainView&>(view).GetExpIconObj();
    });
    AddGuideStep("XRoleDetail", "GetGuideSummon", &XRoleDetailView::GetGuideSummon, "DoGuideSummon",
                 &XRoleDetailView::DoGuideSummon);
    CommonTools::AddGuideButton("XRoleDetail", "GetGuideSummonBtn", "OnGuideSummonBtn", "HandleSummon/btn_summon");
    AddGuideStep("XRoleDetail", "GetGuideMix", &XRoleDetailView::GetGuideMix, "DoGuideMix",
                 &XRoleDetailView::DoGuideMix);
    AddGuideStep("SkillSelection", "GetGuideSkillItem", &SkillSelectionView::GetGuideSkillItem, "GetGuideSkillClick",
                 &SkillSelectionView::GetGuideSkillClick);
    AddGuideStep("XBossInfo", "GetGuideBoss", &XBossInfoView::GetGuideBoss, "OnGuideBoss", &XBossInfoView::OnGuideBoss);
    AddGuideStep("XRelive", "GetGuideSure", &XReliveView::GetGuideSure, "OnGuideSureClick",
                 &XReliveView::OnGuideSureClick);
    AddGuideStep("XDetail", "GetGuideDetail", &XDetailView::GetGuideDetail, "OnGuideDetailClick",
                 &XDetailView::OnGuideDetailClick);
}

template <class... Presenters>
void AddWindows() {
    (UIManager::Register<Presenters>(), ...);
}

}   // namespace

void RegisterBattleViews() {
    AddWindows<XMainPresenter, XRoleDetailPresenter, XBannerPresenter, XSurrenderPresenter, BattleReportPresenter,
               SkillSelectionPresenter, StatisticsPresenter, XEmojiPresenter, XCaptainSkillPresenter,
               XBossInfoPresenter, XRelivePresenter, XPausePresenter, XDetailPresenter>();
    AddGuideSteps();
    RegisterFlightTarget(GameConfig::ItemId::CombatCoin, [] {
        auto* hud = ZaveDedi::UIMgr().GetWindow<XMainPresenter>();
        return hud ? std::optional(hud->GetCoinPos()) : std::nullopt;
    });
}

}   // namespace game::battle
