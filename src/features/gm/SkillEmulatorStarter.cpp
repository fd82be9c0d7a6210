#include "features/gm/SkillEmulatorStarter.h"

#include "battle/XScene.h"
#include "battle/board/XBackpackManager.h"
#include "battle/entity/BattleBlock.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/flow/WindowsByName.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/SkillComponent.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Screen.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/diagnostics/Gui.h"
#include "engine/scene/Scene.h"
#include "engine/text/Format.h"
#include "engine/text/Parse.h"
#include "engine/ui/UiRoot.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/scene/SceneManager.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "net/MatchDataManager.h"
#include "tables/SkillCfg.h"
#include "tables/XMonsterCfg.h"

#include <algorithm>

namespace game {
namespace {

using namespace battle;
using engine::Format;
using engine::Gui;
using engine::Screen;

constexpr int levelId = 1, heroCell = 0, blockerId = 5210011;
constexpr float monsterLife = 1'000'000, fontSize = 40, tipSeconds = 3, lineHeight = 80;
constexpr size_t longestInput = 15;

// On the path around the pirate. They are used in this order.
constexpr engine::Vector2 monsterPlaces[] = {{-2.8f, -4.4f}, {2.8f, -4.4f}, {-2.8f, -3}, {2.8f, -3},
                                             {-2.8f, -5.8f}, {2.8f, -5.8f}, {0, -7.2f},  {-1.4f, -7.2f}};

MainBattle& Battle() { return *GameManager::Battle(); }

bool IsInCity() {
    const auto* scenes = engine::Host::Ins().Get<SceneManager>();
    const BaseScene* scene = scenes ? scenes->CurScene() : nullptr;
    return scene && scene->IsLoadedFinished() && !ZaveDedi::UIMgr().GetWindowWithName("Loading");
}

// A part that isn't a number becomes 0, which is no valid id.
std::vector<int> ReadIds(std::string_view text) {
    std::vector<int> ids;
    for (size_t at = 0; at <= text.size();) {
        const size_t end = std::min(text.find(',', at), text.size());
        ids.push_back(engine::ParseInt(text.substr(at, end - at)).value_or(0));
        at = end + 1;
    }
    return ids;
}

bool CheckSkill(int id) {
    if (AllRows<SkillCfg>().Find(id)) return true;
    engine::Log(engine::LogLevel::Log, "技能ID不存在");
    return false;
}

void EditIds(const engine::Rect& area, std::string& text) {
    const std::string typed = Gui::TextField(area, text);
    if (typed.size() <= longestInput) text = typed;
}

}   // namespace

SkillEmulatorStarter& SkillEmulatorStarter::Start() {
    CommonConfig::Ins().GMOrderEnable = false;
    engine::Node& node = engine::Scene::Create("SkillEmulator");
    engine::Scene::Keep(&node);
    return node.Add<SkillEmulatorStarter>();
}

void SkillEmulatorStarter::OnFirst() {
    Gui::Skin().Text.FontSize = Gui::Skin().Button.FontSize = fontSize;
    Spawn(*this, OnInit());
}

void SkillEmulatorStarter::OnFrame() { _tipsShowTime = std::max(_tipsShowTime - engine::Clock::UnscaledDt(), 0.f); }

void SkillEmulatorStarter::OnGui() {
    if (!IsReady()) return;
    if (!CurrentEntity) Select(_hero.Get());
    const float width = float(Screen::Width()), height = float(Screen::Height());

    Gui::Label({280, height - 80, 140, 60}, "技能ID:");
    EditIds({420, height - 80, 400, 60}, inputSkillIdText);
    if (Gui::Button({20, height - 160, 240, 60}, "添加技能")) AddSkills();
    if (Gui::Button({280, height - 160, 240, 60}, "删除技能")) RemoveSkills();
    if (Gui::Button({540, height - 160, 240, 60}, "清空技能")) ClearSkills();

    Gui::Label({20, height - 280, 140, 60}, "怪物ID:");
    EditIds({180, height - 280, 400, 60}, inputMonsterIdText);
    if (Gui::Button({20, height - 360, 240, 60}, "添加怪物")) AddAllMonster();
    if (Gui::Button({280, height - 360, 240, 60}, "删除怪物"))
        for (const int id : ReadIds(inputMonsterIdText)) RemoveMonster(id);
    if (Gui::Button({540, height - 360, 240, 60}, "清空怪物")) RemoveAllMonster();

    const bool isHero = CurrentEntity.Get() == _hero.Get();
    if (Gui::Button({20, height - 80, 240, 60}, isHero ? "Player" : Format("M-{0}", CurrentEntity->ID)))
        _isShowToggles = !_isShowToggles;
    if (_isShowToggles) ShowAllEntity();
    ShowEntitySkill();
    if (_tipsShowTime > 0) Gui::Box({width / 2 - 400, 200, 800, 70}, boxText);

    const engine::UiRoot& root = engine::UiRoot::Get();
    const engine::Vector2 mark = root.FromWorld(CurrentEntity->Position()) * root.PixelsPerUnit();
    Gui::Label({mark.x - 20, mark.y - 130, 60, 60}, "▼", {.FontSize = fontSize, .TextColor = {220, 30, 30, 255}});
}

// The battle needs the tables and a player, so the game starts as usual.
engine::Task<> SkillEmulatorStarter::OnInit() {
    co_await engine::Until([] { return IsInCity(); });
    GetData<PlayerDB>().ChallengeTimes = 1;   // the first battle's opponent needs no search
    MatchDataManager::Ins().RefreshSelfData();
    const engine::Args battleArgs{CombatType::Main, levelId};
    ZaveDedi::SceneMgr().LoadScene<XScene>(battleArgs);
    co_await engine::Until([] { return GameManager::Battle() && Battle().InBattle(); });

    for (const char* window : {"Match", "XEmoji"}) HideWindowIfOpen(window);
    ZaveDedi::UIMgr().GetWindowWithName("XMain")->View().SetVisible(false);
    for (const char* tree : {"AIOpponent(Clone)", "AIInteract(Clone)"})
        engine::Scene::Destroy(engine::Scene::Find(tree));
    _turnBlocker = AddMonster(blockerId, true);
    CreateHero();
    AddAllMonster();
}

void SkillEmulatorStarter::CreateHero() {
    _hero =
        XBackpackManager::CreateGuideHero(*XBackpackManager::GetGuideBlock(heroCell), GameConfig::Guide::SummonHeroId);
    Select(_hero.Get());
}

MonsterEntity& SkillEmulatorStarter::AddMonster(int monsterId, bool isOwn) {
    constexpr engine::Vector3 offScreen{-30, 0, 0};
    MonsterEntity& monster =
        Battle().Entities().CreateMonster(Battle(), isOwn ? ECamp::Player : ECamp::Opponent, monsterId, offScreen);
    monster.ConfigAttrFromMoster(*monster.Config, 0, monster, nullptr);
    monster.AttrComponent->SetValue(AttrType::Speed, {.Override = 0.f});
    monster.AttrComponent->SetValue(AttrType::MaxHP, {.Override = monsterLife});
    monster.SetCurrentHP2MaxHP();
    monster.AttrComponent->UpdateAllCur2BaseAttr();
    monster.OnBorn();
    monster.EntityObj->SetPosition(isOwn ? offScreen
                                         : monsterPlaces[size_t(_monstersAdded++) % std::size(monsterPlaces)].WithZ());
    return monster;
}

std::vector<MonsterEntity*> SkillEmulatorStarter::Monsters() const {
    std::vector<MonsterEntity*> monsters = Battle().Entities().Monsters.Values();
    std::erase(monsters, _turnBlocker.Get());
    return monsters;
}

void SkillEmulatorStarter::AddSkills() {
    for (const int id : ReadIds(inputSkillIdText)) {
        if (std::ranges::count(_skillList, id) > 0) continue;
        if (!CheckSkill(id)) return;
        SkillComponent::Of(*CurrentEntity).AddSkill(id, false);
        _skillList.push_back(id);
    }
    ShowTips(Format("怪物{0}增加技能ID：{1}", CurrentEntity->ID, inputSkillIdText));
}

void SkillEmulatorStarter::RemoveSkills() {
    for (const int id : ReadIds(inputSkillIdText)) {
        if (!CheckSkill(id)) return;
        SkillComponent::Of(*CurrentEntity).RemoveSkill(id);
        std::erase(_skillList, id);
    }
    ShowTips(Format("怪物{0}移除技能ID：{1}", CurrentEntity->ID, inputSkillIdText));
}

void SkillEmulatorStarter::ClearSkills() {
    for (; !_skillList.empty(); _skillList.pop_back())
        SkillComponent::Of(*CurrentEntity).RemoveSkill(_skillList.back());
    ShowTips(Format("怪物{0}清空技能", CurrentEntity->ID));
}

void SkillEmulatorStarter::AddAllMonster() {
    for (const int id : ReadIds(inputMonsterIdText)) {
        if (!AllRows<XMonsterCfg>().Find(id)) return ShowTips("怪物ID不存在");
        AddMonster(id, false);
    }
    ShowTips("增加怪物ID：" + inputMonsterIdText);
}

void SkillEmulatorStarter::RemoveMonster(int monsterId) {
    const std::vector<MonsterEntity*> monsters = Monsters();
    const auto monster = std::ranges::find(monsters, monsterId, &MonsterEntity::ID);
    if (monster == monsters.end()) return;
    if (*monster == CurrentEntity.Get()) Select(_hero.Get());
    Battle().Entities().ReleaseMonster(*monster);
    ShowTips(Format("移除怪物ID：{0}", monsterId));
}

void SkillEmulatorStarter::RemoveAllMonster() {
    Select(_hero.Get());
    for (MonsterEntity* monster : Monsters()) Battle().Entities().ReleaseMonster(monster);
    _monstersAdded = 0;
    ShowTips("清除所有怪物");
}

void SkillEmulatorStarter::Select(CombatEntity* entity) { CurrentEntity = entity; }

// Turning the selected monster's toggle off selects the pirate again.
void SkillEmulatorStarter::ShowAllEntity() {
    const std::vector<MonsterEntity*> monsters = Monsters();
    const float height = lineHeight * float(monsters.size() + 1);
    Gui::Window({20, float(Screen::Height()) - height - 380, 280, height}, "实例列表", [&] {
        for (float y = lineHeight; MonsterEntity * monster : monsters) {
            const bool isCurrent = monster == CurrentEntity.Get();
            if (Gui::Toggle({10, y, 260, 60}, isCurrent, std::to_string(monster->ID)) != isCurrent)
                Select(isCurrent ? _hero.Get() : monster);
            y += lineHeight;
        }
    });
}

void SkillEmulatorStarter::ShowEntitySkill() {
    const SkillComponent& holder = SkillComponent::Of(*CurrentEntity);
    SkillComponent::SkillList skills = holder.Skills();
    skills.insert(skills.end(), holder.PassiveSkills().begin(), holder.PassiveSkills().end());
    const float height = lineHeight * float(skills.size() + 1);
    Gui::Window({float(Screen::Width()) - 240, float(Screen::Height()) - height - 20, 220, height}, "技能列表", [&] {
        for (size_t i = 0; i < skills.size(); ++i)
            Gui::Label({10, lineHeight * float(i + 1), 200, 60}, std::to_string(skills[i]->Config().ID));
    });
}

void SkillEmulatorStarter::ShowTips(std::string content) {
    boxText = std::move(content);
    _tipsShowTime = tipSeconds;
}

}   // namespace game
