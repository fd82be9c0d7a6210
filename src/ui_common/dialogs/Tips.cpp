#include "ui_common/dialogs/Tips.h"

#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/language/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "ui_common/dialogs/TipHudWindow.h"

namespace game::SimTools {

namespace {

constexpr double msBetweenRewardTips = 600;

engine::Task<> ShowTipsInTurn(std::vector<std::string> tips) {
    for (std::string& text : tips) {
        ShowStringTipHud(Tip{.Content = std::move(text), .IsReward = true});
        co_await engine::Delay(msBetweenRewardTips);
    }
}

}   // namespace

void ShowStringTipHud(Tip tip) {
    if (tip.LanguageId == "TIPS_PURCHASE_FAIL" || tip.LanguageId == "Tips_diamond_error_1")
        ZaveDedi::EventMgr().Send(EventConfig::PiggyBank::Check);
    UIManager& windows = ZaveDedi::UIMgr();
    auto* window = windows.GetWindow<TipHudPresenter>();
    (window ? *window : windows.ShowWindow<TipHudPresenter>()).AddShowContent(std::move(tip));
}

void ShowStringTipHud(std::string_view key) { ShowStringTipHud(key, key); }

void ShowStringTipHud(std::string_view textKey, std::string_view languageId) {
    ShowStringTipHud(Tip{.Content = LanguageManager::Ins().GetString(textKey), .LanguageId = std::string(languageId)});
}

void ShowRewardTips(std::vector<std::string> tips) { Detach(ShowTipsInTurn(std::move(tips))); }

}   // namespace game::SimTools
