#pragma once

#include "engine/core/PerRun.h"

#include <memory>

namespace game {

// The one shared object of a class, created on first use: `class MailTool : public Singleton<MailTool>`. One that is
// constructed directly, as in tests, is the shared one for as long as it lives.
template <class T>
class Singleton {
public:
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

    static T& Ins() { return _ins ? *_ins : CreateInstance(); }
    static T* Existing() { return _ins; }   // null before its first use

    static T& CreateInstance() {
        if (!_ins) {
            auto& owned = *_owned;
            owned.reset(new T);
        }
        return *_ins;
    }

    // The next use makes a new one.
    static void Dispose() {
        if (_ins && _ins == _owned->get()) _owned->reset();
    }

protected:
    // Set here, because code called by T's constructor may use Ins().
    Singleton() { _ins = static_cast<T*>(this); }
    ~Singleton() {
        if (_ins == this) _ins = nullptr;
    }

private:
    static inline T* _ins = nullptr;
    static inline engine::PerRun<std::unique_ptr<T>> _owned;
};

}   // namespace game
