#include "battle/view/XCaptainSkillWindow.h"

#include "engine/ui/control/Graph.h"
#include "framework/define/PathDF.h"
#include "ui_common/tools/UiEffects.h"

namespace game::battle {

void XCaptainSkillPresenter::PlayAnim(ECamp camp, std::string_view role) { View().PlayAnim(camp, role); }

void XCaptainSkillView::OnCreated() {
    for (const auto& [holder, band] : {std::pair{"my/effect_top", "01_buleup"},
                                       {"my/effect_bottom", "01_buledown"},
                                       {"oppo/effect_top", "02_purpleup"},
                                       {"oppo/effect_bottom", "02_purpledown"}}) {
        const std::string path = std::string("XGame/Effects/Effect_New/effect_ui_captainskills") + band;
        CommonTools::CreatEffect(Part<engine::Graph>(holder), path, {300, 300, 300});
    }
    Part("my").SetVisible(false);
    Part("oppo").SetVisible(false);
}

void XCaptainSkillView::PlayAnim(ECamp camp, std::string_view role) {
    auto& cutIn = Part<engine::UiComponent>(camp == ECamp::Player ? "my" : "oppo");
    cutIn.Get("role").SetIcon(PathDF::Common + role);
    cutIn.SetVisible(true);
    cutIn.GetTransition("anim").Play([&cutIn] { cutIn.SetVisible(false); });
}

}   // namespace game::battle
