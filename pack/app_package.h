// The app package: one folder of everything that ships with the client.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/base/outcome.h"

// Gathers the files of several folders into `output`; of two files with the same path the later folder's counts.
// Files that are gone from the folders go from the package too. `copied` tells how many were new or changed.
Outcome GatherPackage(const std::vector<std::filesystem::path>& folders, const std::filesystem::path& output,
                      int& copied);

// Makes `output` hold these files and no others, and leaves alone those that it holds already.
using FileTree = std::map<std::filesystem::path, std::string>;
Outcome WriteTree(const FileTree& files, const std::filesystem::path& output, int& written);
