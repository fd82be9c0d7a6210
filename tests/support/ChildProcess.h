#pragma once

#include "engine/storage/Database.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <functional>

// A copy of this process that runs one function and ends with its result, for tests that kill it or take its rights.
// Start it while no other thread runs.
class ChildProcess {
public:
    explicit ChildProcess(const std::function<int()>& body) : _id(fork()) {
        if (_id != 0) return;
        prctl(PR_SET_PDEATHSIG, SIGKILL);   // a test that is killed takes it along
        _exit(Run(body));
    }
    ~ChildProcess() {
        if (_id > 0) Kill();
    }
    ChildProcess(const ChildProcess&) = delete;
    ChildProcess& operator=(const ChildProcess&) = delete;

    // Its result, or -1 when it crashed.
    int Wait() {
        int status = 0;
        waitpid(_id, &status, 0);
        _id = 0;
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }
    void Kill() {
        kill(_id, SIGKILL);
        Wait();
    }

private:
    static int Run(const std::function<int()>& body) {
        try {
            return body();
        } catch (...) {
            return 255;
        }
    }

    pid_t _id;
};

// For the body of a ChildProcess: kills the game once the disk has what was on its way there.
[[noreturn]] inline void DieAfterWrites() {
    engine::Database::CloseAll();
    raise(SIGKILL);
    std::abort();   // not reached
}
