/*
 * Turns a trigger of kind, id and level into a row of the story point table and plays that row's
 * story. A row that may play joins a queue, and the window is opened for the front of that queue.
 * When the window reports the end, the front row is removed, recorded as shown and announced, and
 * the next one starts.
 */
#include "features/guide/StoryManager.h"

#include "data/blocks/StoryData.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "features/guide/StoryWindow.h"
#include "framework/define/CommonConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "tables/StoryPointCfg.h"

namespace game {
namespace {

using engine::Log;
using engine::LogLevel;
using namespace EventConfig::StoryTriggerEvent;

enum StoryPlay { Once, EveryTime };

// Returns the first three digits of a building's id, which name its kind.
int GetCidTag(int cid) {
    // The id 10234 gives "10234" and so the tag 102.
    const std::string digits = std::to_string(cid);
    if (digits.size() >= 3) return std::stoi(digits.substr(0, 3));
    Log(LogLevel::Error, "cid＜3位");
    return 0;
}

const StoryPointCfg* GetStoryConfig(int kind, int id, int level) {
    // Kinds from BUILDINGBEGIN on compare only the building's tag, so one row serves all buildings
    // of that kind. The others compare the whole id.
    const int number = kind >= BUILDINGBEGIN ? GetCidTag(id) : id;
    for (const StoryPointCfg& point : AllRows<StoryPointCfg>()) {
        if (point.Point != kind || point.StoryNum.empty() || point.StoryNum[0] != number) continue;
        // Only an upgrade also looks at the level, in the second number of StoryNum. The first
        // matching row in table order wins.
        if (kind != BUILDINGUPGRADE || (point.StoryNum.size() > 1 && point.StoryNum[1] == level)) return &point;
    }
    return nullptr;
}

std::string_view SubjectOf(int kind) {
    if (kind == GUIDESTEP) return "新手引导";
    if (kind <= TASKSTEPEND) return "任务";
    return kind <= BATTLELVEND ? "关卡" : "建筑";
}

}   // namespace

void StoryManager::Init() {
    _life.Keep(ZaveDedi::StrEventMgr().Add(StoryTrigger, [this](const engine::Args& args) { OnStoryTrigger(args); }));
}

void StoryManager::OnStoryTrigger(const engine::Args& args) {
    const int kind = engine::Arg<int>(args, 0, 0), id = engine::Arg<int>(args, 1, 0);
    if (kind < GUIDESTEP || kind > BUILDINGUPGRADE || !CommonConfig::Ins().HasIntroductions) return;
    if (const StoryPointCfg* point = GetStoryConfig(kind, id, engine::Arg<int>(args, 2, 0)))
        DoStory(*point);
    else
        Log(LogLevel::Log, "未找到", SubjectOf(kind), "ID为", id, "的剧情触发表！");
}

void StoryManager::DoStory(const StoryPointCfg& point) {
    const bool isNew = GetData<StoryData>().GetStoryIsShown(point.ID) == 0;
    // EveryTime plays regardless of the record, Once only while nothing is recorded, and a row
    // with another value is refused.
    if (point.StoryPlay != EveryTime && !(point.StoryPlay == Once && isNew))
        return Log(LogLevel::Log, "剧情ID = ", point.ID, " 无法播放！");
    if (point.StoryText <= 0) return Log(LogLevel::Error, "检查剧情id", point.StoryText);
    _points.push_back(&point);
    EnterStory();
}

void StoryManager::EnterStory() {
    const engine::Callback<void()> onEnd = [this] { OnStoryEndCallback(); };
    ShowWindow<StoryPresenter>(_points.front()->StoryText, onEnd);
}

// The point is recorded first, since a listener may send the same trigger again.
void StoryManager::OnStoryEndCallback() {
    // ExitScene may have emptied the queue, and front() needs an element.
    if (_points.empty()) return;
    const int pointId = _points.front()->ID;
    // The finished point leaves before StoryEnd is sent. A listener that triggers a story at once
    // would otherwise find it still in front and start it again.
    _points.pop_front();
    GetData<StoryData>().StoryShown(pointId);
    ZaveDedi::StrEventMgr().Notify(StoryEnd, {pointId});
    if (!_points.empty()) EnterStory();
}

}   // namespace game
