#include "game/ui/unopened/law_dialog.h"

#include <gtest/gtest.h>

#include "engine/ui/stage.h"

TEST(LawDialog, FillsTheScreenUntilItIsClosed) {
    Stage stage;
    LawDialog::CreateOneButton(DialogFrame::ButtonType::Close)->Show();
    stage.Run(0.5);
    EXPECT_EQ(stage.PlaceOf("DialogFrame").size, (Vec2{1136, 640}));
    EXPECT_FALSE(stage.IsVisible("TitleBar"));
    stage.Tap("Buttons/Close");
    stage.Run(0.5);
    EXPECT_FALSE(stage.IsVisible("DialogFrame"));
}
