#pragma once

// What the .cpp file of a window usually needs. Don't include it in headers.

#include "engine/ui/Transition.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/Loader.h"
#include "framework/ZaveDedi.h"
#include "framework/define/PathDF.h"
#include "framework/language/Text.h"
#include "framework/sound/SoundManager.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
