#pragma once

#include "pack/pictures/picture_recipe.h"

// Reads an SVG drawing, fills in its values, and brings in every part that it takes from other drawings, as in
// <use href="FILE.svg#PART"> or filter="url(FILE.svg#PART)", so that one document holds all that is to be drawn.
// Throws std::runtime_error when a file, a part or a value is missing.
std::string ReadDrawing(const std::filesystem::path& file, const PictureValues& values);
