// One face in the drawer of characters.
#pragma once

#include "engine/ui/widgets/button.h"

class CommunicationIconManager : public Component {
    FIELDS(CommunicationIconManager, Component,
        (Ref<Button>, _icon)
        (Ref<Object>, _ring))  // around the chosen one

    int _mstCharacterId = 0;
    int _communicationPoint = 0;  // when the drawer was filled

    void SetIcon(int id, int point, bool isRelease);  // one who is not released is a shadow
    void SetIcon(SpritePtr sprite);  // not called yet: in place of the face, which may be on its way
};
