#include "features/level/RegisterLevel.h"

#include "features/level/MainLevelWindow.h"
#include "features/level/MatchWindow.h"
#include "features/level/SettlementWindow.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/MainTagWindow.h"

namespace game {

void RegisterLevel() {
    UIManager::Register<MainLevelPresenter>();
    UIManager::Register<MatchPresenter>();
    UIManager::Register<SettlementPresenter>();
    MainTabs::AddWindow<MainLevelPresenter>(EMainBtnTag::Combat);
    MainLevelView::OfferToGuide();
}

}   // namespace game
