#include "engine/ui/UiPanel.h"

#include "engine/ui/UiRoot.h"
#include "engine/ui/package/UiPackage.h"

namespace engine {

UiComponent* UiPanel::Show(const std::string& package, const std::string& item) {
    OnDestroyed();
    if (!UiPackage::Load(package)) return nullptr;
    Package = package, Item = item;
    _content = UiPackage::Make(package, item);
    if (_content && IsActive()) OnEnabled();
    return _content.get();
}

void UiPanel::OnCreated() {
    if (!Package.empty()) Show(std::exchange(Package, {}), Item);
}

void UiPanel::OnEnabled() {
    if (!_content) return;
    UiRoot& root = UiRoot::Get();
    _content->SetSortingOrder(SortingOrder);
    _content->SetSize(root.Width(), root.Height());
    _content->Follow({.Width = 1, .Height = 1});
    root.AddGuest(*_content, root.ChildCount());
}

void UiPanel::OnDisabled() {
    if (_content && _content->Parent()) _content->Parent()->RemoveGuest(*_content);
}

void UiPanel::OnDestroyed() {
    _content = nullptr;
    if (!Package.empty()) UiPackage::Remove(std::exchange(Package, {}));
}

}   // namespace engine
