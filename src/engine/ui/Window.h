#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"
#include "engine/ui/UiComponent.h"

#include <string>

namespace engine {

// Where a window's content comes from.
class WindowSource {
public:
    virtual ~WindowSource() = default;

    virtual const std::string& FileName() const = 0;
    virtual bool IsLoaded() const = 0;
    virtual void Load(Callback<void()> onLoaded) = 0;   // never calls back when it fails
    virtual void Cancel() = 0;
};

// A part of the screen that is shown and hidden. Its creator owns it; the root only shows it.
//
// OnShown and OnHidden always alternate. If the window is hidden during its show animation, or the other way round,
// that animation ends at once and its hook is called.
class Window : public UiComponent {
public:
    Window();
    ~Window() override;

    // Adds it to the root, on top. The first time, the source is loaded and the init hook runs inside the call. If it
    // is already shown, it is only brought to the front.
    void Show();
    void Hide();
    void HideNow();   // without animation
    bool IsShowing() const { return Parent() != nullptr; }

    void AddSource(WindowSource& source) { _sources.push_back(&source); }

    // The component that fills it; the earlier one is disposed of.
    UiComponent& SetContent(UiPtr<UiComponent> content);
    UiComponent* Content() const { return _content; }
    void FullScreen();   // fits window and content to the root

protected:
    virtual void OnInit() {}   // once, when all sources are loaded
    virtual Task<> ShowAnimation();
    virtual Task<> HideAnimation();
    virtual void OnShown() {}    // after the animation
    virtual void OnHidden() {}   // after it has left the root
    virtual void OnDestroyed() {}

    void OnDispose() override;

private:
    enum class State { Hidden, Showing, Shown, Hiding };

    void Load();
    void SourceLoaded();
    void BeginShow();
    void EndShow();
    void EndHide();

    std::vector<WindowSource*> _sources;
    UiComponent* _content = nullptr;
    Life _animation;
    State _state = State::Hidden;
    bool _isLoading = false, _isInited = false;
};

}   // namespace engine
