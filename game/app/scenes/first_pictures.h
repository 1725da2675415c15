// What a scene opens with. Who fetches it says no as he wakes with the scene, and yes once it has come: the scene stays
// covered until then, though never long.
#pragma once

struct FirstPictures {
    static inline bool areThere = true;
};
