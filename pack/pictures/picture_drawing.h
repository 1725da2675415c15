#pragma once

#include "pack/pictures/picture_recipe.h"

struct Drawing {
    std::string text;
    std::vector<std::filesystem::path> files;  // that it was put together from
};

// Reads an SVG drawing, fills in its values, and brings in every part that it takes from other drawings, as in
// <use href="FILE.svg#PART"> or filter="url(FILE.svg#PART)", so that one document holds all that is to be drawn.
// Each may be as a drawing program saves it. Throws std::runtime_error, with the file, when anything is missing or would
// be drawn as something else.
Drawing ReadDrawing(const std::filesystem::path& file, const PictureValues& values);
