/*
 * Moves and resizes objects along with others they are tied to. A tie is kept on both sides: the
 * owner has an entry with the target and the kind, and the target's Relations list the owner as a
 * follower. When a target changes, its TellFollowers passes the differences in place and size, not
 * the new values, to the Follow of each follower, which adds up the answers of its entries. Add
 * and Clear keep the two sides in step.
 */
#include "engine/ui/Relations.h"

#include "engine/ui/UiComponent.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

// How an object answers to a target that moves by 1 or grows by 1, along x or along y.
struct Answer {
    float Moved = 0, Grown = 0;   // its own move
    float Size = 0;               // its own growth with the target's
};

// For a target that moves by 10 and grows by 20, a tie to its left moves the object by 10, one to
// its centre by 10 + 0.5 * 20 = 20 and one to its right by 30. The size kinds move nothing and
// grow it by 20.
Answer AnswerOf(RelationKind kind) {
    switch (kind) {
        case RelationKind::LeftToLeft:
        case RelationKind::RightToLeft:
        case RelationKind::TopToTop:
        case RelationKind::BottomToTop:
            return {1, 0, 0};
        case RelationKind::LeftToCenter:
        case RelationKind::CenterToCenter:
        case RelationKind::RightToCenter:
        case RelationKind::TopToMiddle:
        case RelationKind::MiddleToMiddle:
        case RelationKind::BottomToMiddle:
            return {1, 0.5f, 0};
        case RelationKind::LeftToRight:
        case RelationKind::RightToRight:
        case RelationKind::TopToBottom:
        case RelationKind::BottomToBottom:
            return {1, 1, 0};
        case RelationKind::Width:
        case RelationKind::Height:
        case RelationKind::Size:
            return {0, 0, 1};
    }
    return {};
}

// Both tests rest on the order of RelationKind: kinds along x up to Width, those along y from
// TopToTop on. Size must come after these to count for both, and a new kind has to keep to that
// order.
bool IsAlongX(RelationKind kind) { return kind <= RelationKind::Width || kind == RelationKind::Size; }
bool IsAlongY(RelationKind kind) { return kind >= RelationKind::TopToTop; }

}   // namespace

Relations::~Relations() { Clear(); }

void Relations::Add(UiObject& target, RelationKind kind) {
    _entries.push_back({target, kind});
    std::vector<Ref<UiObject>>& followers = target.OwnRelations()._followers;
    // Listed once however many kinds tie it to this target, because a single Follow goes through
    // all its entries.
    if (std::find(followers.begin(), followers.end(), Ref<UiObject>(_owner)) == followers.end())
        followers.push_back(_owner);
}

void Relations::Clear() {
    // A target that has already gone took its list of followers with it.
    for (const Entry& entry : _entries)
        if (UiObject* target = entry.Target.Get())
            std::erase_if(target->OwnRelations()._followers,
                          [&](const Ref<UiObject>& f) { return f.Get() == &_owner; });
    _entries.clear();
}

void Relations::CopyFrom(const UiObject& other) {
    Clear();
    if (!other._relations) return;
    // Ties to the very same targets as the other object, leaving out those that have gone.
    for (const Entry& entry : std::vector<Entry>(other._relations->_entries))
        if (entry.Target) Add(*entry.Target, entry.Kind);
}

void Relations::TellFollowers(float x, float y, float width, float height) {
    if (_followers.empty()) return;
    std::erase_if(_followers, [](const Ref<UiObject>& follower) { return !follower; });
    // Goes through a copy, as moving a follower may change the list; one may also vanish on the
    // way, hence the second check.
    for (const Ref<UiObject>& follower : std::vector<Ref<UiObject>>(_followers))
        if (follower && follower->_relations) follower->_relations->Follow(_owner, x, y, width, height);
}

void Relations::Follow(const UiObject& target, float x, float y, float width, float height) {
    // The position of its own parent doesn't affect a child.
    if (&target == _owner.Parent()) x = y = 0;
    // Differences are summed over all ties to this target and applied once, so LeftToLeft with
    // Width under a move of 10 and a growth of 20 adds 10 to X and 20 to the width.
    float dx = 0, dy = 0, dw = 0, dh = 0;
    for (const Entry& entry : _entries) {
        if (entry.Target.Get() != &target) continue;
        const Answer answer = AnswerOf(entry.Kind);
        if (IsAlongX(entry.Kind)) {
            dx += x * answer.Moved + width * answer.Grown;
            dw += width * answer.Size;
        }
        if (IsAlongY(entry.Kind)) {
            dy += y * answer.Moved + height * answer.Grown;
            dh += height * answer.Size;
        }
    }
    _owner.SetPosition(_owner.X() + dx, _owner.Y() + dy);
    _owner.SetSize(_owner.Width() + dw, _owner.Height() + dh);
}

}   // namespace engine
