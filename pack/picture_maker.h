#pragma once

#include "pack/picture_recipe.h"

// Draws the picture of a recipe, two pixels a point, and returns it as a PNG file.
// Throws std::runtime_error when the drawing is missing or wrong. May run on several threads at once.
std::string MakePicture(const PictureRecipe& recipe);

// Changes exactly when the picture of the recipe may have changed: covers the recipe, its drawing, and every drawing
// that this one takes parts from.
std::string PictureFingerprint(const PictureRecipe& recipe);

// What the engine has to know about a picture besides its pixels, as JSON: the border of a panel that stretches,
// the number of cells of a sheet. Empty for most.
std::string PictureNotes(const PictureRecipe& recipe);

// Makes all pictures into the folder `output`, on all cores, and leaves alone those that are up to date.
// Returns how many were drawn.
int MakePictures(const std::vector<PictureRecipe>& recipes, const std::filesystem::path& output);
