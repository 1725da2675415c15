#include "pack/tables/table_folder.h"

#include <gtest/gtest.h>

#include "engine/files/file.h"
#include "engine/files/temporary_folder.h"

namespace {

struct Cat : Record {
    FIELDS(Cat, Record,
        (int, cat_id)
        (std::string, name, "Nobody")
        (float, weight))
};

struct Zoo : Record {
    FIELDS(Zoo, Record,
        (std::vector<Cat>, cat))
};

TEST(TableFolder, ReadsRowsIntoRecords) {
    TableFolder folder;
    ASSERT_EQ(
        folder.Add("cat", "# house cats\nweight,cat_id,name\r\n4.5,1,\"Tom, \"\"the\"\"\nsecond\"\n\n,2,\n")
            .error,
        "");
    Zoo zoo;
    ASSERT_EQ(folder.Fill(zoo).error, "");
    ASSERT_EQ(zoo.cat.size(), 2u);
    EXPECT_EQ(zoo.cat[0].name, "Tom, \"the\"\nsecond");
    EXPECT_FLOAT_EQ(zoo.cat[0].weight, 4.5f);
    EXPECT_EQ(zoo.cat[1].cat_id, 2);
    EXPECT_EQ(zoo.cat[1].name, "Nobody");
}

TEST(TableFolder, ReadsWhatASpreadsheetHasSaved) {
    const TemporaryFolder files;
    ASSERT_TRUE(WriteFile(files.Path() / "cat.csv",
                          "\xEF\xBB\xBF"
                          "cat_id,name\r\n1,Tom\r\n"));
    TableFolder folder;
    Zoo zoo;
    ASSERT_EQ(folder.Read(files.Path()).error, "");
    ASSERT_EQ(folder.Fill(zoo).error, "");
    EXPECT_EQ(zoo.cat.at(0).name, "Tom");
}

TEST(TableFolder, ErrorsNameTheirPlace) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"cat_id,name\n1,Tom\nx,Tim\n", "cat.csv, line 3, column cat_id: \"x\" is no whole number"},
        {"cat_id,name\n1,\"Tom\n2\"\n3.5,\n", "cat.csv, line 4, column cat_id: \"3.5\" is no whole number"},
        {"cat_id,colour\n1,red\n", "cat.csv: Cat has no field colour"},
        {"# cats\n", "cat.csv names no columns"},
        {"cat_id,name\n1\n", "cat.csv, line 2: 1 cells under 2 columns"},
        {"cat_id,name\n1,\"Tom\n", "cat.csv, line 2: a quote is never closed"},
    };
    for (const auto& [text, error] : cases) {
        TableFolder folder;
        Zoo zoo;
        std::string found = folder.Add("cat", text).error;
        if (found.empty()) found = folder.Fill(zoo).error;
        EXPECT_EQ(found, error);
    }
}

TEST(TableFolder, FindsWhatDoesNotFitTogether) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"mst_pack_id,present_id,present_type\n1,7,1\n1,9,1\n",
         "mst_pack.csv, line 3, column present_id: mst_item.csv has no row 9"},
        {"mst_pack_id,present_id,present_type\n1,7,2\n",
         "mst_pack.csv, line 2, column present_id: there is no mst_tov_card.csv"},
        {"mst_pack_id,present_id,present_type\n1,7,4\n",
         "mst_pack.csv, line 2, column present_type: no kind of reward"},
        {"mst_pack_id,present_id,present_type\n1,7,1\n1,8,1\n1,7,1\n",
         "mst_pack.csv, line 4, column mst_pack_id: 1, 7, 1 comes twice"},
        {"mst_pack_id,present_id,present_type,value\n1,7,1,5\n1,8,1,-7\n",
         "mst_pack.csv, line 3, column value: -7 is below 0"},
        {"mst_pack_id,present_id,present_type,nums,sort_no,area_position\n1,7,1,5|-1,-1,-420|-60\n",
         "mst_pack.csv, line 2, column nums: -1 is below 0"},
    };
    for (const auto& [text, error] : cases) {
        TableFolder folder;
        ASSERT_TRUE(folder.Add("mst_item", "mst_item_id\n7\n8\n"));
        ASSERT_TRUE(folder.Add("mst_pack", text));
        EXPECT_EQ(folder.Check().error, error);
    }
    TableFolder effects;
    ASSERT_TRUE(effects.Add("mst_ability_effect", "mst_ability_effect_id,value\n1,20|x|30\n"));
    EXPECT_EQ(effects.Check().error, "mst_ability_effect.csv, line 2, column value: \"x\" is no number");
}

TEST(TableFolder, MissesPicturesThatARowNames) {
    const TemporaryFolder bundles;
    std::filesystem::create_directories(bundles.Path() / "otherdl/banner");
    ASSERT_TRUE(WriteFile(bundles.Path() / "otherdl/banner/event_001_s", ""));
    TableFolder folder;
    ASSERT_TRUE(folder.Add("mst_banner", "mst_banner_id,sort_no\n1,1\n"));
    EXPECT_EQ(folder.CheckFiles(bundles.Path()).error, "");
    ASSERT_TRUE(folder.Add("mst_banner", "mst_banner_id,sort_no\n1,1\n12,2\n"));
    EXPECT_EQ(folder.CheckFiles(bundles.Path()).error,
              "mst_banner.csv, line 3, column mst_banner_id: there is no otherdl/banner/event_012_s");
}

TEST(TableFolder, TheGamesOwnTablesFitTogether) {
    TableFolder folder;
    ASSERT_EQ(folder.Read("content/tables").error, "");
    EXPECT_EQ(folder.Check().error, "");
}

}  // namespace
