#include "net/sdk/TAUtils.h"

#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "framework/table/TableManager.h"
#include "net/sdk/TASDK.h"
#include "tables/MoneyTemplateCfg.h"

namespace game::TAUtils {

namespace {

struct ReportedGood {
    std::string Id, Product, Name;   // as the analytics events name them
};

ReportedGood FindReportedGood(int goodsId) {
    const auto* row = TableManager::Ins().GetTableData<MoneyTemplateCfg>(goodsId);
    if (!row) return {.Id = std::to_string(goodsId), .Product = {}, .Name = {}};
    return {std::to_string(goodsId), std::string(row->GoogleID), std::string(row->Name)};
}

// The events of a paid order have the same fields.
template <class Record>
Record Describe(const PaidOrder& order, int goodsId) {
    const ReportedGood good = FindReportedGood(goodsId);
    return {.transaction_id = order.SDKOrderId,
            .cp_order_id = order.CPOrderId,
            .receipt = order.GOrderId,
            .goods_id = good.Id,
            .price = order.Price,
            .currency = order.Currency,
            .paychannel = "google",
            .goods_type = good.Product,
            .goods_name = good.Name,
            .environment = order.Environment};
}

}   // namespace

void TrackRechargeGetCpOrderId(const std::string& orderId, int goodsId) {
    const ReportedGood good = FindReportedGood(goodsId);
    TASDK::Ins().Track(TAEvents::RechargeGetCpOrderId,
                       TAParams::RechargeGetCpOrderId{orderId, good.Id, good.Product, good.Name});
}

void TrackRecharge(const PaidOrder& order, int goodsId) {
    TASDK::Ins().Track(TAEvents::Recharge, Describe<TAParams::Recharge>(order, goodsId));
}

void TrackRechargeOrderShipped(const PaidOrder& order, int goodsId) {
    TASDK::Ins().Track(TAEvents::RechargeOrderShipped, Describe<TAParams::RechargeOrderShipped>(order, goodsId));
}

void TrackRechargePending(const std::string& orderId, int goodsId) {
    const ReportedGood good = FindReportedGood(goodsId);
    TASDK::Ins().Track(TAEvents::RechargePending, TAParams::RechargePending{orderId, good.Id, good.Product, good.Name});
}

void TrackRechargeFail(const std::string& orderId, int goodsId, const SDKError& error) {
    const ReportedGood good = FindReportedGood(goodsId);
    TASDK::Ins().Track(TAEvents::RechargeFail,
                       TAParams::RechargeFail{orderId, good.Id, good.Product, error.Code, error.Error});
}

}   // namespace game::TAUtils
