/*
 * Checks the life of modules in the Host: creation, updates by priority, errors, stopping and
 * destruction. The modules append to one shared string, so its letters show the order in which the
 * Host called them.
 */
#include "engine/app/Host.h"
#include "engine/core/task/Loop.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::string calls;

// Modules are found by type, so a letter as template argument gives distinct types from one body.
template <char Name>
struct Named : Module {
    void OnCreate(const std::any& parameter) override {
        if (const int* number = std::any_cast<int>(&parameter)) calls += std::to_string(*number);
    }
    void OnUpdate() override {
        // Written before the error, so a failing update still leaves its trace.
        calls += Name;
        if (Name == 'c') throw std::runtime_error("c is ill");
    }
    ~Named() override { calls += char(std::toupper(Name)); }
};

TEST(Host, CallsModulesByPriorityThenAge) {
    calls.clear();
    {
        Loop loop(Loop::Time::Virtual);
        Host& host = Host::Ins();
        Named<'a'>* a = host.Create<Named<'a'>>(7);
        host.Create<Named<'b'>>();
        host.Create<Named<'c'>>({}, 5);
        EXPECT_EQ(host.Get<Named<'a'>>(), a);
        EXPECT_EQ(host.Get<Named<'d'>>(), nullptr);

        ExpectLog("already");
        // A second module of a type is refused before its OnCreate, or an 8 would appear in the
        // trace.
        EXPECT_EQ(host.Create<Named<'a'>>(8), nullptr);

        ExpectLog("c is ill");
        loop.Frame(0.02);
        // The 7 is a's parameter. c goes first by its priority of 5, and its error doesn't keep a
        // and b from their turn.
        EXPECT_EQ(calls, "7cab");
        host.Stop();
        loop.Frame(0.02);
        EXPECT_EQ(calls, "7cab");
    }
    // Stop ended the updates; the modules go with the loop, the last created first.
    EXPECT_EQ(calls, "7cabCBA");
}

}   // namespace
