#pragma once

#include "engine/core/event/Hooks.h"

namespace game {

struct PlayerIconCfg;

// The values of PlayerIconCfg::Type and PlayerIconCfg::LockWay.
enum class PlayerIconType { Avatar = 1, Frame };
enum class AvatarUnlockType { Default, HeroGet, StagePass, ItemGet };

// The pictures and frames that the player may wear. Some are free, others come with a hero, a level or an item.
//
// Part of PlayerManager.
class PlayerAvatars {
public:
    // Called whenever heroes, levels or items may have changed what is unlocked.
    void UpdateAvatorUnlockState();
    // For windows that mark new avatars.
    engine::HookList AvatarsUnlocked;

    void UnlockAvatar(int id);
    bool IsUnlockAvatar(int id) const;

    // Unlocked, but not looked at yet.
    bool IsNewUnlockAvatar(int id) const;
    void RemoveNewUnlockAvatar(int id);

    // The chosen one, at first the first free one of the table. Returns null if the table no longer has it.
    const PlayerIconCfg* GetPlayerAvatar();
    const PlayerIconCfg* GetPlayerAvatarFrame();
    const PlayerIconCfg* GetDefaultAvatar(PlayerIconType type) const;

    // Nothing in the game calls these yet.
    void ClearNewUnlockAvatar();
};

}   // namespace game
