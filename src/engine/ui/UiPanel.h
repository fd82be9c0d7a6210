#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/ComponentKind.h"
#include "engine/ui/UiComponent.h"

#include <string>

namespace engine {

// Shows a component of a UI package on the whole screen while its object is shown. For what the player sees before
// there are windows.
class UiPanel : public Component {
public:
    std::string Package, Item = "Main";   // set by scene data; code calls Show
    int SortingOrder = 0;

    // Logs and returns null if there is no such component.
    UiComponent* Show(const std::string& package, const std::string& item = "Main");
    UiComponent* Content() const { return _content.get(); }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    UiPtr<UiComponent> _content;
};
AUTHORED(UiPanel, Package, Item, SortingOrder)

}   // namespace engine
