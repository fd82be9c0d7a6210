#pragma once

#include "engine/core/Callback.h"
#include "engine/core/collection/LinkedList.h"
#include "engine/core/event/Hooks.h"
#include "engine/math/Vector.h"
#include "engine/ui/UiComponent.h"
#include "engine/ui/UiTouches.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Graph;
class TextInput;

// The whole screen: 1080 units wide, with a height that follows the screen's shape. Windows and dragged objects are its
// children. There is one for each run, created on first use.
class UiRoot final : public UiComponent {
public:
    static UiRoot& Get();
    static UiRoot* Existing();   // null before its first use

    UiRoot();
    ~UiRoot() override;

    static constexpr float RootWidth = 1080;

    // Pixels.
    void FitTo(int screenWidth, int screenHeight);
    float PixelsPerUnit() const { return _pixelsPerUnit; }

    // One handler; a new one replaces it. Event of this object for all others: SizeChanged.
    void OnResized(Callback<void()> handler) { _onResized = std::move(handler); }

    UiObject* TouchTarget();   // under the primary pointer now, or null
    // Where a finger is; the primary pointer for one that isn't down.
    Vector2 TouchPlace(int touchId = -1) const;

    // Makes an object follow a touch that has begun already. A handler of DragStart can stop the drag.
    void StartDrag(UiObject& object, int touchId = -1) { _touches.StartDrag(object, touchId); }
    void StopDrag(UiObject* object = nullptr) { _touches.StopDrag(object); }   // null: any dragged object
    UiObject* Dragged(int touchId = -1) const { return _touches.Dragged(touchId); }

    void Click(UiObject& object) { _touches.Click(object); }

    // Sets the input that receives typed text; null for none.
    void Focus(TextInput* input);
    TextInput* Focused() const;

    // Options.
    void SetMultiTouch(bool on) { _isMultiTouch = on; }   // off: only the first finger begins touches
    void SetClickSounds(bool on) { _hasClickSounds = on; }
    void SetSoundPlayer(Callback<void(const std::string& name)> play) { _playSound = std::move(play); }
    void PlaySound(const std::string& name) const;   // "": the usual one of buttons

    // Returns the text of a language key. A missing one is shown as the key itself and reported once.
    using FindText = std::function<std::optional<std::string>(std::string_view key)>;
    void SetTexts(FindText find) { _findText = std::move(find); }
    std::string TextOf(std::string_view key);

    // Returns the world position that the main camera shows at a point of the root; the origin if there is no camera.
    Vector3 ToWorld(Vector2 rootPoint) const;
    Vector2 FromWorld(Vector3 point) const;   // and back

    // Where to tap a thing by its name, in units of the root: "CityWin/btn_mail", "MailWin/list/3/btn_get". The first
    // word is the window's package or its name; the next is searched everywhere below. Returns nullopt while it can't
    // be tapped.
    std::optional<Vector2> FindTapPlace(std::string_view path);

    // Draws everything onto a canvas of the screen's size. The screen calls it.
    void DrawAll(Canvas& canvas);

    // For tests and scripts that touch without a device. Points are in units of the root.
    UiTouches& Touches() { return _touches; }

    // For the other classes of the toolkit.
    static void Joined(UiObject& object);
    static void AddUpdated(UiComponent& component);
    void AddPlaying(Transition& transition) { _playing.PushBack(transition); }
    void AddMoving(ScrollPane& pane) { _moving.PushBack(pane); }
    void AddHost(Graph& graph);

private:
    Vector2 FromPixels(Vector2 pixels) const;   // y up
    void TakeInput();
    void Update();
    void UpdateComponents();
    void UpdateHosts();

    float _pixelsPerUnit = 1;
    int _pixelHeight = 0;
    UiTouches _touches;
    LinkedList<Transition> _playing;
    LinkedList<ScrollPane> _moving;
    std::vector<Ref<UiComponent>> _updated;
    std::vector<Ref<Graph>> _hosts;
    Ref<TextInput> _focused;
    Callback<void()> _onResized;
    Callback<void(const std::string&)> _playSound;
    FindText _findText;
    std::vector<std::string> _missingTexts;
    bool _isMultiTouch = true, _hasClickSounds = true;
    Subscription _inputHook, _updateHook, _resizeHook, _painter;
};

}   // namespace engine
