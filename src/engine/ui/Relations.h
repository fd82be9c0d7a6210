#pragma once

#include "engine/core/Ref.h"
#include "engine/ui/UiObject.h"

#include <vector>

namespace engine {

// Which edge of an object keeps its distance to which edge of the target, or which size grows along.
enum class RelationKind : uint8_t {
    LeftToLeft,
    LeftToCenter,
    LeftToRight,
    CenterToCenter,
    RightToLeft,
    RightToCenter,
    RightToRight,
    Width,
    TopToTop,
    TopToMiddle,
    TopToBottom,
    MiddleToMiddle,
    BottomToTop,
    BottomToMiddle,
    BottomToBottom,
    Height,
    Size
};

// Objects that follow others at once. The target is a sibling or the parent.
class Relations {
public:
    explicit Relations(UiObject& owner) : _owner(owner) {}
    ~Relations();

    void Add(UiObject& target, RelationKind kind);
    void Clear();
    void CopyFrom(const UiObject& other);

    // The owner has moved or grown: its followers do as well.
    void TellFollowers(float x, float y, float width, float height);

private:
    struct Entry {
        Ref<UiObject> Target;
        RelationKind Kind;
    };

    void Follow(const UiObject& target, float x, float y, float width, float height);

    UiObject& _owner;
    std::vector<Entry> _entries;
    std::vector<Ref<UiObject>> _followers;
};

inline void CopyRelations(UiObject& object, const UiObject& from) { object.OwnRelations().CopyFrom(from); }

// Nothing in the game calls these yet: its windows name their relations in their packages.
inline void Relate(UiObject& object, UiObject& target, RelationKind kind) { object.OwnRelations().Add(target, kind); }
inline void ClearRelations(UiObject& object) { object.OwnRelations().Clear(); }

}   // namespace engine
