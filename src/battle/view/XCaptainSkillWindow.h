#pragma once

#include "battle/core/BattleDefine.h"
#include "framework/ui/Window.h"

namespace game::battle {

class XCaptainSkillView;

// The cut-in that shows a captain when he casts his skill. Once opened, it stays open for the rest of the battle.
class XCaptainSkillPresenter final : public PresenterOf<XCaptainSkillView> {
public:
    void PlayAnim(ECamp camp, std::string_view role);   // `role` names the captain's picture
};

class XCaptainSkillView final : public ViewOf<XCaptainSkillPresenter> {
public:
    void SetUIConfig() override { SetConfig("X_CaptainSkillWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;

    void PlayAnim(ECamp camp, std::string_view role);
};

}   // namespace game::battle
