// What the two dialogs of a skip have in common.
#pragma once

#include "engine/scene/routine.h"
#include "game/ui/dialog/dialog_contents.h"

// Sizes the dialog and lays it below the header, which shows the AP that is spent. The menu stays within reach there, so
// the dialog goes when its scene does.
Routine StandBelowHeader(DialogContents& dialog);
