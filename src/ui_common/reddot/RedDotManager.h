#pragma once

#include "engine/core/Callback.h"
#include "framework/manager/BaseManager.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace game {

class RedDotData;

// Once: when the player has seen it, it never comes back.
enum class ERedDotTriggerType { Default, Once };

// A red dot, which shows that something behind a button needs the player's attention. It is on if its own test passes
// or a child is on.
class RedDotNode {
public:
    using Test = std::function<bool()>;

    RedDotNode(std::string key, std::string id, ERedDotTriggerType triggerType, Test checkFunc)
        : _key(std::move(key)), _id(std::move(id)), _triggerType(triggerType), _checkFunc(std::move(checkFunc)) {}

    const std::string& Key() const { return _key; }   // "DailyGiftPack/Tag_Week/17"
    const std::string& Id() const { return _id; }
    bool IsActive() const { return _isActive; }
    RedDotNode* Parent() const { return _parent; }
    const std::vector<RedDotNode*>& Children() const { return _children; }

    void AddChild(RedDotNode& child);
    void Refresh();      // runs the test, and updates the parents as far as they change
    void RefreshAll();   // with all descendants, from the bottom up

    engine::Callback<void(bool)> OnStatusChanged;

    // Nothing in the game calls these yet.
    void Consume();   // the player has seen it

private:
    void SetActive(bool isActive);

    const std::string _key, _id;
    const ERedDotTriggerType _triggerType;
    const Test _checkFunc;
    bool _isActive = false;
    RedDotNode* _parent = nullptr;
    std::vector<RedDotNode*> _children;
};

// All red dots, in one tree. A feature registers its dot and refreshes it when its data has changed:
//
//     RedDotManager::Ins().Register("Mail", nullptr, [] { return MailManager::Ins().CheckRedDot(); });
//     RedDotManager::Ins().RefreshAll("Mail");
class RedDotManager final : public BaseManager<RedDotManager> {
public:
    void Init() override;

    // A known key keeps its first test. `Once` needs an id.
    RedDotNode& Register(std::string_view key, RedDotNode* parent = nullptr, RedDotNode::Test checkFunc = {},
                         std::string id = {}, ERedDotTriggerType triggerType = ERedDotTriggerType::Default);

    // By its full key, or by the last part of it: the first one found below the parent, or anywhere.
    RedDotNode* FindNode(std::string_view key, const RedDotNode* parent = nullptr) const;

    // For an unknown dot, these do nothing and return false.
    void Refresh(std::string_view key, const RedDotNode* parent = nullptr);
    void RefreshAll(std::string_view key, const RedDotNode* parent = nullptr);
    bool IsActive(std::string_view key, const RedDotNode* parent = nullptr) const;

    bool IsConsumed(const std::string& key) const;

    // Nothing in the game calls these yet.
    void SetConsumed(const std::string& key);

private:
    std::vector<std::unique_ptr<RedDotNode>> _nodes;   // in order of registration
    std::unordered_map<std::string, RedDotNode*> _byKey;
    RedDotData* _data = nullptr;
};

}   // namespace game
