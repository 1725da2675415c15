#include "game/app/linkage/input_linkage_code_view.h"

#include <cstring>

#include "engine/base/text.h"
#include "game/api/connection_manager.h"
#include "game/api/endpoints/account.h"
#include "game/app/linkage/data_linkage_view_control.h"
#include "game/app/linkage/linkage_lock.h"
#include "game/ui/dialog/simple_dialog.h"

void InputLinkageCodeView::Awake() {
    for (const auto& field : {_inputFieldId, _inputFieldPassword})
        field->onPaste.Add(this, [this](std::string& pasted) { TakeCode(pasted); });
}

// The other edition copies ID and password as one text, "ID:..." and "Pass:...". Each goes into its own
// field, no matter which field the text was pasted into. A blank ends an ID or password; the server ignores
// anything else around it.
void InputLinkageCodeView::TakeCode(std::string& pasted) {
    constexpr const char *idName = "ID:", *passwordName = "Pass:";
    const std::string copied = pasted;
    for (const auto& [name, field] :
         {std::pair(idName, _inputFieldId), {passwordName, _inputFieldPassword}}) {
        const size_t at = copied.find(name);
        if (at == copied.npos) continue;
        std::string_view half = std::string_view(copied).substr(at + std::strlen(name));
        for (const char* next : {idName, passwordName}) half = half.substr(0, half.find(next));
        half = Trim(half);
        field->SetText(half.substr(0, half.find_first_of(" \t\r\n")));
        pasted.clear();
    }
    OnEndEdit();
}

void InputLinkageCodeView::OnEnable() {
    _inputFieldId->SetText("");
    _inputFieldPassword->SetText("");
    OnEndEdit();
}

void InputLinkageCodeView::OnEndEdit() {
    _enterButton->interactable = !_inputFieldId->text.empty() && !_inputFieldPassword->text.empty();
}

void InputLinkageCodeView::OnClickEnter() {
    if (!LinkageLock::IsLocked()) return ConnectConfirm();
    SimpleDialog::CreateOneButton("エラー", "5回連続で入力に失敗したため、24時間入力できなくなります。")
        ->Show();
}

void InputLinkageCodeView::ConnectConfirm() {
    APIZemConfirm request;
    request.link_id = _inputFieldId->text;
    request.password = _inputFieldPassword->text;
    ConnectionManager::Request(this, request, {.success = [this, request](ResponseZemConfirm& reply) {
        LinkageLock::Release();
        auto* control = object().GetInParents<DataLinkageViewControl>();
        control->_linkageConfirmView->Fill(request, reply);
        control->SwitchView(DataLinkageViewControl::View::LINKAGE_CONFIRM);
    }, .failure = [](const Error& error) {
        if (error.code == Error::ZEM_LINK_DATA_NOT_FOUND) LinkageLock::NoteFailure();
    }});
}
