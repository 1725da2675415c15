#include <gtest/gtest.h>

#include <filesystem>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/files/package.h"
#include "engine/scene/template.h"
#include "engine/ui/content.h"
#include "engine/ui/stage.h"

namespace fs = std::filesystem;

namespace {

// Builds the templates of a folder. Pieces that others take in are built as a part of them: alone they may lack what
// they speak to.
int Build(const fs::path& folder, const Package& pictures, const Package& app) {
    Package templates;
    EXPECT_TRUE(templates.Open(folder));
    FindContentIn({&templates, &pictures, &app});
    std::string all;
    for (const Package::File& file : templates.Files()) {
        std::string text;
        EXPECT_TRUE(templates.Read(file, text)) << file.path;
        all += ToLower(text);
    }
    int built = 0;
    for (const Package::File& file : templates.Files()) {
        const std::string path = fs::path(file.path).replace_extension();
        if (file.kind != AssetKind::Template || all.find("\"template\": \"" + path + '"') != all.npos)
            continue;
        Object* shelf = Object::Create("Shelf");
        shelf->SetActive(false);
        EXPECT_TRUE(Templates::Create(path, shelf)) << folder / path;
        built++;
    }
    return built;
}

// Their components, fields, actions, pictures and paths are all known.
TEST(TemplatesTest, EveryTemplateBuilds) {
    if (!fs::is_directory("build/package")) GTEST_SKIP() << "./test makes the pictures that this needs";
    Stage stage;
    std::string errors;
    Log::sink = [&](Log::Level level, std::string_view line) {
        if (level == Log::Level::Error) errors += std::string(line) + "\n";
    };
    Package app;
    ASSERT_TRUE(app.Open("build/package"));
    EXPECT_GT(Build("content/package", {}, app), 20);
    for (const auto& scene : fs::directory_iterator("content/remote/scene")) {
        Package pictures;
        const fs::path made = "build/made/pictures/remote/scene/" + ToLower(scene.path().filename().string());
        if (fs::is_directory(made)) EXPECT_TRUE(pictures.Open(made));
        EXPECT_GT(Build(scene, pictures, app), 0) << scene.path();
    }
    Log::sink = nullptr;
    EXPECT_EQ(errors, "");
}

}  // namespace
