#include "game/app/web/web_view_dialog.h"

#include "game/data/game_settings.h"
#include "game/ui/dialog/dialog_manager.h"

WebViewDialog* WebViewDialog::Create(const std::string& path, const HttpHeaders& headers) {
    return Create(path, darkMask, headers);
}

WebViewDialog* WebViewDialog::Create(const std::string& path, Color mask, const HttpHeaders& headers,
                                     const Sides& offsets) {
    constexpr float depth = 100;
    DialogManager* dialogs = DialogManager::Instance();
    Object* object =
        Templates::Create("Common/Prefabs/Manager/Dialog/Contents/WebViewContents", &dialogs->object());
    auto* dialog = object ? object->Get<WebViewDialog>() : nullptr;
    if (!dialog) return nullptr;

    dialogs->SetCameraDepth(*object, depth);
    dialog->_mask->color = mask;
    Object& page = dialog->_webView->object();
    Rect rect = page.GetRect();
    rect.SetOffsets({offsets.left, offsets.bottom}, {-offsets.right, -offsets.top});
    page.SetRect(rect);

    dialog->_webView->headers = {{"device_type", "2"}};
    for (const auto& [name, value] : headers) dialog->_webView->headers[name] = value;
    dialog->_webView->Load(GameSettings::GetHostUrl() + path);
    return dialog;
}

void WebViewDialog::close() {
    _webView->Stop();
    object().Destroy();
}
