#include "engine/scene/Template.h"

#include "engine/json/Json.h"
#include "engine/scene/ComponentKinds.h"
#include "engine/scene/Scene.h"

namespace engine {

class TemplateReader {
public:
    explicit TemplateReader(ContentReader& reader) : _reader(reader) {}

    TemplatePtr Read(const Json& json) {
        Node* root = ReadNode(json);
        if (!root) return nullptr;
        auto made = std::make_shared<const Template>(*root);
        _reader.SetLinks(*root);
        return made;
    }

private:
    Node* ReadNode(const Json& json) {
        if (!json.is_object()) {
            _reader.Expected("an object in braces", json);
            return nullptr;
        }
        Node& node = *new Node("");
        for (const auto& [key, value] : json.items()) ReadPart(node, key, value);
        return &node;
    }

    void ReadPart(Node& node, const std::string& key, const Json& json) {
        if (key == "Name") return ReadContent(_reader, json, node._name);
        if (key == "Tag") return ReadContent(_reader, json, node._tag);
        if (key == "Shown") return ReadContent(_reader, json, node._isShown);
        if (key == "Scale") return ReadContent(_reader, json, node._scale);
        if (key == "Layer") return ReadLayer(node, json);
        if (key == "Position") {
            Vector3 position;
            ReadContent(_reader, json, position);
            node._position = position;
        } else if (key == "Angles") {
            Vector3 angles;
            if (json.is_number())
                angles.z = json.get<float>();
            else
                ReadContent(_reader, json, angles);
            node._rotation = Rotation::FromAngles(angles);
        } else if (key == "Components") {
            _reader.ForEach(json, [&](const Json& component) { ReadComponent(node, component); });
        } else if (key == "Children") {
            _reader.ForEach(json, [&](const Json& child) { ReadChild(node, child); });
        } else {
            _reader.Expected("a known key instead of " + key, json);
        }
    }

    void ReadLayer(Node& node, const Json& json) {
        std::string name;
        ReadContent(_reader, json, name);
        const int layer = Scene::LayerIndex(name);
        if (layer < 0) return _reader.Expected("the name of a layer", json);
        node._layer = layer;
    }

    void ReadChild(Node& parent, const Json& json) {
        Node* child = ReadNode(json);
        if (!child) return;
        child->_parent = &parent;
        parent._children.Add(*child);
    }

    void ReadComponent(Node& node, const Json& json) {
        const Json& name = engine::Child(json, "Is");
        const ComponentKind* kind =
            name.is_string() ? ComponentKinds::Find(name.get_ref<const std::string&>()) : nullptr;
        if (!kind)
            return _reader.Expected("a known component: {\"Is\": \"SpriteRenderer\", …}", name.is_null() ? json : name);
        Component& component = node.Attach(*kind);
        const AuthoredFields* fields = kind->Fields();
        for (const auto& [key, value] : json.items()) {
            const AuthoredField* field = fields ? fields->Find(key) : nullptr;
            if (key == "Is") continue;
            if (key == "Enabled")
                ReadContent(_reader, value, component._isEnabled);
            else if (field)
                field->Read(_reader, value, field->In(dynamic_cast<void*>(&component)));
            else
                _reader.Expected("a known field instead of " + key, value);
        }
    }

    ContentReader& _reader;
};

TemplatePtr Template::Read(std::string_view json, const std::string& file) {
    ContentReader reader(json, file);
    return reader.Root().is_null() ? nullptr : TemplateReader(reader).Read(reader.Root());
}

Template::~Template() { Node::DeleteTree(*_root); }

SceneDataPtr SceneData::Read(std::string_view json, const std::string& file) {
    ContentReader reader(json, file);
    if (reader.Root().is_null()) return nullptr;
    auto scene = std::make_shared<SceneData>();
    ReadContent(reader, Child(reader.Root(), "Name"), scene->Name);
    reader.ForEach(Child(reader.Root(), "Objects"), [&](const Json& object) {
        if (TemplatePtr read = TemplateReader(reader).Read(object)) scene->Objects.push_back(std::move(read));
    });
    return scene;
}

}   // namespace engine
