// What the two dialogs of a skip have in common.
#pragma once

#include "game/ui/dialog/dialog_contents.h"

// Sizes the dialog and lays it below the header, which shows the AP that is spent.
void StandBelowHeader(DialogContents& dialog);
