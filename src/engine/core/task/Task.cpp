/*
 * Runs coroutines by means of waits: a wait registers with whatever will end it, and ending it
 * resumes the task inside that call, up to its next wait or its end. A finished task then ends the
 * waits of those that await it. Destroying a suspended task frees its frame at once, while one
 * that is on the stack stays in doomed until it suspends. The scheduler ends timed waits once a
 * frame, and a life destroys the tasks that were spawned on it.
 */
#include "engine/core/task/Task.h"

#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Scheduler.h"

#include <exception>

namespace engine {
namespace detail {
namespace {

// Incremented for every task that starts and every life that is renewed, to order them.
uint64_t lastMoment = 0;

// Tasks whose owner ended while they were running. They are destroyed as soon as they suspend.
std::vector<PromiseBase*> doomed;

// Waits whose awaited task was destroyed from outside. They are cancelled at the next check.
LinkedList<Wait>& Orphans() {
    static auto* orphans = new LinkedList<Wait>;
    return *orphans;
}

void LogUnhandled(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (...) {
        LogCurrentError("a task that nobody awaited");
    }
}

}   // namespace

bool Wait::Begin(PromiseBase& waiting) {
    _waiting = &waiting;
    // Start and StartCancelled return whether the task must suspend. A task that is already
    // cancelled doesn't start its wait normally, but goes on at once or waits for its awaited task
    // to end.
    const bool goesOn = waiting._isCancelled || IsTokenCancelled() ? !StartCancelled() : !Start();
    if (goesOn) return false;
    waiting._wait = this;
    return true;
}

bool Wait::StartCancelled() {
    _cancelled = true;
    return false;
}

void Wait::End() {
    // Leaves its lists first, because resuming may destroy this wait along with the frame it lives
    // in. Loops that end the first waiter until none is left also rely on it.
    Leave();
    _waiting->Resume();
}

void Wait::Cancel() {
    _cancelled = true;
    End();
}

PromiseBase::PromiseBase() : _startedAt(++lastMoment) {}

PromiseBase::~PromiseBase() {
    if (_isGone) *_isGone = true;
    // Resuming the waiters here would run other coroutines in the middle of a destruction, so
    // Scheduler::Run cancels them later.
    while (Wait* waiter = _waiters.First()) {
        waiter->ForgetAwaited();
        Orphans().PushBack(*waiter);
    }
    if (_error && !_isErrorSeen) LogUnhandled(_error);
}

void PromiseBase::Resume() {
    // A null _wait marks the task as running, which IsRunning reads.
    _wait = nullptr;
    _frame.resume();
    if (!_frame.done()) return DestroyDoomed();

    // The task that resumes now may destroy this one.
    bool isGone = false;
    // The destructor sets this flag on the stack, so that no member is touched after the task is
    // gone.
    _isGone = &isGone;
    DestroyDoomed();
    while (!isGone && !_waiters.Empty()) _waiters.First()->End();
    if (isGone) return;
    _isGone = nullptr;
    if (_isOwned) _frame.destroy();
}

void PromiseBase::Cancel() {
    _isCancelled = true;
    if (_wait) _wait->Cancel();
}

// Whether any task in the chain of awaited tasks is on the stack right now.
bool PromiseBase::IsRunning() const {
    const PromiseBase* last = this;
    while (last->_wait && last->_wait->Awaited()) last = last->_wait->Awaited();
    return !last->_wait && !last->_frame.done();
}

void PromiseBase::Destroy() {
    // Also done for a task that is only doomed; otherwise the loop in Life::EndTasks would find it
    // again forever.
    Unlink();
    if (IsRunning())
        doomed.push_back(this);
    else
        _frame.destroy();
}

void PromiseBase::DestroyDoomed() {
    for (size_t i = 0; i < doomed.size();) {
        PromiseBase* task = doomed[i];
        if (task->IsRunning()) {
            ++i;
            continue;
        }
        doomed.erase(doomed.begin() + ptrdiff_t(i));
        task->_frame.destroy();
        i = 0;   // this may have ended or doomed other tasks
    }
}

void PromiseBase::Leave(LinkedList<PromiseBase>& owner) {
    // A task that ended during its first steps won't be resumed again, so nothing else would free
    // it. Its destructor logs an unseen error.
    if (IsDone()) return _frame.destroy();
    _isOwned = true;
    owner.PushBack(*this);
}

bool ScheduledWait::Start() {
    scheduler->Add(*this);
    return true;
}

void ScheduledWait::LeaveSchedule() {
    if (_place != size_t(-1)) scheduler->Remove(*this);
}

Scheduler::~Scheduler() {
    // Waits that outlive the scheduler then no longer try to remove themselves from it.
    for (const Entry& entry : _entries)
        if (entry.wait) entry.wait->_place = size_t(-1);
}

void Scheduler::Add(ScheduledWait& wait) {
    const double now[] = {Clock::Time(), Clock::UnscaledTime(), double(Clock::FrameNumber())};
    // A wait of 3 frames begun in frame 10 is due at 12.9999999, so it ends in frame 13.
    const double due = now[int(wait._clock)] + wait._amount - 1e-7;   // frame times don't add up exactly
    wait._place = _entries.size();
    _entries.push_back({due, &wait, wait._clock, wait._asks});
    _earliest[int(wait._clock)] = std::min(_earliest[int(wait._clock)], due);
}

void Scheduler::Remove(ScheduledWait& wait) {
    // Leaves a hole, so that the places of other waits stay valid, also while Run walks the
    // entries.
    _entries[wait._place].wait = nullptr;
    wait._place = size_t(-1);
    ++_holes;
}

void Scheduler::Run() {
    while (Wait* orphan = Orphans().First()) orphan->Cancel();

    const double now[] = {Clock::Time(), Clock::UnscaledTime(), double(Clock::FrameNumber())};
    if (now[0] < _earliest[0] && now[1] < _earliest[1] && now[2] < _earliest[2]) return;

    // Reset before the walk, so that waits added during it can enter their due times. The walk
    // itself stops at the old count.
    std::fill(std::begin(_earliest), std::end(_earliest), never);
    for (size_t i = 0, count = _entries.size(); i < count; ++i) {
        const Entry& entry = _entries[i];
        ScheduledWait* wait = entry.wait;
        if (!wait) continue;
        const int clock = int(entry.clock);
        if (now[clock] < entry.due || (entry.asks && !wait->IsOver())) {
            // Reads the entry anew, because IsOver may have added waits and moved the vector. An
            // unmet condition keeps its past due time, so the next frame asks again.
            if (const double due = _entries[i].due; due < _earliest[clock]) _earliest[clock] = due;
        } else if (_entries[i].wait == wait) {   // the condition may have cancelled its own wait
            wait->End();
        }
    }
    // Of 10 entries, 6 holes lead to compaction and 5 don't.
    if (_holes * 2 > _entries.size()) Compact();
}

void Scheduler::Compact() {
    std::erase_if(_entries, [](const Entry& entry) { return !entry.wait; });
    for (size_t i = 0; i < _entries.size(); ++i) _entries[i].wait->_place = i;
    _holes = 0;
}

PerRun<Scheduler> scheduler;

}   // namespace detail

namespace {

PerRun<Life> detachedTasks;

Task<> CancelLater(CancelSource source, double ms) {
    co_await DelayReal(ms);
    source.Cancel();
}

Task<> AwaitAll(std::vector<Task<>> tasks) {
    std::exception_ptr firstError;
    for (Task<>& task : tasks) {
        try {
            // The tasks are already under way, so awaiting them in turn takes no longer than the
            // slowest.
            co_await task;
        } catch (...) {
            if (!firstError) firstError = std::current_exception();
        }
    }
    if (firstError) std::rethrow_exception(firstError);
}

}   // namespace

void CancelSource::Cancel() {
    // Keeps the state alive if a resumed task destroys this source.
    const auto state = _state;
    state->isCancelled = true;
    while (detail::TokenLink* link = state->waits.First()) {
        // Unlinked here because cancelling may only pass on to an awaited task, which can leave
        // the wait in place.
        link->Unlink();
        link->Waiting().Cancel();
    }
}

void CancelSource::CancelAfter(double ms) { Detach(CancelLater(*this, ms)); }

void Spawn(Life& life, Task<>&& task) {
    detail::PromiseBase* promise = std::exchange(task._promise, nullptr);
    if (!promise) return;
    // If a task started at moment 7 renews its life at moment 8 before it is spawned, it belongs
    // to the previous life and is destroyed.
    const bool hasLifeEnded = life._renewedAt > promise->StartedAt();   // in the task's first steps
    if (hasLifeEnded)
        promise->Destroy();
    else
        promise->Leave(life._tasks);
}

void Detach(Task<>&& task) { Spawn(*detachedTasks, std::move(task)); }

Task<> All(std::vector<Task<>> tasks) { return AwaitAll(std::move(tasks)); }

Life::~Life() { Renew(); }

void Life::Renew() {
    // References go first, so that destructors run by the ending tasks already find them null.
    ForgetRefs();
    EndTasks();
}

void Life::EndTasks() {
    _renewedAt = ++detail::lastMoment;
    while (detail::PromiseBase* task = _tasks.First()) task->Destroy();
    // The list is moved out before it is cleared, so a Keep during the clearing goes into a fresh
    // one.
    std::exchange(_subscriptions, {}).clear();
}

}   // namespace engine
