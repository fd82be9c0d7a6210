#include "engine/scene/Template.h"

#include "engine/assets/Assets.h"
#include "engine/json/Json.h"
#include "engine/scene/ComponentKinds.h"
#include "engine/scene/Copier.h"
#include "engine/scene/Scene.h"

namespace engine {

class TemplateReader {
public:
    explicit TemplateReader(ContentReader& reader) : _reader(reader) {}
    ~TemplateReader() {
        for (Node* node : _removedNodes) Node::DeleteTree(*node);
        for (Component* component : _removedComponents) delete component;
    }

    // `name` is used unless the JSON has one.
    TemplatePtr Read(const Json& json, std::string_view name = "") {
        if (!IsObject(json)) return nullptr;
        Node& root = *new Node(name);
        auto made = std::make_shared<const Template>(root);
        const size_t firstLink = _reader.LinkCount();   // those before belong to a template around this one
        ReadNode(root, json);
        _reader.SetLinks(root, firstLink);
        return made;
    }

private:
    bool IsObject(const Json& json) const {
        if (!json.is_object()) _reader.Expected("an object in braces", json);
        return json.is_object();
    }

    void ReadNode(Node& node, const Json& json) {
        if (const Json& base = engine::Child(json, "Base"); !base.is_null()) ReadBase(node, base);
        for (const auto& [key, value] : json.items()) ReadPart(node, key, value);
    }

    void ReadBase(Node& node, const Json& json) {
        TemplatePtr base;
        ReadContent(_reader, json, base);
        if (!base) return;
        for (Node& child : node._children) Remove(child);
        while (node._firstComponent) Remove(*node._firstComponent);
        if (node._name.empty()) node._name = base->Root()._name;
        Copier::CopyTemplate(base->Root(), node);
    }

    void ReadPart(Node& node, const std::string& key, const Json& json) {
        if (key == "Base" || key == "Note") return;
        if (key.starts_with('/')) return ReadChildAt(node, std::string_view(key).substr(1), json);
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
                ReadContent(_reader, json, angles.z);
            else
                ReadContent(_reader, json, angles);
            node._rotation = Rotation::FromAngles(angles);
        } else if (key == "Components") {
            _reader.ForEach(json, [&](const Json& component) { ReadComponent(node, component); });
        } else if (key == "Children") {
            _reader.ForEach(json, [&](const Json& child) { ReadChild(node, child); });
        } else if (const ComponentKind* kind = ComponentKinds::Find(key)) {
            ChangeComponent(node, *kind, json);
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

    static Node& AddChild(Node& parent, std::string_view name) {
        Node& child = *new Node(name);
        child._parent = &parent;
        parent._children.Add(child);
        return child;
    }

    void ReadChild(Node& parent, const Json& json) {
        if (IsObject(json)) ReadNode(AddChild(parent, ""), json);
    }

    void ReadChildAt(Node& parent, std::string_view path, const Json& json) {
        if (json.is_null()) {
            Node* child = parent.Child(path);
            return child ? Remove(*child) : _reader.Expected("the path of a child to remove", json);
        }
        const size_t slash = path.find('/');
        Node* child = parent.Child(path.substr(0, slash));
        if (!child) child = &AddChild(parent, path.substr(0, slash));
        if (slash != std::string_view::npos) return ReadChildAt(*child, path.substr(slash + 1), json);
        if (IsObject(json)) ReadNode(*child, json);
    }

    void ChangeComponent(Node& node, const ComponentKind& kind, const Json& json) {
        Component* component = node._firstComponent;
        while (component && component->_kind != &kind) component = component->_next;
        if (json.is_null()) return component ? Remove(*component) : _reader.Expected("a component to remove", json);
        ReadFields(component ? *component : node.Attach(kind), json);
    }

    void ReadComponent(Node& node, const Json& json) {
        const Json& name = engine::Child(json, "Is");
        const ComponentKind* kind =
            name.is_string() ? ComponentKinds::Find(name.get_ref<const std::string&>()) : nullptr;
        if (!kind)
            return _reader.Expected("a known component: {\"Is\": \"SpriteRenderer\", …}", name.is_null() ? json : name);
        ReadFields(node.Attach(*kind), json);
    }

    void ReadFields(Component& component, const Json& json) {
        const AuthoredFields* fields = component._kind->Fields();
        if (!json.is_object()) {
            if (!fields) return _reader.Expected("fields in braces", json);
            const AuthoredField& first = fields->List().front();
            return first.Read(_reader, json, first.In(dynamic_cast<void*>(&component)));
        }
        for (const auto& [key, value] : json.items()) {
            const AuthoredField* field = fields ? fields->Find(key) : nullptr;
            if (key == "Is" || key == "Note") continue;
            if (key == "Enabled")
                ReadContent(_reader, value, component._isEnabled);
            else if (field)
                field->Read(_reader, value, field->In(dynamic_cast<void*>(&component)));
            else
                _reader.Expected("a known field instead of " + key, value);
        }
    }

    void Remove(Node& node) {
        node._parent->_children.Remove(node);
        _removedNodes.push_back(&node);
    }

    void Remove(Component& component) {
        Component** link = &component._object->_firstComponent;
        while (*link != &component) link = &(*link)->_next;
        *link = component._next;
        _removedComponents.push_back(&component);
    }

    ContentReader& _reader;
    // Kept until the end, because links that are still to be set may point into them.
    std::vector<Node*> _removedNodes;
    std::vector<Component*> _removedComponents;
};

TemplatePtr Template::Read(std::string_view json, const std::string& file) {
    ContentReader reader(json, file);
    if (reader.Root().is_null()) return nullptr;
    const std::string fileName = file.substr(file.rfind('/') + 1);
    return TemplateReader(reader).Read(reader.Root(), fileName.substr(0, fileName.find('.')));
}

Template::~Template() { Node::DeleteTree(*_root); }

void ReadContent(ContentReader& reader, const Json& json, TemplatePtr& value) {
    if (json.is_object()) {
        value = TemplateReader(reader).Read(json);
        return;
    }
    std::string address;
    ReadContent(reader, json, address);
    value = address.empty() ? nullptr : Assets::Load<Template>(address).Share();
    if (!value && !address.empty()) reader.Expected("the address of a template", json);
}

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
