#include "game/app/web/web_view_control.h"

void WebViewControl::Create(const std::string& url) {
    WebViewControl& screen = *Instance();
    screen.manager_.setCanvas(screen.object());
    screen.manager_.setMargin({.top = 149});
    screen.manager_.OpenWebView(url);
}
