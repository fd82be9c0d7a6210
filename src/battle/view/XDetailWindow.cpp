#include "battle/view/XDetailWindow.h"

#include "engine/math/Numbers.h"
#include "framework/ui/WindowKit.h"
#include "tables/AttributeCfg.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/UiPlaces.h"

namespace game::battle {
namespace {

std::string ValueText(const AttrStruct& attribute) {
    const bool isPer10000 = attribute.Type == AttrType::Speed || attribute.Type == AttrType::GRadius;
    const float value = isPer10000 ? attribute.CurValue / 10000 : attribute.CurValue;
    if (!isPer10000 && attribute.AttrCfg && attribute.AttrCfg->Flag == 0)
        return engine::Format("{0:0.##}%", value / 100);
    return value >= 10000 ? CommonTools::FormatNum(engine::ToInt(value)) : engine::Format("{0:0.##}", value);
}

}   // namespace

void XDetailPresenter::Open(std::vector<AttrStruct> attributes) { View().SetView(attributes); }

void XDetailView::SetView(const std::vector<AttrStruct>& attributes) {
    auto& list = Part<engine::List>("action/list");
    list.ReturnAll();
    for (const AttrStruct& attribute : attributes) {
        engine::UiComponent& item = list.TakeItem();
        item.SetIcon(PathDF::XCommon + attribute.Icon);
        item.SetTitle(Text(attribute.Name));
        item.Get("des").SetTitle(ValueText(attribute));
        const float change = attribute.CurValue - attribute.BaseValue;
        item.GetController("text_color").SetPage(change > 0 ? "above" : change < 0 ? "below" : "equal");
        OnClick(item, [this, attribute] { Explain(attribute); });
    }
    engine::UiObject& panel = Part("action");
    const float rowsHeight = float((list.Count() + 1) / 2) * (list.ItemSize().y + 12);
    CommonTools::SetHeightAroundMiddle(panel, panel.Height() - list.Height() + rowsHeight);
}

void XDetailView::Explain(const AttrStruct& attribute) {
    Part("action/text_tag").SetVisible(false);
    for (const auto& [path, key] :
         {std::pair{"action/text_name", attribute.Name}, {"action/text_des", attribute.Des}}) {
        Part(path).SetTitle(Text(key));
        Part(path).SetVisible(true);
    }
}

}   // namespace game::battle
