#pragma once

#include <string>
#include <vector>

namespace tools {

// Reads every scene, template, animation and behaviour tree of the packaged content, and returns what is wrong with
// them: unknown components, fields and tasks, missing pictures, templates and clips, and tracks or skins that name a
// part their model lacks. It starts a run of its own.
std::vector<std::string> CheckWorldContent();

}   // namespace tools
