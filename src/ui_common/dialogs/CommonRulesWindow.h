#pragma once

#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

namespace game {

// Explains the rules of a feature. Arguments: a title and a text, or the text alone; both as they are shown.
class CommonRulesPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
};

class CommonRulesView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("CommonRulesWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetTopTitle(std::string_view title) { Content()->Get("action/title_top").SetTitle(title); }
    void SetText(std::string_view text) { Content()->Get("action/com_rule/des").SetTitle(text); }
};

}   // namespace game
