#pragma once

#include "framework/ui/Window.h"

#include <string>
#include <string_view>

namespace game {

// The two kinds of NoticeView.
enum class NoticeKind { Announcement, VersionPreview };

// A long text, with a reward for reading it to the end. The reward is granted once per major.minor version.
class NoticeView : public BaseView {
public:
    void SetUIConfig() override;
    void OnCreated() override;
    void OnOpened() override;

protected:
    explicit NoticeView(NoticeKind kind) : _kind(kind) {}

private:
    engine::Task<> CheckReadAfterLayout();
    void CheckRead();
    void Refresh();
    void Claim();

    NoticeKind _kind;
    bool _isRead = false;
};

class AnnouncementView;
class VersionPreviewView;

// The news of this version. The start-up shows it once a day, and the settings on request.
class AnnouncementPresenter final : public PresenterOf<AnnouncementView> {};

class AnnouncementView final : public NoticeView {
public:
    using PresenterType = AnnouncementPresenter;
    AnnouncementView() : NoticeView(NoticeKind::Announcement) {}
};

// What the next version brings. Its button in the settings is hidden.
class VersionPreviewPresenter final : public PresenterOf<VersionPreviewView> {};

class VersionPreviewView final : public NoticeView {
public:
    using PresenterType = VersionPreviewPresenter;
    VersionPreviewView() : NoticeView(NoticeKind::VersionPreview) {}
};

}   // namespace game
