/*
 * Shows the mailbox and lets the player open mails or delete the finished ones together. The
 * presenter takes the mails from MailManager and gives the view a copy, from which the rows are
 * filled. A change reported by MailManager::Changed renews both copies, so the actions here don't
 * redraw anything themselves. A tap passes a row's index, so both copies must have the same order.
 */
#include "features/system/mail/MailListWindow.h"

#include "engine/text/Date.h"
#include "features/system/mail/MailManager.h"
#include "features/system/mail/MailWindow.h"
#include "framework/ui/WindowKit.h"
#include "framework/window/WaittingWindow.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/OfferTexts.h"

#include <algorithm>

namespace game {

namespace {

// Not a task of the window, because it must close the overlay even if the window has been closed.
engine::Task<> Delete(std::vector<std::string> uniqueIds) {
    ShowWindow<WaittingPresenter>();
    // The refresh has to follow the deletion, or the server's list could still contain the deleted
    // mails.
    co_await MailManager::Ins().DelMail(uniqueIds);
    co_await MailManager::Ins().RefreshMailList();
    HideWindow<WaittingPresenter>();
}

}   // namespace

void MailListPresenter::OnOpened() {
    _openLife.Keep(MailManager::Ins().Changed.Add([this] { RefreshView(); }));
    RefreshView();
}

void MailListPresenter::RefreshView() {
    // Set first, because DeletableIds reads it in the next line.
    _mails = MailManager::Ins().GetUnexpiredMails();
    View().SetMailList(_mails, !DeletableIds().empty());
}

void MailListPresenter::OnMailClick(int index) {
    const Mail mail = _mails[size_t(index)];   // a copy, since marking it rebuilds the list
    MailManager::Ins().AddSeenMail(mail.unique_id);
    ShowWindow<MailPresenter>(mail);
}

engine::Task<> MailListPresenter::DeleteMails() {
    const ConfirmDialog question{.Title = Text("Email_03"), .Desc = Text("Email_04")};
    const engine::Completion<ConfirmAnswer> asked = ConfirmDialogTool::ShowConfirmDialog(question);
    const ConfirmAnswer answer = co_await asked;
    // The ids are collected after the answer, so a mail that changed while the question was open
    // is judged by its present state.
    if (answer.IsConfirmed) Detach(Delete(DeletableIds()));
}

std::vector<std::string> MailListPresenter::DeletableIds() const {
    std::vector<std::string> ids;
    // A mail that still needs attention is left out even if can_del is set.
    for (const Mail& mail : _mails)
        if (mail.can_del && !MailManager::Ins().NeedsAttention(mail)) ids.push_back(mail.unique_id);
    return ids;
}

void MailListView::OnCreated() {
    CloseOnClick("ActMain/btn_close");
    OnClick("ActMain/btn_del", [this] { Spawn(_openLife, Presenter().DeleteMails()); });
    _mailList = &Part<engine::List>("ActMain/list_mail");
    _mailList->SetRow(
        [this](int index, engine::UiObject& row) { FillRow(index, dynamic_cast<engine::UiComponent&>(row)); });
}

void MailListView::OnUpdate(float) {
    // Setting the same count makes the list fill its rows again.
    if (_second.Tick()) _mailList->SetCount(int(_mails.size()));   // for the countdowns
}

void MailListView::SetMailList(std::vector<Mail> mails, bool showDelete) {
    // Replaced before the count is set, since FillRow uses the row's index on this vector.
    _mails = std::move(mails);
    auto& panel = Part<engine::UiComponent>("ActMain");
    panel.GetController("empty_hint").SetIndex(_mails.empty());
    panel.GetController("show_del").SetIndex(showDelete);
    _mailList->SetCount(int(_mails.size()));
}

void MailListView::FillRow(int index, engine::UiComponent& row) {
    const Mail& mail = _mails[size_t(index)];
    // A mail can run out while it is listed, and a begun claim stays listed after its end. With
    // valid_ts 60 seconds in the past, this gives 0 instead of -60.
    const int64_t secondsLeft = std::max<int64_t>(0, mail.valid_ts - CommonTools::GetUtcTimeStamp());
    const bool needsAttention = MailManager::Ins().NeedsAttention(mail);
    row.SetTitle(mail.cap);
    row.Get("time").SetTitle(engine::WriteDate(engine::DateAt(mail.ts), "yyyy-MM-dd"));
    row.Get("countdown").SetTitle(TimeLeftText(secondsLeft));
    row.GetController("show_countdown").SetIndex(!mail.forever);
    row.GetController("seen").SetIndex(MailManager::Ins().IsMailSeen(mail.unique_id));
    row.GetController("reddot").SetIndex(needsAttention);
    row.GetController("gray").SetIndex(!needsAttention);
    // Bound at each fill, so the tap reports the index that the row shows now.
    OnClick(row, &MailListPresenter::OnMailClick, index);
}

}   // namespace game
