/*
 * Loads the content files one by one and gathers whatever is logged on the way. Faults are not
 * returned by the checks: the loaders and CheckParts write to the log, and a listener in
 * CheckWorldContent turns each warning or error into one entry of the result. WithSource then
 * rewrites the path at its start. The listener must therefore exist before the first load, and a
 * new check only has to log what it finds.
 */
#include "tools/world/WorldCheck.h"

#include "app/Features.h"
#include "app/Game.h"
#include "engine/ai/BehaviorTree.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Skeleton.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/render/WorldContent.h"
#include "engine/scene/Template.h"

#include <filesystem>

namespace tools {
namespace {

using namespace engine;

// Animators without an animation and skeletons without skins are skipped. A part missing from a
// skeleton is reported once for each skin that names it.
void CheckParts(const std::string& location, const Node& root) {
    const auto report = [&](const std::string& fault) { Log(LogLevel::Error, location, ": ", fault); };
    for (const Animator* animator : root.AllBelow<Animator>(true)) {
        if (!animator->Animation) continue;
        for (const AnimationData::Target& target : animator->Animation->Targets)
            if (!Pose::CanAnimate(animator->Object(), target))
                report("nothing to animate as \"" + target.Object + ":" + target.Set + "\"");
    }
    for (const Skeleton* skeleton : root.AllBelow<Skeleton>(true)) {
        if (!skeleton->Skins) continue;
        for (const auto& [name, skin] : *skeleton->Skins)
            for (const auto& [part, change] : skin)
                if (!skeleton->FindBone(part)) report("no part \"" + part + "\" for the skin " + name);
    }
}

// For animations and trees the load is the whole check, so its result is dropped. Scenes and
// templates that fail to load are passed over here, and the others have their parts checked too.
// Locations are relative to the content folder, so "/Shared/" matches only a folder that lies
// inside another.
void Check(const std::string& location) {
    if (location.ends_with(".animation.json")) Assets::Load<AnimationData>(location);
    if (location.ends_with(".tree.json")) Assets::Load<TreeData>(location);
    if (location.ends_with(".scene.json"))
        if (const auto scene = Assets::Load<SceneData>(location))
            for (const TemplatePtr& object : scene->Objects) CheckParts(location, object->Root());
    // Templates in a folder "Shared" are only bases, and may lack parts.
    if (location.ends_with(".template.json"))
        if (const auto loaded = Assets::Load<Template>(location);
            loaded && location.find("/Shared/") == std::string::npos)
            CheckParts(location, loaded->Root());
}

// Names the file to edit, not its copy in the build folder: "Models/Sea/Ship…" is packaged from
// content/models/Sea/Ship….
std::string WithSource(std::string fault) {
    const std::string folder = Assets::Folder().string() + '/';
    if (fault.starts_with(folder)) fault.erase(0, folder.size());
    // Only the first letter changes: 'M' plus the distance from 'A' to 'a' is 'm', so "Maps/Bay"
    // becomes "content/maps/Bay". A fault that starts with none of these names is returned without
    // the prefix.
    for (const char* packaged : {"Effects/", "Maps/", "Models/", "Pictures/", "Scenes/", "Trees/"})
        if (fault.starts_with(packaged))
            return "content/" + std::string(1, char(fault[0] + 'a' - 'A')) + fault.substr(1);
    return fault;
}

}   // namespace

std::vector<std::string> CheckWorldContent() {
    std::vector<std::string> faults;
    // Keeps only the first line of a message; without a line break, find returns npos and substr
    // keeps it whole. The listener refers to `faults`, which is declared first and so outlives it.
    const LogListener listener([&](LogLevel level, std::string_view line) {
        if (level != LogLevel::Log) faults.push_back(WithSource(std::string(line.substr(0, line.find('\n')))));
    });
    const Loop loop(Loop::Time::Virtual);
    Assets::SetFolder(game::GameOptions().ContentFolder);
    AddWorldContent();
    // Registration comes before the walk, so that the features are known when the first file is
    // loaded.
    game::RegisterFeatures();
    // The order of the walk is unspecified, and so is the order of the faults. generic_string
    // gives forward slashes on Windows too, which the folder tests above rely on.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Assets::Folder()))
        Check(entry.path().lexically_relative(Assets::Folder()).generic_string());
    return faults;
}

}   // namespace tools
