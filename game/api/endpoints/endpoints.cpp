#include <ctime>

#include "game/api/endpoints/cards.h"
#include "game/api/endpoints/decks.h"
#include "game/api/endpoints/friends.h"
#include "game/api/endpoints/login.h"

namespace {

template <class T>
std::map<int, T> ById(const std::vector<T>& rows, int T::* id) {
    std::map<int, T> byId;
    for (const T& row : rows) byId[row.*id] = row;
    return byId;
}

template <class T>
const T* FindById(const std::vector<T>& rows, int T::* id, int wanted) {
    for (const T& row : rows)
        if (row.*id == wanted) return &row;
    return nullptr;
}

}  // namespace

void ResponseCardList::UpdateTovCardData(std::vector<TrnTovCardData> cards) {
    user_tov_card_list = std::move(cards);
    TrnTovCardDict = ById(user_tov_card_list, &TrnTovCardData::user_tov_card_id);
}

void ResponseCardList::UpdateSceneCardData(std::vector<TrnSceneCardData> cards) {
    user_scene_card_list = std::move(cards);
    TrnSceneCardDict = ById(user_scene_card_list, &TrnSceneCardData::user_scene_card_id);
}

void ResponseCardList::AfterRead() {
    UpdateTovCardData(std::move(user_tov_card_list));
    UpdateSceneCardData(std::move(user_scene_card_list));
}

std::map<int, TrnTovCardData> ResponseAlbumList::GetTrnTovCardDictionary() const {
    return ById(user_tov_card_list, &TrnTovCardData::mst_tov_card_id);
}

std::map<int, TrnSceneCardData> ResponseAlbumList::GetTrnSceneCardDictionary() const {
    return ById(user_scene_card_list, &TrnSceneCardData::mst_scene_card_id);
}

void ResponseDeckList::CreateDeckDataDict() {
    TrnDeckDataDict.clear();
    for (int deckId = 1; deckId <= DeckCount; deckId++) TrnDeckDataDict[deckId];
    for (const TrnDeckData& row : deck_data)
        if (auto deck = TrnDeckDataDict.find(row.deck_id); deck != TrnDeckDataDict.end())
            deck->second.push_back(row);
}

const TrnTovCardData* ResponseDeckList::GetTrnTovCardData(int userTovCardId) const {
    return FindById(user_tov_card_list, &TrnTovCardData::user_tov_card_id, userTovCardId);
}

const TrnSceneCardData* ResponseDeckList::GetTrnSceneCardData(int userSceneCardId) const {
    return FindById(user_scene_card_list, &TrnSceneCardData::user_scene_card_id, userSceneCardId);
}

DateTime TrnFriendData::Clock() { return DateTime().Plus(std::time(nullptr)); }

void ResponseFriendList::UpdateFriendList(const std::vector<TrnFriendData>& newer) {
    for (const TrnFriendData& row : newer)
        for (TrnFriendData& stored : user_friend_list)
            if (stored.user_id == row.user_id) stored = row;
}

const TypeInfo& ResponseLogin::Type() {
    static const TypeInfo info = [] {
        TypeInfo login = fields_detail::DescribeRecord<ResponseLogin, LoginState>("ResponseLogin", {});
        constexpr uintptr_t somewhere = 4096;
        const size_t tables = reinterpret_cast<uintptr_t>(
                                  static_cast<MasterTables*>(reinterpret_cast<ResponseLogin*>(somewhere))) -
                              somewhere;
        for (Field field : MasterTables::Type().fields) {
            field.offset += tables;
            login.fields.push_back(field);
        }
        return login;
    }();
    return info;
}
