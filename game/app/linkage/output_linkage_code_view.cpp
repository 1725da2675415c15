#include "game/app/linkage/output_linkage_code_view.h"

#include <fmt/format.h>

#include "engine/device/window.h"
#include "engine/ui/input.h"
#include "game/ui/dialog/simple_dialog.h"

void OutputLinkageCodeView::Fill(const ResponseZemPublish& issued) {
    _code->text = issued.link_id;
    _password->text = issued.password;
    _expirationDate->text = fmt::format("※有効期限は{}までです。", issued.expiration_date);
}

void OutputLinkageCodeView::OnClickCopy() {
    if (Window* window = Input::Current().GetWindow())
        window->SetClipboard(fmt::format("ID:{}\nPass:{}", _code->text, _password->text));
    SimpleDialog::CreateOneButton("完了", "\nID・パスワードをコピーしました。")->Show();
}
