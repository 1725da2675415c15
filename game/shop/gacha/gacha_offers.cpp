#include "game/shop/gacha/gacha_offers.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/data/master/master_tables.h"
#include "game/shop/currency.h"

namespace {

int IdOf(const GachaOffers::Group& group) { return group.front().mst_gacha_id; }

}  // namespace

GachaOffers GachaOffers::Of(const ResponseGachaList& reply) {
    GachaOffers offers{.items = reply.user_item_list};
    for (const TrnGachaData& row : reply.gacha_list) {
        const auto group = std::ranges::find(offers.groups, row.mst_gacha_id, IdOf);
        (group == offers.groups.end() ? offers.groups.emplace_back() : *group).push_back(row);
    }
    return offers;
}

const TrnGachaData* GachaOffers::RowOf(const Group& group, int count) {
    const auto row = std::ranges::find(group, count, &TrnGachaData::count);
    return row == group.end() ? nullptr : &*row;
}

void GachaOffers::Update(const ResponseGacha& reply) {
    items = reply.user_item_list;
    for (const TrnGachaData& newer : reply.gacha_list) {
        const auto group = std::ranges::find(groups, newer.mst_gacha_id, IdOf);
        if (group == groups.end()) continue;
        const auto row = std::ranges::find(*group, newer.count, &TrnGachaData::count);
        if (row != group->end()) *row = newer;
    }
}

std::optional<int> GachaOffers::IndexOf(int mstGachaId) const {
    const auto group = std::ranges::find(groups, mstGachaId, IdOf);
    return group == groups.end() ? std::nullopt : std::optional(static_cast<int>(group - groups.begin()));
}

std::optional<std::string> GachaOffers::Shortage(const TrnGachaData& row) const {
    const int64_t held = Currency::Held(items, row.mst_item_id);
    if (held >= row.item_num) return std::nullopt;
    const MstItem* item = MstData.mst_item.Find(row.mst_item_id);
    return fmt::format("【{0}】が不足しています\n{4}\n【{0}】\n所持:{1}{3}\n不足:{2}{3}",
                       item ? item->name : "", held, row.item_num - held, item ? item->item_unit : "個",
                       Currency::IsTimeStone(row.mst_item_id) ? "ショップに移動しますか？\n" : "");
}
