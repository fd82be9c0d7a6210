#pragma once

#include "engine/scene/Node.h"

#include <string>
#include <vector>

namespace engine {

// Copies objects with all that is below them. References among the originals point to the copies' counterparts.
class Copier {
public:
    Node& Add(const Node& original, Node* parent, std::string_view name);

    // Once all objects exist: fills in the fields, then runs the created and enabled hooks.
    void Finish();

    // Fills an empty object of a template with all but the name of `original`. No hook runs.
    static void CopyTemplate(const Node& original, Node& copy);

private:
    void Fill(const Node& original, Node& copy);
    void CopyFields();

    std::vector<const Node*> _originalNodes;
    std::vector<const Component*> _originals;
    std::vector<Component*> _copies;
};

}   // namespace engine
