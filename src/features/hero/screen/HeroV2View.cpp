#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/ui/ScrollPane.h"
#include "engine/ui/UiRoot.h"
#include "features/hero/detail/HeroDetail.h"
#include "features/hero/screen/HeroLeaderShowWindow.h"
#include "features/hero/screen/HeroRacialBondWindow.h"
#include "features/hero/screen/HeroV2Window.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/dialogs/PopUpWindow.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/EquipTool.h"
#include "ui_common/tools/UiPlaces.h"

#include <algorithm>

namespace game {

using engine::UiComponent;
using engine::UiObject;
using engine::UiRoot;

namespace {

struct Section {
    EFilterType Camp;
    const char* Label;
    const char* NavTag;
};
// From the top of the screen to its bottom.
constexpr Section sections[] = {{EFilterType::Captain, "lab_captain", "tag1"},
                                {EFilterType::Pirate, "lab_pirate", "tag2"},
                                {EFilterType::SeaMonster, "lab_sea_monster", "tag3"}};

// In the tutorial, the first replaces the second.
constexpr int guideNewHero = GameConfig::Guide::ShopHeroId, guideReplacedHero = GameConfig::Guide::HeroReplaceId;

// The bar is hidden, not closed, because MainTabs::Open needs it to open the shop.
void ShowTabBar(bool isShown) {
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->View().Content()->SetVisible(isShown);
}

// Cards aren't buttons, so they have no sound of their own.
void PlayTapSound() { UiRoot::Get().PlaySound(""); }

UiObject* OrLogMissing(UiObject* card) {
    if (!card) engine::Log(engine::LogLevel::Error, "当前没找到引导角色");
    return card;
}

}   // namespace

void HeroV2View::OfferToGuide() {
    using Find = std::function<UiObject*(HeroV2View&)>;
    using Act = engine::Callback<void(HeroV2View&)>;
    const auto offer = [](const char* findName, const Find& find, const char* actName, const Act& act) {
        CommonTools::AddClassFunc("HeroV2", findName, [find](BaseView& view, const engine::Args&) {
            return find(static_cast<HeroV2View&>(view));
        });
        CommonTools::AddClassFunc("HeroV2", actName, [act](BaseView& view, const engine::Args&) {
            act(static_cast<HeroV2View&>(view));
            return engine::Value();
        });
    };
    const auto offerButton = [&](const char* findName, const char* actName, const char* part) {
        offer(
            findName, [part](HeroV2View& view) { return &view.Part(part); }, actName,
            [part](HeroV2View& view) { view.Part(part).FireClick(); });
    };
    offerButton("GetGuideTag2", "DoGuideTag2", "tag2");
    offerButton("GetCompleteBtn", "OnCompleteBtnClick", "btn_done");
    offer(
        "GetGuideLeader", [](HeroV2View& view) { return &view.Part("com_ready/lab_pirate/leader_guide"); },
        "DoGuideLeader", [](HeroV2View&) {});

    const Find findNewHero = [](HeroV2View& view) {
        HeroListPanel& pirates = view.CollectionLab(EFilterType::Pirate);
        UiComponent* card = pirates.FindCard(guideNewHero);
        if (card) {
            const engine::Vector2 place = pirates.Label().FromRoot(card->ToRoot());
            view._collectionComp->Scroll()->Show(
                {0, pirates.Label().Y() + place.y, card->Width(), card->Height() * 1.5f});
        }
        return OrLogMissing(card);
    };
    offer("GetGuideHeroItem", findNewHero, "DoGuideHeroClick", [](HeroV2View& view) {
        if (const HeroItemShow* show = view.CollectionLab(EFilterType::Pirate).FindShow(guideNewHero))
            view.Presenter().OnHeroInfoClick(HeroItemShow(*show));
    });

    const Find findReplacedHero = [](HeroV2View& view) {
        const int position = view.FindEditPosition(guideReplacedHero);
        return OrLogMissing(position < 0 ? nullptr : &view._editLab->CardAt(position));
    };
    offer("GetWearHero", findReplacedHero, "OnWearHeroClick", [](HeroV2View& view) {
        if (const int position = view.FindEditPosition(guideReplacedHero); position >= 0)
            view.Presenter().OnReadyPositionClick(position);
    });
}

void HeroV2View::OnCreated() {
    _resBar.emplace(Part<UiComponent>("ResBar"));
    _collectionComp = &Part<UiComponent>("com_collection");
    _popHeroLab = &Part<UiComponent>("pop_hero");
    OnClick("tag2", &HeroV2Presenter::OnEditDoneClick);
    OnClick("btn_done", &HeroV2Presenter::OnEditDoneClick);
    OnClick("btn_notice1", [] { ShowWindow<HeroLeaderShowPresenter>(); });
    CreateLineUps();
    CreateLists();
    CreateNavigation();
}

void HeroV2View::OnOpened() {
    UiRoot::Get().SetMultiTouch(false);
    _resBar->Refresh();
}

void HeroV2View::OnUpdate(float) {
    if (!_popHeroLab->IsVisible() || !engine::Input::PointerWentDown()) return;
    const UiObject* target = UiRoot::Get().TouchTarget();
    if (!target || !target->IsInside(*_popHeroLab)) _popHeroLab->SetVisible(false);
}

void HeroV2View::OnClosed() {
    UiRoot::Get().SetMultiTouch(true);
    _drag->Cancel();
    _popHeroLab->SetVisible(false);
    ShowTabBar(true);
}

void HeroV2View::SetEditMode(EEditMode mode) {
    const bool isEditing = mode != EEditMode::Disable;
    Content()->GetController("edit").SetIndex(isEditing);
    if (isEditing) Content()->GetController("tag").SetIndex(0);
    if (!isEditing) _popHeroLab->SetVisible(false);
    Part<UiComponent>("com_select").GetController("deploy").SetIndex(mode == EEditMode::DeployMode);
    ShowTabBar(!isEditing);
}

void HeroV2View::SetReadyLab(CampLineUp lineUp) {
    HeroLineUpPanel& panel = ReadyLab(lineUp.Camp);
    panel.Show(std::move(lineUp), false);
}

void HeroV2View::SetEditReadyLab(CampLineUp lineUp, int popIdx) {
    Part<UiComponent>("com_select").GetController("camp").SetIndex(int(lineUp.Camp) - 1);
    _editLab->Show(std::move(lineUp), Presenter().EditMode() == EEditMode::DeployMode);
    if (popIdx >= 0) Spawn(_openLife, ShowEditPopNextFrame(popIdx));
}

void HeroV2View::SetCollectionLab(CampCards cards, std::string_view globalAttrText) {
    HeroListPanel& panel = CollectionLab(cards.Camp);
    panel.Label().Get("text_global_info").SetTitle(globalAttrText);
    panel.Show(std::move(cards), false);
    panel.FitToCards();
}

// The race bonds follow below the cards if there is room for them.
void HeroV2View::SetEditPoolLab(CampCards cards) {
    constexpr float gap = 14, bottomMargin = 170;
    constexpr int perRow = 5;
    const EFilterType camp = cards.Camp;
    const int rows = std::max(1, (int(cards.Cards.size()) + perRow - 1) / perRow);
    _poolLab->Show(std::move(cards), true);

    auto &page = Part<UiComponent>("com_select"), &pool = _poolLab->Label();
    auto &heroes = pool.Get<engine::List>("list"), &bonds = page.Get<engine::List>("list_bond");
    const float end = page.Height() - bottomMargin, wanted = heroes.Y() + float(rows) * (heroes.ItemSize().y + 4) + 20;
    pool.SetHeight(std::min(wanted, end - pool.Y()));
    bonds.SetY(pool.Y() + pool.Height() + gap);
    ShowBonds(bonds, camp);
    const float bondsEnd = bonds.Y() + bonds.Height();
    bonds.SetAlpha(bondsEnd <= end ? 1 : 0);
    UiObject& islands = page.Get("islands");
    islands.SetAlpha(bondsEnd <= islands.Y() ? 1 : 0);
}

void HeroV2View::SetDeployLab(const HeroDetail& hero) {
    auto& board = Part<UiComponent>("com_select/lab_deploy");
    hero.ShowFigures(board);
    const bool isCaptain = hero.Row->CampType == int(EFilterType::Captain);
    board.Get("lab_race").SetVisible(!isCaptain);
    const auto* fight = FindRow<HeroFightCfg>(hero.Row->HeroFightStarID);
    const bool hasSkill = !isCaptain && fight && !fight->SkilledID.empty() && !fight->SkilledID[0].empty();
    board.Get("text_skill")
        .SetTitle(hasSkill ? EquipTool::GetDetailShowWithSkillListId(fight->SkilledID[0][0], true, false) : "");
}

void HeroV2View::PlayerLeaderAnim(EFilterType camp) {
    (Presenter().EditMode() == EEditMode::Disable ? ReadyLab(camp) : *_editLab).PlayerLeaderAnim();
}

void HeroV2View::CreateLineUps() {
    _drag.emplace(Part<UiComponent>("DragDropAgent"));
    HeroLineUpPanel::Handlers handlers{
        .OnTap =
            [this](const CampLineUp& lineUp, int position) {
                PlayTapSound();
                Presenter().RefreshSelectMode(lineUp.Camp, position);
            },
        .OnDrop = [this](EFilterType camp, int from, int to) { Presenter().OnReadyExchange(camp, from, to); },
        .OnBond = [this](EFilterType camp) { Presenter().OnBondClick(camp); }};
    auto& deck = Part<UiComponent>("com_ready");
    for (const Section& section : sections)
        _readyLabs[size_t(section.Camp) - 1].emplace(deck.Get<UiComponent>(section.Label), *_drag, handlers);
    handlers.OnTap = [this](const CampLineUp&, int position) { OnEditPositionTap(position); };
    _editLab.emplace(Part<UiComponent>("com_select/lab_ready"), *_drag, handlers);
}

void HeroV2View::CreateLists() {
    const auto onTap = [this](const HeroItemShow& show, UiComponent& card) {
        if (Presenter().EditMode() == EEditMode::DeployMode) return;
        PlayTapSound();
        ShowHeroPop(show, card);
    };
    for (const Section& section : sections) {
        auto& label = _collectionComp->Get<UiComponent>(section.Label);
        _collectionLabs[size_t(section.Camp) - 1].emplace(label, onTap);
        UiObject& info = label.Get("info");
        OnClick(info, [this, camp = section.Camp, &info] { ShowGlobalInfoPop(camp, info); });
    }
    _poolLab.emplace(Part<UiComponent>("com_select/lab_pool"), onTap);
    Part("com_select").On(engine::UiEvents::SizeChanged, &HeroV2Presenter::RefreshIfOpen);   // the pool fits into it
}

void HeroV2View::CreateNavigation() {
    auto& nav = Part<UiComponent>("com_nav");
    for (int index = 0; index < int(std::size(sections)); ++index) {
        OnClick(nav.Get(sections[index].NavTag), [this, &nav, index] {
            nav.GetController("idx").SetIndex(index);
            _collectionComp->Scroll()->Show(CollectionLab(sections[index].Camp).Label(), true, true);
        });
    }
    _collectionComp->On(engine::UiEvents::Scroll, [this] { MarkSectionInView(); });
}

// The last section can't reach the top of the view, so it is marked at the end of the scroll range.
void HeroV2View::MarkSectionInView() {
    const engine::ScrollPane& scroll = *_collectionComp->Scroll();
    const bool isAtPirates = scroll.Y() + 1 >= CollectionLab(EFilterType::Pirate).Label().Y();
    Part<UiComponent>("com_nav").GetController("idx").SetIndex(scroll.IsAtBottom() ? 2 : isAtPirates ? 1 : 0);
}

void HeroV2View::OnEditPositionTap(int position) {
    if (Presenter().EditMode() == EEditMode::DeployMode) return Presenter().OnReadyPositionClick(position);
    PlayTapSound();
    const HeroItemShow& show = _editLab->LineUp().Cards[size_t(position)];
    if (show.State == EHeroShowState::Empty) return SimTools::ShowStringTipHud("HEROV2_CHOOSE_HERO");
    ShowHeroPop(show, _editLab->CardAt(position));
}

engine::Task<> HeroV2View::ShowEditPopNextFrame(int position) {
    co_await engine::NextFrame();
    const std::vector<HeroItemShow>& cards = _editLab->LineUp().Cards;
    if (Presenter().EditMode() != EEditMode::SelectMode || position >= int(cards.size())) co_return;
    const HeroItemShow& show = cards[size_t(position)];
    if (show.State != EHeroShowState::Empty) ShowHeroPop(show, _editLab->CardAt(position));
}

void HeroV2View::ShowHeroPop(const HeroItemShow& show, const UiObject& card) {
    UiComponent& pop = *_popHeroLab;
    pop.GetController("show_equip").SetIndex(show.State == EHeroShowState::Normal && !show.IsDressed);
    pop.SetTitle(Text(GetRow<HeroCfg>(show.Id).HeroName));

    HeroItemShow checked = show;
    checked.State = EHeroShowState::Check;
    checked.GreenArrow = false;
    checked.Banner.reset();
    HeroTool::SetHeroLabelV2(pop.Get<UiComponent>("hero"), checked);

    const bool canSummon = show.State == EHeroShowState::CanSummon;
    auto& detail = pop.Get<UiComponent>("btn_detail");
    detail.SetTitle(canSummon ? Text("R7_Hero_Tip32") : Text("R7_Hero_Tip18"));
    detail.Get("back").SetIcon(PathDF::Common + (canSummon ? "button_gold" : "button_blue"));
    detail.GetController("reddot").SetIndex(show.GreenArrow);
    OnClick(detail, [this, show] {
        _popHeroLab->SetVisible(false);
        Presenter().OnHeroInfoClick(show);
    });
    OnClick(pop.Get("btn_equip"), [this, show] {
        _popHeroLab->SetVisible(false);
        Presenter().RefreshDeployMode(show);
    });

    // Its card covers the tapped one, unless it would leave the screen.
    const engine::Vector2 point = Content()->FromRoot(CommonTools::GetGObjCenterTop(card));
    const float bottom = _collectionComp->Y() + _collectionComp->Height();
    pop.SetPosition(std::clamp(point.x - pop.Width() / 2, 0.f, Content()->Width() - pop.Width()),
                    std::min(point.y - pop.Get("hero").Y(), bottom - pop.Get("back").Height()));
    pop.SetVisible(true);
    pop.GetTransition("show").Play();
}

void HeroV2View::ShowGlobalInfoPop(EFilterType camp, const UiObject& info) {
    const std::string text = camp == EFilterType::Pirate       ? Text("Global_Attr_Tip5")
                             : camp == EFilterType::SeaMonster ? Text("Global_Attr_Tip6")
                                                               : Text("Global_Attr_Tip8");
    ShowWindow<PopUpPresenter>(CommonTools::GetGObjCenterTop(info), text);
}

int HeroV2View::FindEditPosition(int heroId) const {
    const std::vector<HeroItemShow>& cards = _editLab->LineUp().Cards;
    const auto found = std::ranges::find(cards, heroId, &HeroItemShow::Id);
    return found == cards.end() ? -1 : int(found - cards.begin());
}

}   // namespace game
