#pragma once

#include "engine/core/event/IntBus.h"
#include "engine/core/event/TextBus.h"

#include <optional>
#include <string>

namespace game {

class SceneManager;
class UIManager;

// The payload of ExitApplication::MsgID.
struct ExitAppEvent {
    int ErrorCode;
};

// The entry to the framework: its modules, and the current user and device. Everything here lives for one run.
//
//     ShowWindow<MailPresenter>();
//     _life.Keep(ZaveDedi::EventMgr().Add(EventConfig::DailyChange, [this] { Refresh(); }));
//
// Modules of other floors are reached by their own Ins(), such as TableManager::Ins().
class ZaveDedi {
public:
    static UIManager& UIMgr();         // framework/ui/UIManager.h
    static SceneManager& SceneMgr();   // framework/scene/SceneManager.h

    // Events by number and by name. They exist before any module does.
    static engine::IntBus& EventMgr();
    static engine::TextBus& StrEventMgr();

    static const std::string& UID();   // the player's account. It is part of the key to his data: never log it
    static void SetUID(std::string uid);
    static const std::string& DevID();   // the device; the same holds
    static void SetDevID(std::string id);
    static const std::string& DataVer();   // of the game's data
    static void SetDataVer(std::string version);
    static const std::string& OS();   // what the server calls the device's system
    static void SetOS(std::string tag);

    // Asks the game to end, as the server wants it: 1002, 1003 or 10001. The city listens to ExitApplication::MsgID and
    // notifies the player. If the city is not open, the request is kept until it opens.
    static void ExitApp(int errorCode);
    static std::optional<int> ExitRequest();

    // Creates the modules above. They are called each frame in the order of their creation, after those of the player's
    // data, which the start-up creates first.
    static void CreateModules();
};

}   // namespace game
