#pragma once

#include "engine/core/value/TypeName.h"
#include "framework/manager/IManager.h"
#include "framework/manager/Singleton.h"

namespace game {

// Keeps the state and the rules of one feature for the whole run. A new one takes three steps:
//   1. class MailManager : public BaseManager<MailManager> { void Init() override; … };
//   2. GameModuleManager::Register<MailManager>() in the feature's Register function;
//   3. its line in ManagerPriority.h says when it is created and called.
// Reach it as MailManager::Ins().
template <class T>
class BaseManager : public Singleton<T>, public IManager {
protected:
    BaseManager() { Name = engine::NameOf<T>(); }
};

}   // namespace game
