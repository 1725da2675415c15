#include <fmt/format.h>

#include <exception>

#include "pack/picture_maker.h"

// velk-pack ART OUTPUT: makes every picture that the tables in ART list.
int main(int argc, char** argv) {
    if (argc != 3) {
        fmt::print(stderr, "usage: velk-pack ART OUTPUT\n");
        return 2;
    }
    try {
        const auto recipes = ReadPictureRecipes(argv[1]);
        const int drawn = MakePictures(recipes, argv[2]);
        fmt::print("{} pictures, {} drawn\n", recipes.size(), drawn);
    } catch (const std::exception& error) {
        fmt::print(stderr, "velk-pack: {}\n", error.what());
        return 1;
    }
}
