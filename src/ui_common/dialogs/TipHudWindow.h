#pragma once

#include "framework/ui/Window.h"
#include "ui_common/dialogs/Tips.h"

#include <vector>

namespace game {

class TipHudView;

// Short texts that float up over everything else. SimTools::ShowStringTipHud hands them over.
class TipHudPresenter final : public PresenterOf<TipHudView> {
public:
    void AddShowContent(Tip tip);
};

class TipHudView final : public ViewOf<TipHudPresenter> {
public:
    void SetUIConfig() override { SetConfig("TipHudWin", UILayer::GMWin, CacheTime::Max); }
    void OnCreated() override;

    void AddData(Tip tip);

private:
    engine::Button& TakeButton();
    engine::Task<> ShowTip(engine::Button* button, Tip tip);

    engine::Button* _template = nullptr;
    float _startPosY = 0;
    std::vector<engine::Button*> _hiddenList;   // the one that is idle for longest comes first
    int _addIndex = 0, _endIndex = 0;           // tips since the last moment without any
};

}   // namespace game
