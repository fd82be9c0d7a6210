#include "ui_common/reddot/RedDotManager.h"

#include "data/blocks/RedDotData.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <stdexcept>

namespace game {

void RedDotNode::AddChild(RedDotNode& child) {
    child._parent = this;
    _children.push_back(&child);
}

void RedDotNode::SetActive(bool isActive) {
    if (isActive == _isActive) return;
    _isActive = isActive;
    if (OnStatusChanged) OnStatusChanged(isActive);
    if (_parent) _parent->Refresh();
}

void RedDotNode::Refresh() {
    if (_triggerType == ERedDotTriggerType::Once && RedDotManager::Ins().IsConsumed(_key)) return SetActive(false);
    SetActive((_checkFunc && _checkFunc()) || std::ranges::any_of(_children, &RedDotNode::IsActive));
}

void RedDotNode::RefreshAll() {
    for (RedDotNode* child : _children) child->RefreshAll();
    Refresh();
}

void RedDotNode::Consume() {
    if (!_isActive) return;
    if (_triggerType == ERedDotTriggerType::Once) RedDotManager::Ins().SetConsumed(_key);
    SetActive(false);
}

void RedDotManager::Init() { _data = &GetData<RedDotData>(); }

RedDotNode& RedDotManager::Register(std::string_view key, RedDotNode* parent, RedDotNode::Test checkFunc,
                                    std::string id, ERedDotTriggerType triggerType) {
    if (triggerType == ERedDotTriggerType::Once && id.empty())
        throw std::invalid_argument("id: 触发类型为Once时，id不能为空");
    const std::string fullKey = parent ? parent->Key() + '/' + std::string(key) : std::string(key);
    RedDotNode*& node = _byKey[fullKey];
    if (node) return *node;
    node = _nodes.emplace_back(std::make_unique<RedDotNode>(fullKey, std::move(id), triggerType, std::move(checkFunc)))
               .get();
    if (parent) parent->AddChild(*node);
    return *node;
}

namespace {

void FindBelow(const RedDotNode& node, const std::string& ending, std::vector<RedDotNode*>& found) {
    for (RedDotNode* child : node.Children()) {
        if (child->Key().ends_with(ending)) found.push_back(child);
        FindBelow(*child, ending, found);
    }
}

}   // namespace

RedDotNode* RedDotManager::FindNode(std::string_view key, const RedDotNode* parent) const {
    if (const auto known = _byKey.find(std::string(key)); known != _byKey.end()) return known->second;
    std::vector<RedDotNode*> found;
    const std::string ending = '/' + std::string(key);
    if (parent) {
        FindBelow(*parent, ending, found);
    } else {
        for (const auto& node : _nodes)
            if (!node->Parent()) FindBelow(*node, ending, found);
    }
    if (found.size() > 1)
        engine::Log(engine::LogLevel::Error, "存在多个末级 key 为 ", key,
                    " 的红点节点，当前返回第一个，传入完整路径或指定父节点精确查找。");
    return found.empty() ? nullptr : found.front();
}

void RedDotManager::Refresh(std::string_view key, const RedDotNode* parent) {
    if (RedDotNode* node = FindNode(key, parent)) node->Refresh();
}

void RedDotManager::RefreshAll(std::string_view key, const RedDotNode* parent) {
    if (RedDotNode* node = FindNode(key, parent)) node->RefreshAll();
}

bool RedDotManager::IsActive(std::string_view key, const RedDotNode* parent) const {
    const RedDotNode* node = FindNode(key, parent);
    return node && node->IsActive();
}

bool RedDotManager::IsConsumed(const std::string& key) const { return _data && _data->RedDotFlag->Get(key); }

void RedDotManager::SetConsumed(const std::string& key) {
    if (_data) _data->RedDotFlag.Edit().Set(key, true);
}

}   // namespace game
