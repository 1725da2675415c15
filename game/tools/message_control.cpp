#include "game/tools/message_control.h"

#include "engine/ui/text.h"

void MessageControl::Awake() {
    m_ClearButton->onClick.Add(this, [this] { ClearMessage(); });
}

void MessageControl::PutMessage(const std::string& message) {
    if (m_LogMax > 0 && std::ssize(m_MessageStack) >= m_LogMax) {
        if (Object* oldest = m_MessageStack.front().Get()) oldest->DestroyNow();
        m_MessageStack.pop_front();
    }
    Object* row = m_MessagePrefab.Create(m_Content.Get());
    if (!row) return;
    row->Find("Text")->Get<Text>()->text = message;
    m_MessageStack.emplace_back(row);
}

void MessageControl::ClearMessage() {
    for (Object* row : m_Content->Children()) row->DestroyNow();
    m_MessageStack.clear();
}
