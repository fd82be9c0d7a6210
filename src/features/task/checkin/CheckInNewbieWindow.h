#pragma once

#include "features/task/checkin/CheckInStrip.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game {

class CheckInNewbieView;

// The same check-in with another look for new players, who get a prize on days 2 and 7. Nothing in the game opens it.
class CheckInNewbiePresenter final : public PresenterOf<CheckInNewbieView> {
public:
    void Open();
    void RefreshView();
    void OnClickItem(size_t index);
    void OnClickCheckIn();

private:
    std::vector<CheckInItem> _datas;
};

class CheckInNewbieView final : public ViewOf<CheckInNewbiePresenter> {
public:
    void SetUIConfig() override { SetConfig("CheckInNewbieWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetDay(size_t index, const CheckInItem& item);
};

}   // namespace game
