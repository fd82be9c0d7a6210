#pragma once

#include "engine/core/event/TextBus.h"

namespace game {

// Events by name. The game has one, ZaveDedi's StrEventMgr, and each fighter of a battle has its own.
using EventController = engine::TextBus;

}   // namespace game
