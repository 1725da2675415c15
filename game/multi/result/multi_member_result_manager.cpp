#include "game/multi/result/multi_member_result_manager.h"

#include "game/multi/result/multi_member_result_cell.h"
#include "game/parts/difficulty_stars.h"
#include "game/ui/object_util.h"

void MultiMemberResultManager::Start() {
    const RoomProperties& room = Rooms().LastRoom();
    _title->text = WithStars(room.questName, room.difficulty);
    CreateRoomMemberList(Rooms().GetRoomMemberDataList());
}

void MultiMemberResultManager::CreateRoomMemberList(
    const std::vector<RoomNetworkManager::MemberResultData>& members) {
    for (int count = 0; const auto& member : members) {
        Object* row = ObjectUtil::AddChild(_scrollContent.Get(), _rowPrefab);
        row->name = "Row" + std::to_string(++count);
        row->Get<MultiMemberResultCell>()->SetData(member, object());
    }
}
