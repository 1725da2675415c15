#include "game/multi/lobby/room_board.h"

#include <algorithm>

#include "engine/ui/widgets/scroll_view.h"
#include "game/multi/lobby/room_cell.h"
#include "game/ui/object_util.h"

void RoomBoard::Show(std::vector<Row> rows, Callback<ListedRoom> onSelect) {
    rows_ = std::move(rows);
    onSelect_ = std::move(onSelect);
    for (auto& [index, cell] : std::exchange(cells_, {})) cell->DestroyNow();
    object().SetSize({object().Size().x, _rowStep * static_cast<float>(rows_.size())});
    const float hidden = std::max(0.0f, object().Size().y - object().Parent()->Size().y);
    object().SetAnchoredPosition({0, std::min(object().AnchoredPosition().y, hidden)});
    object().GetInParents<ScrollView>()->StopMovement();
}

void RoomBoard::LateUpdate() {
    const float top = object().AnchoredPosition().y, bottom = top + object().Parent()->Size().y;
    const int first = std::max(0, static_cast<int>(top / _rowStep));
    const int end = std::min<int>(rows_.size(), static_cast<int>(bottom / _rowStep) + 1);
    std::erase_if(cells_, [&](const auto& entry) {
        const bool hasLeft = entry.first < first || entry.first >= end;
        if (hasLeft) entry.second->Destroy();
        return hasLeft;
    });
    for (int index = first; index < end; index++)
        if (!cells_.contains(index)) cells_[index] = MakeCell(index);
}

Object* RoomBoard::MakeCell(int index) {
    const Row& row = rows_[index];
    Object* cell = ObjectUtil::AddChild(&object(), _roomPrefab);
    cell->SetAnchoredPosition({0, -_rowStep * (static_cast<float>(index) + 0.5f)});
    cell->Get<RoomCell>()->Set(row.room, row.bossEnemyId,
                               {this, [this, room = row.room] { onSelect_(room); }});
    return cell;
}
