// Templates know a component only once some source has included it.
#include "game/ui/screen/safe_area_adjuster.h"
