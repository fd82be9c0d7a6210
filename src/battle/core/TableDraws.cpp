/*
 * Both draws leave the weighting to CommonTools. DrawId gathers the weights in row order, so the
 * index drawn is also that of the row.
 */
#include "battle/core/TableDraws.h"

#include "ui_common/tools/RandomChoice.h"

namespace game::battle {

std::vector<int> DrawIds(WeightRows rows, int count) { return CommonTools::SelectByWeight(rows, count); }

int DrawId(WeightRows rows) {
    std::vector<int> weights;
    for (CfgArray<int> row : rows) weights.push_back(row[1]);
    return rows[size_t(CommonTools::WeightRandom(weights))][0];
}

}   // namespace game::battle
