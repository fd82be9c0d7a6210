/*
 * Declares the window that lists the mailbox: the presenter chooses the mails and carries out the
 * actions, and the view draws the rows.
 */
#pragma once

#include "data/blocks/MailData.h"
#include "engine/core/Clock.h"
#include "framework/ui/Window.h"

#include <string>
#include <vector>

namespace game {

class MailListView;

// Lists the mailbox, and deletes read and claimed mails.
class MailListPresenter final : public PresenterOf<MailListView> {
public:
    void OnOpened() override;

    void RefreshView();
    void OnMailClick(int index);
    engine::Task<> DeleteMails();

private:
    std::vector<std::string> DeletableIds() const;

    // As last shown; OnMailClick uses the row's index on it.
    std::vector<Mail> _mails;
};

class MailListView final : public ViewOf<MailListPresenter> {
public:
    void SetUIConfig() override { SetConfig("MailListWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnUpdate(float dt) override;

    void SetMailList(std::vector<Mail> mails, bool showDelete);

private:
    void FillRow(int index, engine::UiComponent& row);

    engine::List* _mailList = nullptr;
    // The view's own copy, from which the rows are refilled every second.
    std::vector<Mail> _mails;
    // Unscaled, so that the countdowns don't depend on the speed of the game.
    engine::Ticker _second{1, engine::Ticker::Time::Unscaled};
};

}   // namespace game
