#pragma once

#include "battle/entity/attribute/AttrType.h"
#include "framework/ui/Window.h"

#include <string>
#include <vector>

namespace game {
struct AttributeCfg;
}

namespace game::battle {

struct AttrStruct {
    AttrType Type = {};
    const AttributeCfg* AttrCfg = nullptr;   // its Flag tells an amount from a percentage
    std::string Icon;
    std::string Name, Des;   // language keys
    float BaseValue = 0, CurValue = 0;
};

class XDetailView;

// Lists attributes with their present values, and explains the one that is tapped. No button opens it.
class XDetailPresenter final : public PresenterOf<XDetailView> {
public:
    void Open(std::vector<AttrStruct> attributes);
};

class XDetailView final : public ViewOf<XDetailPresenter> {
public:
    void SetUIConfig() override { SetConfig("X_DetailWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override { CloseOnClick("action/btn_close"); }

    void SetView(const std::vector<AttrStruct>& attributes);

    // The tutorial calls these by name.
    engine::UiObject* GetGuideDetail() const { return &Part("action/n4"); }
    void OnGuideDetailClick() {}

private:
    void Explain(const AttrStruct& attribute);
};

}   // namespace game::battle
