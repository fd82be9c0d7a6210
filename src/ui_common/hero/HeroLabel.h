#pragma once

#include "engine/core/Callback.h"

#include <optional>
#include <string>
#include <string_view>

namespace engine {
class Graph;
class Node;
class UiComponent;
}   // namespace engine

namespace game {

struct HeroCfg;
struct HeroData;
struct HeroFightCfg;

enum class EHeroShowState { Normal, Check, HeroLocked, CanSummon, FieldLocked, Empty };

// Everything that one hero card shows. The window sets state, red dot, lock text and banner.
struct HeroItemShow {
    int Id = 0;
    std::string Uid = {};   // empty for a hero that the player doesn't own
    EHeroShowState State = EHeroShowState::Normal;
    std::string Icon = {};
    int Level = 0;   // 0 hides it
    int CampType = 0;
    int Quality = 0;
    bool Reddot = false;
    bool GreenArrow = false;
    int Rarity = 0;
    std::string LockInfo = {};
    int PbValue = 0, PbMaxValue = 0;   // chips owned and needed; the highest level needs none
    std::optional<std::string> Banner = {};
    bool IsDressed = false;
    int RaceType = 0;
};

// Shows heroes in windows: as a card, or as their battle model.
namespace HeroTool {

inline constexpr float HeroModelScale = 150;   // UI units for one unit of a hero's model

HeroItemShow HeroConfig2HeroItemShow(const HeroCfg& hero);
HeroItemShow HeroData2HeroItemShow(const HeroData& hero);

// Fills a <HeroCard>. The click action replaces the card's earlier one.
void SetHeroLabelV2(engine::UiComponent& label, const HeroItemShow& show, engine::Callback<void()> onClick = {});

// Fills the parts "pb" and "text_pb" with a hero's progress to his next level. At the highest one, which needs no
// chips, the bar is empty and says so.
void SetChipBar(engine::UiComponent& card, int owned, int needed);
std::string GetChipText(int owned, int needed);

// Makes a battle model, such as "Heros/Parrot", fit for a window: at this scale and without its bars. The caller owns
// it. Returns null, with a log line, if there is no such model.
engine::Node* CreatModelObj(std::string_view modelPath, float scale);

// Shows the model in a <graph> in place of the one before. The same model stays as it is.
void ShowModel(engine::Graph& holder, std::string_view modelPath, float scale);
void ShowHeroModel(engine::Graph& holder, const HeroFightCfg& hero);   // with one star

// Nothing in the game calls these yet.
engine::Node* CreatHeroObj(std::string_view modelName, float multiple);

}   // namespace HeroTool

}   // namespace game
