#pragma once

#include "data/blocks/MailData.h"
#include "framework/ui/Window.h"
#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/RewardShow.h"

#include <vector>

namespace game {

class MailView;

// Sums the items of a mail or a gift code by id.
RewardMap SumItems(const std::vector<Mail::Item>& items);
// Returns false and shows a tip while the items must wait: for free chest slots, or for newer tables, which the next
// start loads.
bool CanTake(const std::vector<Mail::Item>& items);

// Shows one mail and claims its attachments.
class MailPresenter final : public PresenterOf<MailView> {
public:
    void Open(const Mail& mail);
    void ReceiveReward();

private:
    Mail _mail;
};

class MailView final : public ViewOf<MailPresenter> {
public:
    void SetUIConfig() override { SetConfig("MailWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void ShowMail(const Mail& mail, const std::vector<RewardShow>& rewards);
};

}   // namespace game
