// Shows the running game in a window, while that can be seen, and brings it what the player does there.
#pragma once

#include "engine/draw/painter.h"
#include "engine/draw/renderer.h"
#include "engine/ui/input.h"

class Display {
  public:
    Display(Game& game, Window& window);

    static void LayOut();
    static void DrawGame(Painter& painter);  // what cameras see, then what lies over them

  private:
    Renderer renderer_;
    Painter painter_;
    Input input_;
};
