#pragma once

#include "engine/ui/List.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <string>
#include <vector>

namespace game {

struct DropCfg;
struct ItemsCfg;
struct RankBoxCfg;

// Tells about an item: what it is for, what is inside, where to get it. From the backpack a chip box can be opened
// here. PopUpTools::ShowPopUp opens it. Arguments: the item's id, and whether it comes from the backpack.
class ResPopPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OnClosed() override;
    void OnClickGo(int type);
    void OnClickBoxSubmit(engine::Vector2 from);   // what comes out flies from there
    void OnClickSell();
    void CloseView();

private:
    const ItemsCfg* _itemCfg = nullptr;
    bool _isOpening = false;   // of a box; it happens once for each time that the window is shown
};

class ResPopView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("ResPopWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;
    engine::Task<> DoOpenAnimation() override;

    void RefreshNormalView(const ItemsCfg& item, int curItemNum, bool isBag);

private:
    void ShowNormalView(const ItemsCfg& item, int curItemNum, bool isBag, const std::string& des);
    void ShowBox(const ItemsCfg& item, const std::vector<const DropCfg*>& rows, bool isBag);
    void ShowChips(const RankBoxCfg& chest);
    void RefreshNormalSkipItem(int index, engine::UiObject& row);

    engine::UiComponent* _normalPop = nullptr;
    engine::UiComponent* _chestPop = nullptr;
    std::vector<int> _obtain;   // ways to get it
    bool _isOpen = false;       // taps count
};

}   // namespace game
