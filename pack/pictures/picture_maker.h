#pragma once

#include "pack/pictures/picture_recipe.h"

// Draws the picture of a recipe, two pixels a point, and returns it as a PNG file.
// Throws std::runtime_error when the drawing is missing or wrong. May run on several threads at once.
std::string MakePicture(const PictureRecipe& recipe);

// Changes exactly when the picture of the recipe may have changed: covers the recipe, its drawing, and every drawing
// that this one takes parts from.
std::string PictureFingerprint(const PictureRecipe& recipe);

// What the engine has to know about pictures besides their pixels: the borders of panels that stretch, and how many
// sprites a sheet holds side by side. One line each, "picture,left,top,right,bottom,cells"; borders are in points.
std::string SpriteTable(const std::vector<PictureRecipe>& recipes);

// Makes all pictures into the folder `output`, on all cores, with their sprite table as "package/sprites.csv". Leaves
// alone what is up to date. Returns how many were drawn.
int MakePictures(const std::vector<PictureRecipe>& recipes, const std::filesystem::path& output);
