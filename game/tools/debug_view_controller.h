// The debug view: a small switch in a corner of every scene, and the panel that it shows. The client makes it at its
// start, and only when the connect target is Develop.
#pragma once

#include "engine/scene/developer_tool.h"
#include "engine/ui/widgets/toggle.h"
#include "game/tools/message_control.h"

class DebugViewController : public DeveloperTool {
    FIELDS(DebugViewController, DeveloperTool,
        (Ref<Toggle>, _debugViewToggle)
        (Ref<Object>, _debugView)
        (Ref<MessageControl>, m_Control))  // none once its own button has removed it
    ACTIONS(DebugViewController, OnPressDebugViewToggle)

    static void CreateForDevelop();  // and allows or forbids all tools
    static DebugViewController* Instance() { return m_Instance.Get(); }

    void OnPressDebugViewToggle() { _debugView->SetActive(!_debugView->ActiveSelf()); }
    void Release() { object().Destroy(); }

    void Awake() override;
    void Start() override { _debugView->SetActive(false); }  // its panels have woken, and listen from now on
    void Update() override { _debugViewToggle->object().SetActive(bool(m_Control)); }

  private:
    static inline Ref<DebugViewController> m_Instance;
};
