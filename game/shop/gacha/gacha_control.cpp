#include "game/shop/gacha/gacha_control.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/scene/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/input.h"
#include "game/api/connection_manager.h"
#include "game/app/frame/common_manager.h"
#include "game/app/frame/common_message.h"
#include "game/app/scenes/transition_manager.h"
#include "game/app/web/web_view_dialog.h"
#include "game/assets/remote_picture.h"
#include "game/data/common_data.h"
#include "game/data/game_settings.h"
#include "game/shop/gacha/gacha_detail_dialog.h"
#include "game/ui/dialog/simple_dialog.h"

namespace {
constexpr int singleCount = 1, multiCount = 10;
}

void GachaControl::Start() {
    CommonManager::Instance()->setTitleAndMessage(CommonMessage::Gacha, CommonMessage::MessageGacha);
    ConnectionManager::Request(this, APIGachaList(),
                               {.success = [this](ResponseGachaList& reply) { CreateGachaList(reply); }});
}

void GachaControl::CreateGachaList(const ResponseGachaList& reply) {
    offers_ = GachaOffers::Of(reply);
    SetCardCount();
    if (offers_.groups.empty()) return;
    std::vector<std::string> banners;
    for (const GachaOffers::Group& group : offers_.groups) banners.push_back(group.front().banner_image);
    _gachaBannerScroll->Setup(std::move(banners), {this, [this](int index, SpritePtr banner) {
        if (!isDrawing_) UpdateView(index, std::move(banner));
    }});
    UpdateView(0, {});
}

void GachaControl::UpdateView(int gachaIndex, SpritePtr gachaBannerSprite) {
    _currentGachaIndex = gachaIndex;
    _gachaBannerSprite = std::move(gachaBannerSprite);
    _gachaBannerScroll->Choose(gachaIndex);
    RemotePicture::Show(*_gachaDetailImage, ResourceManager::GachaBanner, Current().front().image);
    RemotePicture::Show(*_gachaTitleImage, ResourceManager::GachaBanner, Current().front().title_image);
    SetGachaButton();
    SetResourceItem();
    _offer->SetActive(true);
    _offer->SetScale({0.94f, 0.94f, 1});
    Tween::StopAll(*_offer);
    Tween::Scale(*_offer, {1, 1, 1}, 0.3f).With(Ease::OutBack);
}

void GachaControl::SetGachaButton() {
    for (const auto& [button, count] :
         {std::pair(_singleGachaButton, singleCount), {_multiGachaButton, multiCount}}) {
        const TrnGachaData* row = GachaOffers::RowOf(Current(), count);
        button->object().SetActive(row);
        if (row) button->Set(*row);
    }
}

void GachaControl::SetResourceItem() {
    const int paidWith = Current().front().mst_item_id;
    Currency::ShowIcon(*_ResourceItemImage, paidWith);
    _ResourceItemCount->text = std::to_string(offers_.Held(paidWith));
}

void GachaControl::SetCardCount() {
    const CommonResponse& header = CommonData::_header;
    _possessionTovCardCount->text = fmt::format("{}/{}", header.tov_card_count, header.tov_card_limit);
    _possessionSceneCardCount->text = fmt::format("{}/{}", header.scene_card_count, header.scene_card_limit);
}

void GachaControl::gachaButtonClick(int gachaCount) {
    if (!isDrawing_ && CheckBuy(gachaCount)) ConnectGacha(gachaCount);
}

bool GachaControl::CheckBuy(int count) {
    const TrnGachaData* row = GachaOffers::RowOf(Current(), count);
    if (!row) return false;
    const std::optional<std::string> shortage = offers_.Shortage(*row);
    if (!shortage) return true;
    constexpr const char* title = "アイテム不足";
    const auto moveShop = [] { TransitionManager::Instance()->LoadSceneEffect("Shop"); };
    SimpleDialog* dialog = Currency::IsTimeStone(row->mst_item_id)
                               ? SimpleDialog::CreateTwoButton(title, *shortage, moveShop)
                               : SimpleDialog::CreateOneButton(title, *shortage);
    dialog->Show();
    return false;
}

void GachaControl::ConnectGacha(int count) {
    APIGacha request;
    request.mst_gacha_id = Current().front().mst_gacha_id;
    request.count = count;
    const auto drawn = [this, count](ResponseGacha& reply) {
        offers_.Update(reply);
        SetGachaButton();
        drawnCount_ = count;
        const TrnGachaData* again = GachaOffers::RowOf(reply.gacha_list, count);
        retryRow_ = again ? std::optional(*again) : std::nullopt;
        _animationControl->SetAnimationData(std::move(reply.gacha_result_list),
                                            Currency::IsTimeStone(Current().front().mst_item_id),
                                            {this, [this] { PlayShow(); }});
    };
    isDrawing_ = true;
    ConnectionManager::Request(this, request,
                               {.success = drawn, .failure = [this](const Error&) { isDrawing_ = false; }});
}

void GachaControl::PlayShow() {
    CommonManager& frame = *CommonManager::Instance();
    frame.setEnd({this, [this] {
        _animationControl->PlayAnimation({this, [this] { ShowResult(); }}, {this, [this] { FillResult(); }});
    }});
    frame.setExceptionBackAction([] {
        TransitionManager::Instance()->LoadScene("Gacha");
        CommonManager::Instance()->setExceptionBackAction({});
    });
}

// Behind the show.
void GachaControl::FillResult() {
    _gachaCardScroll->reTryGacha(_animationControl->_resultData, {this, [this](const Card& card) {
        _cardState->SetCardSelectedState(card);
    }});
    _resultGachaBanner->sprite = _gachaBannerSprite;
    _resultGachaBanner->SetEnabled(bool(_gachaBannerSprite));
    if (_gachaBannerSprite) _resultGachaBanner->SetNativeSize();
    if (retryRow_) {
        _retryGachaButton->Set(*retryRow_);
        _retryGachaButton->_countImage->sprite =
            (drawnCount_ == singleCount ? _singleGachaButton : _multiGachaButton)->_countImage->sprite;
    }
    SetResourceItem();
    SetCardCount();
}

void GachaControl::ShowResult() {
    isDrawing_ = false;
    _gachaTopBase->SetActive(false);
    _gachaResultBase->SetActive(true);
    _retryGachaButton->object().SetActive(retryRow_.has_value());
    _gachaCardScroll->ShowNewMarks(_animationControl->_resultData);
    _gachaCardScroll->Deal();
    OfferRetryOnceCalm();
}

// Taps hurry the show, which then ends by itself; the button that appears under that finger pays without asking.
Routine GachaControl::OfferRetryOnceCalm() {
    constexpr double calmSeconds = 0.7;  // also the time in which ten cards are dealt
    CanvasGroup& retry = *_retryGachaButton->Get<CanvasGroup>();
    retry.takesTouch = false;
    retry.alpha = 0.4f;
    for (double calm = 0; calm < calmSeconds;) {
        co_await NextFrame();
        const bool isTouched = Input::Current().IsDown() || Input::Current().WentUp();
        calm = isTouched ? 0 : calm + Game::Current().DeltaTime();
    }
    retry.takesTouch = true;
    retry.alpha = 1;
}

void GachaControl::gachaDetailButtonClick() {
    const TrnGachaData& row = Current().front();
    WebViewDialog::Create(
        GameSettings::WEBVIEW_GACHA_DETAIL,
        HttpHeaders{{"gacha_id", std::to_string(row.mst_gacha_id)}, {"count", std::to_string(row.count)}});
}

void GachaControl::gachaRatesButtonClick() {
    APIGachaDetail request;
    request.mst_gacha_id = Current().front().mst_gacha_id;
    request.count = Current().front().count;
    ConnectionManager::Request(this, request, {.success = [](ResponseGachaDetail& reply) {
        Log::Info("ガチャ詳細API成功");
        GachaDetailDialog::CreateOneButton(reply.gacha_detail)->Show();
    }});
}
