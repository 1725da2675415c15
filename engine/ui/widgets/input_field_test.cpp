#include "engine/ui/widgets/input_field.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/stage.h"

using testing::ElementsAre;

namespace {

class InputFieldTest : public testing::Test {
  protected:
    InputFieldTest() {
        field.onChanged.Add(&field, [this](const std::string& text) { changes.push_back(text); });
        field.onEndEdit.Add(&field, [this](const std::string& text) { ends.push_back(text); });
    }

    Stage stage;
    const Object& panel = stage.Load(R"({ "name": "Panel", "size": [800, 400], "Image": {}, "children": [
            { "name": "Name", "size": [300, 50], "pos": [0, 100], "Image": {},
              "InputField": { "characterLimit": 5, "display": "Name/Text", "placeholder": "Name/Hint" }, "children": [
                { "name": "Text", "anchor": "fill", "Text": {} },
                { "name": "Hint", "anchor": "fill", "Text": { "text": "名前" } } ] } ] })");
    InputField& field = stage.Get<InputField>("Name");
    std::vector<std::string> changes, ends;
};

TEST_F(InputFieldTest, TakesJapaneseUpToItsLimitInCharacters) {
    EXPECT_EQ(stage.TextOf("Name"), "名前");
    stage.Tap("Name");
    stage.Compose("るか");
    EXPECT_EQ(stage.TextOf("Name"), "るか");
    EXPECT_EQ(field.text, "");
    stage.Compose("");
    stage.Type("ルカ");
    stage.Type("とミナト");
    EXPECT_EQ(field.text, "ルカとミナ");
    EXPECT_THAT(changes, ElementsAre("るか", "", "ルカ", "ルカとミナ"));
    stage.Tap("Panel");
    EXPECT_THAT(ends, ElementsAre("ルカとミナ"));
    EXPECT_THROW(stage.Type("x"), StageError);
}

TEST_F(InputFieldTest, LeavingItSettlesWhatIsBeingComposed) {
    stage.Tap("Name");
    stage.Type("ルカ");
    stage.Hit(Key::Home);
    stage.Compose("そらとうみ");
    stage.Tap("Panel");
    EXPECT_EQ(stage.TextOf("Name"), "そらとルカ");
    EXPECT_THAT(ends, ElementsAre("そらとルカ"));
}

TEST_F(InputFieldTest, KeysEditAtTheCaret) {
    stage.Tap("Name");
    stage.Type("abd");
    stage.Hit(Key::Left);
    stage.Type("c");
    EXPECT_EQ(field.text, "abcd");
    stage.Hit(Key::Backspace);
    stage.Hit(Key::Delete);
    EXPECT_EQ(field.text, "ab");
    stage.Hit(Key::SelectAll);
    stage.Type("x\ny");
    EXPECT_EQ(field.text, "xy");
    stage.Hit(Key::Escape);
    EXPECT_THAT(ends, ElementsAre(""));
    EXPECT_THROW(stage.Type("z"), StageError) << "it is no longer edited";
}

TEST_F(InputFieldTest, ALongLineMovesWithTheCaret) {
    field.characterLimit = 0;
    field.display->wrap = false;
    const float start = stage.PlaceOf("Name/Text").min.x;
    stage.Tap("Name");
    stage.Type("とても長い名前をつけたい人のために");
    EXPECT_NEAR(stage.PlaceOf("Name/Text").min.x, start - (17 * 24 - 298), 2);
    stage.Hit(Key::Home);
    stage.Step();
    EXPECT_EQ(stage.PlaceOf("Name/Text").min.x, start);
}

TEST_F(InputFieldTest, HidesAPassword) {
    field.password = true;
    field.SetText("秘密");
    EXPECT_EQ(stage.TextOf("Name"), "●●");
}

}  // namespace
