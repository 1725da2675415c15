#include "engine/ui/canvas.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/stage.h"

namespace {

Object* AddPanel(const std::string& name, Object& parent) {
    Object* panel = Object::Create(name, &parent);
    panel->SetSize({200, 200});
    panel->Add<Image>();
    return panel;
}

std::string NameAt(Vec2 pixel) {
    const Object* top = Canvas::TopmostAt(pixel);
    return top ? top->name : "";
}

TEST(CanvasTest, TheTopmostObjectIsFoundByCameraThenOrderThenTree) {
    Stage stage;
    const Vec2 middle{568, 320};
    const auto makeCanvas = [](const char* name, float depth) {
        Object* eye = Object::Create("Camera");
        eye->SetPosition({0, 0, -10});
        auto* camera = eye->Add<Camera>();
        camera->depth = depth;
        Object* object = Object::Create(name);
        object->SetActive(false);
        auto* canvas = object->Add<Canvas>();
        canvas->mode = Canvas::Mode::Camera;
        canvas->camera = camera;
        object->SetActive(true);
        return canvas;
    };
    Canvas* dialogs = makeCanvas("Dialogs", 100);
    Canvas* screen = makeCanvas("Screen", 0);
    EXPECT_EQ(screen->object().Size(), (Vec2{1136, 640}));
    AddPanel("A", screen->object());
    Object* b = AddPanel("B", screen->object());
    EXPECT_EQ(NameAt(middle), "B");
    b->SetSiblingIndex(0);
    EXPECT_EQ(NameAt(middle), "A");

    auto* list = b->Add<Canvas>();  // a list that opens over its neighbours
    list->ownOrder = true;
    list->sortingOrder = 100;
    EXPECT_EQ(NameAt(middle), "B");

    Object* dialog = AddPanel("Dialog", dialogs->object());
    EXPECT_EQ(NameAt(middle), "Dialog");
    dialog->Add<CanvasGroup>()->takesTouch = false;
    EXPECT_EQ(NameAt(middle), "B");
}

TEST(CanvasTest, AWiderScreenGetsBarsAtItsSides) {
    Stage stage({1136 * 2 + 400, 640 * 2});
    stage.Load(R"({ "name": "Cover", "Canvas": {}, "children": [
        { "name": "Corner", "size": [100, 100], "anchor": "bottomLeft", "pivot": [0, 0], "Image": {} } ] })");
    const Object& corner = stage.Find("Corner");
    EXPECT_LT((Canvas::ToScreen(corner) - Vec2{200, 0}).Length(), 0.01f);
    EXPECT_LT((*Canvas::ToLocal(corner, {400, 200}) - Vec2{100, 100}).Length(), 0.01f);
    EXPECT_EQ(NameAt({100, 50}), "");
}

TEST(CanvasTest, AGroupFadesAllThatIsBelowIt) {
    Stage stage;
    stage.Load(R"({ "name": "Group", "CanvasGroup": { "alpha": 0.5 }, "children": [
        { "name": "Text", "size": [100, 50], "CanvasGroup": { "alpha": 0.5 }, "Text": { "text": "あ" } } ] })");
    ASSERT_EQ(stage.Shown("Text").size(), 1u);
    EXPECT_FLOAT_EQ(stage.Shown("Text")[0].color.a, 0.25f);
    stage.Get<CanvasGroup>("Group").alpha = 0;
    EXPECT_FALSE(stage.IsVisible("Text"));
}

TEST(CanvasTest, ATintColoursOnlyTheObjectsBelowIt) {
    Stage stage;
    stage.Load(R"({ "name": "Top", "CanvasGroup": { "alpha": 0.5 }, "children": [
        { "name": "Dusk", "Tint": { "color": [0.5, 1, 0, 0.5] }, "children": [ { "name": "Below", "size": [100, 50], "Text": { "text": "あ" } } ] },
        { "name": "Beside", "size": [100, 50], "Text": { "text": "あ" } } ] })");
    EXPECT_EQ(stage.Shown("Below").at(0).color, (Color{0.5, 1, 0, 0.25}));
    EXPECT_EQ(stage.Shown("Beside").at(0).color, (Color{1, 1, 1, 0.5}));
}

}  // namespace
