#include "ui_common/tools/RandomChoice.h"

#include "engine/core/Log.h"
#include "engine/math/Random.h"

#include <algorithm>
#include <numeric>

namespace game::CommonTools {

int WeightRandom(const std::vector<int>& weights) {
    return weights.empty() ? 0 : engine::SharedRandom().Weighted(weights);
}

std::vector<int> SelectByWeight(const std::vector<WeightedId>& options, int count) {
    std::vector<WeightedId> left = options;
    std::vector<int> drawn;
    while (int(drawn.size()) < count) {
        std::vector<int> weights;
        for (const WeightedId& option : left) weights.push_back(option.Weight);
        if (std::ranges::none_of(weights, [](int weight) { return weight > 0; })) break;
        drawn.push_back(left[size_t(WeightRandom(weights))].Id);
        // The same id may occur in several rows.
        std::erase_if(left, [&](const WeightedId& option) { return option.Id == drawn.back(); });
    }
    return drawn;
}

std::vector<int> SelectByWeight(const CfgArray<CfgArray<int>>& rows, int count) {
    std::vector<WeightedId> options;
    for (const CfgArray<int>& row : rows) options.push_back({row[0], row[1]});
    return SelectByWeight(options, count);
}

std::vector<int> GenerateRandomNumbers(int min, int max, int count) {
    std::vector<int> numbers(size_t(std::max(0, max - min)));
    std::iota(numbers.begin(), numbers.end(), min);
    engine::SharedRandom().Shuffle(numbers);
    numbers.resize(size_t(std::clamp<int64_t>(count, 0, int64_t(numbers.size()))));
    return numbers;
}

std::vector<int> GenerateWeightedRandom(const std::vector<int>& weights, int times, bool repeat) {
    const auto options = std::ranges::count_if(weights, [](int weight) { return weight > 0; });
    if (times > 0 && options == 0) {
        engine::Log(engine::LogLevel::Error, "检查权重列表");
        return {};
    }
    if (times < 1 || (!repeat && options < times)) {
        engine::Log(engine::LogLevel::Error, "检查随机次数");
        return {};
    }
    std::vector<int> left = weights, drawn;
    for (int i = 0; i < times; ++i) {
        drawn.push_back(WeightRandom(left));
        if (!repeat) left[size_t(drawn.back())] = 0;
    }
    return drawn;
}

}   // namespace game::CommonTools
