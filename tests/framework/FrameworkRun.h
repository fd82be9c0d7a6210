/*
 * Sets up the framework for a test, first dropping notes left by an earlier one. Time passes only
 * when the loop is told to run a frame.
 */
#pragma once

#include "engine/assets/Assets.h"
#include "engine/core/task/Loop.h"
#include "engine/render/WorldContent.h"
#include "framework/Notes.h"
#include "framework/ZaveDedi.h"
#include "framework/settings/BuildSettings.h"

// The framework without the game: its modules on virtual time.
class FrameworkRun {
public:
    FrameworkRun() {
        TakeNotes();
        engine::Assets::SetFolder(game::BuildSettings::OfThisBuild().ContentFolder());
        engine::AddWorldContent();
        game::ZaveDedi::CreateModules();
    }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) loop.Frame(1.0 / 60);
    }

    // As a member it exists before the constructor body creates the modules.
    engine::Loop loop{engine::Loop::Time::Virtual};
};
