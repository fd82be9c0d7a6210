#pragma once

namespace engine {

// A base class that counts the live objects, to find leaks: class Node : Counted<Node>.
template <class T>
class Counted {
public:
    static int Alive() { return _alive; }

protected:
    Counted() { ++_alive; }
    Counted(const Counted&) { ++_alive; }
    Counted& operator=(const Counted&) = default;
    ~Counted() { --_alive; }

private:
    static inline int _alive = 0;
};

}   // namespace engine
