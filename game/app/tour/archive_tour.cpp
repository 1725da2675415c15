#include "game/app/tour/archive_tour.h"

void TourArchive(Tourist& you) {
    for (const char* path : {"Navigation/Toggle", "MaskBase/Menu", "MenuPanel/Story"}) you.Tap(path);
    you.See("Rows/Story1", "archive");
    you.Tap("BackButton");
    you.WaitFor("Quest/Button");
}
