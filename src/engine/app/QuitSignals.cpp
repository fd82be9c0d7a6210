#include "engine/app/QuitSignals.h"

#include <unistd.h>

#include <atomic>
#include <csignal>

namespace engine {
namespace {

constexpr unsigned secondsToQuit = 10;

std::atomic<bool> isSignalled = false;

void OnSignal(int) {
    if (!isSignalled.exchange(true)) alarm(secondsToQuit);
}

}   // namespace

void CatchQuitSignals() {
    std::signal(SIGINT, OnSignal);
    std::signal(SIGTERM, OnSignal);
    if (std::signal(SIGHUP, OnSignal) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);   // started with nohup
    std::signal(SIGXFSZ, SIG_IGN);   // a file size limit makes the write fail, like a full disk
}

bool IsQuitSignalled() { return isSignalled; }

}   // namespace engine
