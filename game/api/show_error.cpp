#include "game/api/show_error.h"

#include "engine/base/log.h"
#include "game/api/shell.h"
#include "game/data/common_data.h"

namespace {

std::string NameOf(int code) {
    switch (code) {
#define CODE(name, value) \
    case value: return #name;
#include "game/api/error_codes.inc"
#undef CODE
    }
    return fmt::format("{}", code);
}

constexpr auto backToTitle = [] { Shell::OpenScene("Title"); };

}  // namespace

std::string TitleOf(const Error& error) {
    switch (error.code) {
        case Error::NO_ERROR: return "エラー";
        case Error::CONNECT_ERROR: return "通信エラー";
        default: return fmt::format("エラーコード:{}", error.code);
    }
}

void ShowError(const Error& error, Callback<> onButton, bool isAnswer) {
    Log::Info("Create Error: code({}) message({})",
              isAnswer ? NameOf(error.code) : fmt::format("{}", error.code), error.message);
    switch (error.code) {
        case Error::NO_ERROR:
        case Error::CONNECT_ERROR:
            return Shell::Tell("通信エラー",
                               "通信できませんでした。\n通信状態をご確認後、ゲームの再起動をお願いします。",
                               backToTitle);
        case Error::COMMON_OLD_CLIENT_VERSION:
            return Shell::Tell(
                "アプリのバージョンアップ",
                "新しいバージョンのアプリがリリースされています。\nストアからダウンロードをお願いします。",
                backToTitle);
        case Error::MAINTENANCE:
            CommonData::_maintenanceMessage = error.message;
            return Shell::OpenScene("Maintenance");
        case Error::MAXIMUM_POSSESSION:
            return Shell::Tell("所持数限度", "所持数がいっぱいでアイテムを\n受け取ることができません。",
                               std::move(onButton));
        default: return Shell::Tell(TitleOf(error), error.message, std::move(onButton));
    }
}
