#include "engine/core/collection/TypeList.h"
#include "engine/core/value/Registry.h"

#include <gtest/gtest.h>

using engine::Args;
using engine::Registry;
using engine::TypeList;

namespace {
struct Window {
    virtual ~Window() = default;
    virtual std::string Title() const { return "window"; }
    std::string Join(const std::string& left, int right) { return left + std::to_string(right); }
};
struct MailWindow : Window {
    std::string Title() const override { return "mail"; }
};
struct OldMailWindow final : MailWindow {
    std::string Join(const std::string&, int) { return "old"; }
};
struct Skill {
    virtual ~Skill() = default;
};
}   // namespace

TEST(Registry, MakesClassesAndCallsOperationsByName) {
    Registry registry;
    registry.AddClass<MailWindow>();
    registry.AddClass<OldMailWindow>("Old");
    registry.AddOperation("Title", &Window::Title);
    registry.AddOperation("Join", &OldMailWindow::Join);
    registry.AddOperation("Join", &Window::Join);
    registry.AddOperation("Shop", "Open", [](const Args& args) { return engine::Arg<int>(args, 0, 0) + 1; });

    const auto mail = registry.Create<Window>("MailWindow");
    ASSERT_TRUE(mail);
    EXPECT_EQ(registry.Call(*mail, "Title").Get<std::string>(), "mail");
    EXPECT_EQ(registry.Call(*mail, "Join", {"a", 2}).Get<std::string>(), "a2");
    EXPECT_EQ(registry.Call(*mail, "Join").Get<std::string>(), "0");
    EXPECT_EQ(registry.Call(*registry.Create<Window>("Old"), "Join").Get<std::string>(), "old");
    EXPECT_EQ(registry.Call("Shop", "Open", {4}).Get<int>(), 5);
}

TEST(Registry, UnknownNamesGiveNone) {
    Registry registry;
    registry.AddClass<MailWindow>();
    MailWindow mail;
    EXPECT_FALSE(registry.Create<Window>("Mail"));
    EXPECT_FALSE(registry.Create<Skill>("MailWindow"));
    EXPECT_TRUE(registry.Call("Shop", "Open").IsNone());
    EXPECT_TRUE(registry.Call(mail, "Title").IsNone());
}

TEST(TypeList, FindsTheExactTypeFirst) {
    TypeList<Window> windows;
    windows.Add<OldMailWindow>();
    EXPECT_EQ(windows.Get<MailWindow>()->Title(), "mail");
    const MailWindow* mail = windows.Add<MailWindow>();
    EXPECT_EQ(windows.Get<MailWindow>(), mail);
    EXPECT_EQ(windows.Get<Window>(), windows.All()[0]);
    EXPECT_EQ(windows.Add<OldMailWindow>(), nullptr);   // one of each class
    EXPECT_FALSE(windows.Add(std::make_unique<MailWindow>()));
    EXPECT_EQ(windows.Remove<MailWindow>().get(), mail);
    EXPECT_EQ(windows.size(), 1u);
}

TEST(TypeName, IsPlain) {
    EXPECT_EQ(engine::NameOf<MailWindow>(), "MailWindow");
    EXPECT_EQ(engine::NameOf<int>(), "int");
    const std::unique_ptr<Window> window = std::make_unique<MailWindow>();
    const Window& base = *window;
    EXPECT_EQ(engine::NameOf(typeid(base)), "MailWindow");
}
