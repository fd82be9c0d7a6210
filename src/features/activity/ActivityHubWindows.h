#pragma once

#include "data/blocks/OperationActivityData.h"
#include "engine/core/collection/OrderedMap.h"
#include "framework/define/SystemDefine.h"
#include "framework/ui/Window.h"

#include <string>
#include <vector>

// The two ways to present a group of activities. Both show OperationActivityManager::ClickGroupId.
namespace game {

// An activity's button or tab in a hub.
struct ActiveTagStruct {
    EActivityType Type = {};
    BtnState State = BtnState::HideRedPoint;
    std::string Title = {};   // a text key
    std::string Icon = {};
    int Sort = 0;
    bool IsEnd = false;
};
using ActiveTags = engine::OrderedMap<EActivityType, ActiveTagStruct>;

class ActiveSumView;

// A page with a button for each activity of the group, also for those that have ended.
class ActiveSumPresenter final : public PresenterOf<ActiveSumView> {
public:
    void OnOpened() override;
    void OnUpdate(float dt) override;

    void OnClickItem(EActivityType type);
    void OnClickRule();
    void RefreshReddotWithType(EActivityType type);

private:
    void RefreshView();

    int _groupId = 0;
    ActiveTags _allData;
};

class ActiveSumView final : public ViewOf<ActiveSumPresenter> {
public:
    void SetUIConfig() override;
    void OnCreated() override;

    void SetView(const std::vector<ActiveTagStruct>& data, std::string_view titleKey);

private:
    engine::Task<> FlyPast();
};

class ActiveTagView;

// A tab bar above the windows of the group's running activities. It switches between them.
class ActiveTagPresenter final : public PresenterOf<ActiveTagView> {
public:
    void OnOpened() override;
    void OnClosed() override;

    void OnClickItem(EActivityType type);
    void OnClickClose();
    void SetClickable(bool clickable) { _clickable = clickable; }
    void RefreshReddotWithType(EActivityType type);

private:
    void RefreshView();

    int _groupId = 0;
    EActivityType _curType = {};
    bool _clickable = true;
    ActiveTags _allData;
};

class ActiveTagView final : public ViewOf<ActiveTagPresenter> {
public:
    void SetUIConfig() override;
    void OnCreated() override;

    void SetView(std::vector<ActiveTagStruct> data, EActivityType selectType);

private:
    void ItemRenderer(int index, engine::UiComponent& item);

    std::vector<ActiveTagStruct> _data;
    EActivityType _selectType = {};
};

}   // namespace game
