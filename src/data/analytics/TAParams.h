/*
 * Defines one plain struct for the properties of an event, or for an entry in a list inside them.
 * A sender fills a struct and gives it to Analytics::Track, which turns it into JSON text through
 * the field list that RECORD adds. C++ cannot list the fields of a struct by itself, so a new
 * field has to be added to RECORD as well as to the struct. The name of the struct is not among
 * the properties. Numbers start at 0, so one that was left unset looks like a real 0.
 */
#pragma once

#include "engine/core/value/Record.h"

#include <string>
#include <vector>

// The properties of analytics events. The field names are sent exactly as written here.
namespace game::TAParams {

// A single value still needs a struct, because its key comes from the field name.
struct GiftCode {
    std::string code_id;
};
RECORD(GiftCode, code_id)

struct ArenaseasonpassLevelChange {
    int arenaseasonpass_level_change_type = 0;
    int arenaseasonpass_level = 0;
    int arenaseason_id = 0;
};
RECORD(ArenaseasonpassLevelChange, arenaseasonpass_level_change_type, arenaseasonpass_level, arenaseason_id)

struct ArenaseasonpassExpChange {
    // The first three fields have the same names as in ArenaseasonpassLevelChange, including
    // level_change_type, although this record also carries the exp. A rename in one struct would
    // split a property that the two now share.
    int arenaseasonpass_level_change_type = 0;
    int arenaseasonpass_level = 0;
    int arenaseason_id = 0;
    int arenaseasonpass_exp = 0;
};
RECORD(ArenaseasonpassExpChange, arenaseasonpass_level_change_type, arenaseasonpass_level, arenaseason_id,
       arenaseasonpass_exp)

struct DiamondChange {
    // The record calculates nothing: after, before and count are separate fields, and the sender
    // has to make them agree.
    int diamond_after = 0;
    int diamond_before = 0;
    int diamond_count = 0;
    // An int and not a bool, unlike ad_get_result in AdGet, so this property is a number.
    int diamond_is_added = 0;
    int diamond_item_id = 0;
    std::string diamond_reason;
};
RECORD(DiamondChange, diamond_after, diamond_before, diamond_count, diamond_is_added, diamond_item_id, diamond_reason)

struct GoldChange {
    // The same six fields as in DiamondChange, with another prefix. The prefix is part of the key,
    // so one common struct for both would change what is sent. ItemTraceGroup has the same six
    // without a prefix.
    int gold_after = 0;
    int gold_before = 0;
    int gold_count = 0;
    int gold_is_added = 0;
    int gold_item_id = 0;
    std::string gold_reason;
};
RECORD(GoldChange, gold_after, gold_before, gold_count, gold_is_added, gold_item_id, gold_reason)

struct CaptainLevelUp {
    int battle_mode = 0;
    int captain_level = 0;
    int captain_up_price = 0;
    int round_num = 0;
    int ai_captain_level = 0;
    std::vector<int> ai_captain_up_skill_list;
    // Not the same as captain_up_skill_list below, and the keys differ only in their ending. Of
    // these two only the list has a counterpart with the prefix ai_.
    std::vector<int> captain_up_skill;
    std::vector<int> captain_up_skill_list;
    std::vector<int> player_hero_list;
    std::vector<int> opponent_hero_list;
};
RECORD(CaptainLevelUp, battle_mode, captain_level, captain_up_price, round_num, ai_captain_level,
       ai_captain_up_skill_list, captain_up_skill, captain_up_skill_list, player_hero_list, opponent_hero_list)

struct SeasonPassLevel {
    int season_pass_lv = 0;
};
RECORD(SeasonPassLevel, season_pass_lv)

struct DragonTreasureExchange {
    int exchange_item = 0;
    int dragon_crystal_bfo = 0;
    int dragon_crystal_use = 0;
    int dragon_crystal_aft = 0;
};
RECORD(DragonTreasureExchange, exchange_item, dragon_crystal_bfo, dragon_crystal_use, dragon_crystal_aft)

struct DragonTreasureTotalDraw {
    int draw_total = 0;
    int reward_stage = 0;
};
RECORD(DragonTreasureTotalDraw, draw_total, reward_stage)

struct DragonTreasureReward {
    // Comes before DragonTreasureDraw because that struct holds a vector of it. The same order
    // applies to the other entry types in this header.
    int resource_id = 0;
    int resource_num = 0;
};
RECORD(DragonTreasureReward, resource_id, resource_num)

struct DragonTreasureDraw {
    int draw_type = 0;
    int draw_total = 0;
    std::vector<DragonTreasureReward> draw_reward;
    int draw_luck = 0;
    int dragon_crystal = 0;
};
RECORD(DragonTreasureDraw, draw_type, draw_total, draw_reward, draw_luck, dragon_crystal)

struct ActiveTemplate02_draw {
    int draw_type = 0;
    int draw_total = 0;
    // Plain numbers, where DragonTreasureDraw has a list of id and amount. An amount has no field
    // of its own here.
    std::vector<int> draw_result;
    int draw_loop = 0;
    int dragon_wave = 0;
};
RECORD(ActiveTemplate02_draw, draw_type, draw_total, draw_result, draw_loop, dragon_wave)

struct ActiveTemplate02_total_draw {
    int loop_total = 0;
    int reward_stage = 0;
};
RECORD(ActiveTemplate02_total_draw, loop_total, reward_stage)

struct RankTurnResult {
    int round_num = 0;
    int player_hp = 0;
    int opponent_hp = 0;
    int player_captain_level = 0;
    int opponent_captain_level = 0;
    // Both sides have the same set of fields, told apart by player_ and opponent_. They are all
    // ints or lists of ints, so the compiler does not notice when the sides are swapped.
    std::vector<int> player_hero_list;
    std::vector<int> opponent_hero_list;
    std::vector<int> player_monster_list;
    std::vector<int> opponent_monster_list;
};
RECORD(RankTurnResult, round_num, player_hp, opponent_hp, player_captain_level, opponent_captain_level,
       player_hero_list, opponent_hero_list, player_monster_list, opponent_monster_list)

struct FightWaveTime {
    // An entry of fight_wave_time in both RankBattleResult and AutoChessResult, so a change here
    // alters two events.
    int wave = 0;
    int time = 0;
};
RECORD(FightWaveTime, wave, time)

struct RankReward {
    // Used for rank_reward in both RankBattleResult and AutoChessResult. ResourceGroup,
    // PvPRankReward and RankboxReward have the same fields but are types of their own, so a change
    // here does not reach them.
    std::string resource_type;
    int resource_id = 0;
    int resource_num = 0;
};
RECORD(RankReward, resource_type, resource_id, resource_num)

struct RankBattleResult {
    int rank_time = 0;
    int player_rank_count = 0;
    int rank_result = 0;
    int player_cup = 0;
    int opponent_cup = 0;
    std::vector<int> player_hero;
    std::vector<int> opponent_hero;
    std::vector<int> player_captain;
    std::vector<int> opponent_captain;
    std::vector<int> player_captain_skill_turn;
    std::vector<int> opponent_captain_skill_turn;
    std::vector<FightWaveTime> fight_wave_time;
    std::vector<RankReward> rank_reward;
    // This key and captain_up_skill_list are also used in CaptainLevelUp, for a single level-up
    // there and for the result of a battle here.
    std::vector<int> ai_captain_up_skill_list;
    std::vector<int> captain_up_skill_list;
    int arenaseason_id = 0;
    int ranktype = 0;
};
RECORD(RankBattleResult, rank_time, player_rank_count, rank_result, player_cup, opponent_cup, player_hero,
       opponent_hero, player_captain, opponent_captain, player_captain_skill_turn, opponent_captain_skill_turn,
       fight_wave_time, rank_reward, ai_captain_up_skill_list, captain_up_skill_list, arenaseason_id, ranktype)

struct Task7DayFinish {
    int task7day_task_id = 0;
    // The same key is in Task7DayActivity and Task7DayBox, but Task7DayBuy does not have it.
    int task7day_daylock = 0;
};
RECORD(Task7DayFinish, task7day_task_id, task7day_daylock)

struct Task7DayBuy {
    int task7day_giftpack_id = 0;
};
RECORD(Task7DayBuy, task7day_giftpack_id)

struct Task7DayActivity {
    int task7day_activity_num = 0;
    int task7day_daylock = 0;
};
RECORD(Task7DayActivity, task7day_activity_num, task7day_daylock)

struct Task7DayReward {
    int resource_id = 0;
    int resource_num = 0;
};
RECORD(Task7DayReward, resource_id, resource_num)

struct Task7DayBox {
    int task7day_box_step = 0;
    int task7day_daylock = 0;
    std::vector<Task7DayReward> task7day_reward;
};
RECORD(Task7DayBox, task7day_box_step, task7day_daylock, task7day_reward)

struct ResourceGroup {
    std::string resource_type;
    int resource_id = 0;
    int resource_num = 0;
};
RECORD(ResourceGroup, resource_type, resource_id, resource_num)

struct ButtonClick {
    std::string button_function;
};
RECORD(ButtonClick, button_function)

struct ItemTraceGroup {
    // These keys have no prefix, so they are clear only inside a list or an event that says what
    // they belong to.
    int after = 0;
    int before = 0;
    int count = 0;
    int is_added = 0;
    int item_id = 0;
    std::string reason;
};
RECORD(ItemTraceGroup, after, before, count, is_added, item_id, reason)

struct TraceItemStruct {
    int item_id = 0;
    int count = 0;
};
RECORD(TraceItemStruct, item_id, count)

struct TalentGet {
    int talent_item = 0;
    int talent_final = 0;
    std::vector<int> talent_choose;
};
RECORD(TalentGet, talent_item, talent_final, talent_choose)

struct AdGet {
    // Starts as false, so a sender that forgets to set it reports a failure.
    bool ad_get_result = false;
};
RECORD(AdGet, ad_get_result)

struct AdPlaySuccess {
    int ad_type_id = 0;
};
RECORD(AdPlaySuccess, ad_type_id)

struct AdReward {
    int ad_type_id = 0;
    int ad_reward_id = 0;
    int ad_reward_num = 0;
};
RECORD(AdReward, ad_type_id, ad_reward_id, ad_reward_num)

struct CompleteTask {
    int task_id = 0;
};
RECORD(CompleteTask, task_id)

struct CompleteActivityReward {
    // The keys start with activ_, shorter than the name of the struct, and the reports see only
    // the keys.
    int activ_stage = 0;
    std::string activ_type;
};
RECORD(CompleteActivityReward, activ_stage, activ_type)

struct NewplayerGuide {
    int guide_step = 0;
};
RECORD(NewplayerGuide, guide_step)

struct ConnetUs {
    std::string connect_us;
    std::string connect_email;
};
RECORD(ConnetUs, connect_us, connect_email)

struct CostMaterials {
    std::string cost_materials_type;
    int cost_materials_id = 0;
    int cost_materials_level = 0;
    int cost_materials_num = 0;
};
RECORD(CostMaterials, cost_materials_type, cost_materials_id, cost_materials_level, cost_materials_num)

struct ShopBox {
    int box_id = 0;
    int cost_type = 0;
    // Ids alone; a box that gives several of one thing has no separate field for the amount.
    std::vector<int> box_props_id;
};
RECORD(ShopBox, box_id, cost_type, box_props_id)

struct ShopDiamondBox {
    int box_id = 0;
};
RECORD(ShopDiamondBox, box_id)

struct CheckInReward {
    int resource_id = 0;
    int resource_num = 0;
};
RECORD(CheckInReward, resource_id, resource_num)

struct CheckIn {
    int checkin_type = 0;
    int checkin_day = 0;
    int checkin_loop = 0;
    // Each entry has its own id and amount, so one check-in can report several rewards.
    std::vector<CheckInReward> checkin_reward;
};
RECORD(CheckIn, checkin_type, checkin_day, checkin_loop, checkin_reward)

struct FightDayStart {
    int fight_day_difficulty = 0;
    std::vector<int> fight_day_buff;
    std::vector<int> fight_day_monster;
    std::vector<int> hero_combination;
    int fight_day_times = 0;
    int fight_day_mainlevel = 0;
    int fight_day_highwave = 0;
};
RECORD(FightDayStart, fight_day_difficulty, fight_day_buff, fight_day_monster, hero_combination, fight_day_times,
       fight_day_mainlevel, fight_day_highwave)

struct PatrolReward {
    // Uses item_ where the reward entries above use resource_. IdleGet has the same three fields,
    // so these two can be read alike, but not together with a CheckInReward.
    int item_id = 0;
    int item_num = 0;
    std::string item_type;
};
RECORD(PatrolReward, item_id, item_num, item_type)

struct IdleGet {
    int item_id = 0;
    int item_num = 0;
    std::string item_type;
};
RECORD(IdleGet, item_id, item_num, item_type)

struct SetAdTag {
    std::string ad_tag;
    // Nothing here derives this from ad_tag. The sender fills both, and they should stand for the
    // same tag.
    std::string ad_tag_base64;
};
RECORD(SetAdTag, ad_tag, ad_tag_base64)

struct ScoreType {
    int score_type = 0;
};
RECORD(ScoreType, score_type)

struct FightTowerBoxNum {
    // The type comes first here, but BoxTower has the same two fields with the number first. Both
    // are ints, so a list of bare values compiles for either one: {2, 5} is type 2 and number 5
    // here, but number 2 and type 5 in BoxTower. Set the fields by name.
    int box_tower_type = 0;
    int box_tower_num = 0;
};
RECORD(FightTowerBoxNum, box_tower_type, box_tower_num)

struct TowerBoxReward {
    int resource_id = 0;
    int resource_num = 0;
    // Last in this struct, but first in RankReward, which matters when the values are given by
    // position.
    std::string resource_type;
};
RECORD(TowerBoxReward, resource_id, resource_num, resource_type)

struct BoxTower {
    int box_tower_num = 0;
    int box_tower_type = 0;
};
RECORD(BoxTower, box_tower_num, box_tower_type)

struct RechargeOrderShipped {
    std::string transaction_id;
    // The one id that all five recharge records carry, and so the way to follow a purchase from
    // one event to the next. transaction_id is only in this record and in Recharge.
    std::string cp_order_id;
    std::string receipt;
    std::string goods_id;
    // The amount has no meaning without the currency beside it. As a double it can hold most
    // decimal prices only approximately, so compare with a tolerance and not for equality.
    double price = 0;
    std::string currency;
    std::string paychannel;
    std::string goods_type;
    std::string goods_name;
    int environment = 0;
};
RECORD(RechargeOrderShipped, transaction_id, cp_order_id, receipt, goods_id, price, currency, paychannel, goods_type,
       goods_name, environment)

struct RechargeGetCpOrderId {
    std::string cp_order_id;
    std::string goods_id;
    std::string goods_type;
    std::string goods_name;
};
RECORD(RechargeGetCpOrderId, cp_order_id, goods_id, goods_type, goods_name)

struct Recharge {
    // The same fields in the same order as RechargeOrderShipped; only the name of the event tells
    // the two apart. A property added to one is not added to the other.
    std::string transaction_id;
    std::string cp_order_id;
    std::string receipt;
    std::string goods_id;
    double price = 0;
    std::string currency;
    std::string paychannel;
    std::string goods_type;
    std::string goods_name;
    int environment = 0;
};
RECORD(Recharge, transaction_id, cp_order_id, receipt, goods_id, price, currency, paychannel, goods_type, goods_name,
       environment)

struct RechargePending {
    // The same four fields as RechargeGetCpOrderId, with neither a price nor a transaction_id.
    std::string cp_order_id;
    std::string goods_id;
    std::string goods_type;
    std::string goods_name;
};
RECORD(RechargePending, cp_order_id, goods_id, goods_type, goods_name)

struct RechargeFail {
    std::string cp_order_id;
    std::string goods_id;
    std::string goods_type;
    // The reason is given twice, as a number and as text. Neither is derived from the other, so
    // the sender has to set both. Unlike the other recharge records, this one has no goods_name.
    int recharge_fail_reason = 0;
    std::string recharge_fail_rea_str;
};
RECORD(RechargeFail, cp_order_id, goods_id, goods_type, recharge_fail_reason, recharge_fail_rea_str)

struct XEquipDetails {
    int xequip_id = 0;
    int xequip_num = 0;
};
RECORD(XEquipDetails, xequip_id, xequip_num)

struct SystemUnlock {
    std::string system_name;
};
RECORD(SystemUnlock, system_name)

struct HeroLevel {
    int hero_id = 0;
    int hero_type = 0;
    int level_num = 0;
};
RECORD(HeroLevel, hero_id, hero_type, level_num)

struct PvPRankReward {
    std::string resource_type;
    int resource_id = 0;
    int resource_num = 0;
};
RECORD(PvPRankReward, resource_type, resource_id, resource_num)

struct RankMatch {
    // Shares player_rank_count, the cups, the heroes, arenaseason_id and ranktype with
    // RankBattleResult, so a match and its result can be compared by the same keys.
    int player_rank_count = 0;
    int player_cup = 0;
    int opponent_cup = 0;
    int mapid = 0;
    int monster_summon_type = 0;
    std::vector<int> player_hero;
    std::vector<int> opponent_hero;
    int arenarank_id = 0;
    int arenaseason_id = 0;
    int ranktype = 0;
};
RECORD(RankMatch, player_rank_count, player_cup, opponent_cup, mapid, monster_summon_type, player_hero, opponent_hero,
       arenarank_id, arenaseason_id, ranktype)

struct AutoChessResult {
    int autochess_time = 0;
    int autochess_count = 0;
    int autochess_result = 0;
    int autochess_cup = 0;
    int autochess_score = 0;
    int double_score_time = 0;
    int autochess_id = 0;
    std::vector<int> player_hero;
    std::vector<int> AiPara_list;
    // The other side is called Ai_ here and not opponent_, with a capital A, while CaptainLevelUp
    // writes ai_ in small letters. JSON keys are case-sensitive, so the two spellings are
    // different properties.
    std::vector<int> Ai_hero_list;
    std::vector<int> Ai_captain_list;
    std::vector<int> player_captain_skill_turn;
    std::vector<int> Ai_captain_skill_turn;
    std::vector<FightWaveTime> fight_wave_time;
    std::vector<RankReward> rank_reward;
};
RECORD(AutoChessResult, autochess_time, autochess_count, autochess_result, autochess_cup, autochess_score,
       double_score_time, autochess_id, player_hero, AiPara_list, Ai_hero_list, Ai_captain_list,
       player_captain_skill_turn, Ai_captain_skill_turn, fight_wave_time, rank_reward)

struct AutoChessTurnResult {
    int round_num = 0;
    int player_captain_level = 0;
    int opponent_captain_level = 0;
    // A list, where the results of whole battles are a single int. Unlike RankTurnResult, this
    // record has no hp of either side.
    std::vector<int> round_result;
    std::vector<int> player_hero_list;
    std::vector<int> opponent_hero_list;
    std::vector<int> player_monster_list;
    std::vector<int> opponent_monster_list;
};
RECORD(AutoChessTurnResult, round_num, player_captain_level, opponent_captain_level, round_result, player_hero_list,
       opponent_hero_list, player_monster_list, opponent_monster_list)

struct RankboxGet {
    int rankbox_id = 0;
    // The capital letters are part of the key, as in gift_pack_Group further down.
    int rankbox_UnlockTime = 0;
    int rankbox_num = 0;
};
RECORD(RankboxGet, rankbox_id, rankbox_UnlockTime, rankbox_num)

struct RankboxReward {
    std::string resource_type;
    int resource_id = 0;
    int resource_num = 0;
};
RECORD(RankboxReward, resource_type, resource_id, resource_num)

struct RankboxOpen {
    int rankbox_id = 0;
    int rankbox_num = 0;
    std::vector<RankboxReward> rankbox_reward;
    // Two separate counts, this one and rankbox_diamond_num, so a box can report both at once.
    int rankbox_ad_num = 0;
    int rankbox_diamond_num = 0;
};
RECORD(RankboxOpen, rankbox_id, rankbox_num, rankbox_reward, rankbox_ad_num, rankbox_diamond_num)

struct AccountOperation {
    std::string operation_type;
};
RECORD(AccountOperation, operation_type)

struct GiftPackPush {
    int gift_pack_id = 0;
    int gift_pack_Group = 0;
    int gift_pack_level = 0;
    int player_pay_level = 0;
    int push_time = 0;
    // A list despite the singular name, so even one number has to be put into a vector.
    std::vector<int> gift_pack_num;
};
RECORD(GiftPackPush, gift_pack_id, gift_pack_Group, gift_pack_level, player_pay_level, push_time, gift_pack_num)

struct GiftPackEnd {
    // Comes before the six fields that GiftPackPush also has, in the same order. Values copied by
    // position from a push would therefore be shifted by one: the pack id would land here.
    int end_tpye = 0;
    int gift_pack_id = 0;
    int gift_pack_Group = 0;
    int gift_pack_level = 0;
    int player_pay_level = 0;
    int push_time = 0;
    std::vector<int> gift_pack_num;
};
RECORD(GiftPackEnd, end_tpye, gift_pack_id, gift_pack_Group, gift_pack_level, player_pay_level, push_time,
       gift_pack_num)

struct HeroGet {
    // A number may occur more than once. HeroSystemData.cpp fills a struct of its own with this
    // shape, adding one Cid for each owned hero, so two heroes with Cid 7 give 7, 7. The key has
    // to stay the same in both structs.
    std::vector<int> hero_list;
};
RECORD(HeroGet, hero_list)

}   // namespace game::TAParams
