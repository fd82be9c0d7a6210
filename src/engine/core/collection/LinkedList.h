#pragma once

namespace engine {

// An element that is in at most one list at a time and leaves it when destroyed. The list owns nothing and doesn't
// allocate.
class Link {
public:
    Link() = default;
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;
    ~Link() { Unlink(); }

    bool IsLinked() const { return _next != nullptr; }

    void Unlink() {
        if (!_next) return;
        _next->_previous = _previous;
        _previous->_next = _next;
        _next = _previous = nullptr;
    }

private:
    template <class T>
    friend class LinkedList;

    Link* _next = nullptr;
    Link* _previous = nullptr;
};

// T derives from Link.
template <class T>
class LinkedList {
public:
    LinkedList() { _head._next = _head._previous = &_head; }
    ~LinkedList() {
        while (!Empty()) _head._next->Unlink();
    }
    LinkedList(const LinkedList&) = delete;
    LinkedList& operator=(const LinkedList&) = delete;

    bool Empty() const { return _head._next == &_head; }
    T* First() const { return Empty() ? nullptr : static_cast<T*>(_head._next); }
    T* Last() const { return Empty() ? nullptr : static_cast<T*>(_head._previous); }

    void PushBack(T& element) {
        Link& link = element;
        link.Unlink();
        link._previous = _head._previous;
        link._next = &_head;
        _head._previous->_next = &link;
        _head._previous = &link;
    }

    // Takes all elements of the other list, behind its own.
    void Append(LinkedList& other) {
        while (T* element = other.First()) PushBack(*element);
    }

private:
    Link _head;
};

}   // namespace engine
