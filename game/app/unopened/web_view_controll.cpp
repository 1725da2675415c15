#include "game/app/unopened/web_view_controll.h"

void WebViewControll::Create(const std::string& url) {
    WebViewControll& screen = *Instance();
    screen.manager_.setCanvas(screen.object());
    screen.manager_.setMargin({.top = 149});
    screen.manager_.OpenWebView(url);
}
