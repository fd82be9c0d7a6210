#pragma once

#include "engine/ui/package/ComponentReader.h"

namespace engine {

// Reads a <transition> and adds it to the component, whose parts are known by now.
void ReadTransition(const PackageText& package, pugi::xml_node node, const ComponentReader& component,
                    UiTemplate& made);

}   // namespace engine
