#pragma once

#include "engine/scene/Node.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// An object as content describes it, ready to be copied into the scene. It is in no scene itself: no hook ever runs for
// it, but its scale and the fields of its components can be read.
// content/models/README.md describes the format.
class Template {
public:
    // Returns null if the JSON describes no object. Malformed parts are logged with their line and skipped.
    static std::shared_ptr<const Template> Read(std::string_view json, const std::string& file);

    explicit Template(Node& root) : _root(&root) {}
    ~Template();
    Template(const Template&) = delete;
    Template& operator=(const Template&) = delete;

    const Node& Root() const { return *_root; }

private:
    Node* _root;
};
using TemplatePtr = std::shared_ptr<const Template>;

// As a field of a component: an address, or a template in braces.
void ReadContent(ContentReader& reader, const Json& json, TemplatePtr& value);

// The root objects of a scene: {"Name": "Main", "Objects": […]}.
struct SceneData {
    std::string Name;
    std::vector<TemplatePtr> Objects;

    static std::shared_ptr<const SceneData> Read(std::string_view json, const std::string& file);
};
using SceneDataPtr = std::shared_ptr<const SceneData>;

}   // namespace engine
