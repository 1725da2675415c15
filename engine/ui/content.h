// Lets templates and pictures be found by their paths, in the first of the packages that has them.
#pragma once

#include <vector>

class Package;

void FindContentIn(std::vector<const Package*> packages);

// The sources of this project, for tests and tools: its templates, and its pictures as far as they have been made in
// build/package. For others a blank stands in. A scene's own templates, in a folder of their own, come first.
void FindContentInSources(const Package* scene = nullptr);
