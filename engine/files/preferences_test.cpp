#include "engine/files/preferences.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "engine/files/temporary_folder.h"

namespace {

TEST(Preferences, WritesLaterOnlyWhatChangedAndKeepsTheOrder) {
    const TemporaryFolder folder;
    const auto written = [&] { return std::filesystem::file_size(folder.Path() / "values-wal"); };
    const auto settle = [] {
        while (BackgroundTask::IsAnyUnderWay()) BackgroundTask::Deliver();
    };
    Preferences preferences;
    ASSERT_TRUE(preferences.Open(folder.Path() / "values"));
    for (int i = 0; i < 20; i++) preferences.SetTextLater(std::to_string(i), "old");
    settle();
    EXPECT_EQ(preferences.Text("19"), "old");

    const auto before = written();
    for (int i = 0; i < 20; i++) preferences.SetTextLater(std::to_string(i), "old");
    settle();
    EXPECT_EQ(written(), before);

    preferences.SetTextLater("0", "new");
    preferences.DeleteAll();
    settle();
    EXPECT_FALSE(preferences.Has("0"));
}

TEST(Preferences, KeepsEachTypeAndForgets) {
    Preferences preferences;
    preferences.SetText("name", "ヴェルク");
    preferences.SetText("empty", "");
    preferences.SetInt("count", -7);
    preferences.SetFloat("volume", 0.5f);

    EXPECT_EQ(preferences.Text("name"), "ヴェルク");
    EXPECT_EQ(preferences.Text("empty", "x"), "");
    EXPECT_EQ(preferences.Int("count"), -7);
    EXPECT_EQ(preferences.Float("volume"), 0.5f);
    EXPECT_EQ(preferences.Int("name", 3), 3);
    EXPECT_EQ(preferences.Float("absent", 1.5f), 1.5f);

    preferences.DeleteAllBut({"name", "count", "never set"});
    EXPECT_FALSE(preferences.Has("volume"));
    preferences.Delete("count");
    EXPECT_FALSE(preferences.Has("count"));
    preferences.DeleteAll();
    EXPECT_FALSE(preferences.Has("name"));
    EXPECT_TRUE(preferences.Save());
}

TEST(Preferences, SurviveAKilledProcess) {
    TemporaryFolder folder;
    const auto file = folder.Path() / "made" / "preferences";
    const std::string large(5'000'000, 'm');
    const pid_t child = fork();
    if (child == 0) {
        Preferences preferences;
        if (preferences.Open(file)) preferences.SetText("master", large);
        kill(getpid(), SIGKILL);
    }
    waitpid(child, nullptr, 0);

    Preferences preferences;
    ASSERT_TRUE(preferences.Open(file));
    EXPECT_EQ(preferences.Text("master"), large);

    for (const auto& entry : std::filesystem::directory_iterator(file.parent_path())) {
        struct stat state{};
        stat(entry.path().c_str(), &state);
        EXPECT_EQ(state.st_mode & 0777, 0600u) << entry.path();
    }
}

TEST(Preferences, TellWhenTheDiskIsFull) {
    TemporaryFolder folder;
    Preferences preferences;
    ASSERT_TRUE(preferences.Open(folder.Path() / "preferences"));
    preferences.SetText("master", "old");

    FullDisk disk;
    preferences.SetText("master", std::string(5'000'000, 'm'));
    EXPECT_FALSE(preferences.Save());
    EXPECT_EQ(preferences.Text("master"), "old");
}

TEST(Preferences, RefuseAFileThatIsNoneAndLeaveItAlone) {
    TemporaryFolder folder;
    const auto file = folder.Path() / "preferences";
    std::ofstream(file) << std::string(4096, '?');

    Preferences preferences;
    EXPECT_FALSE(preferences.Open(file));
    preferences.SetInt("count", 1);
    EXPECT_EQ(preferences.Int("count"), 1);
    EXPECT_FALSE(preferences.Save()) << "what only memory holds is not saved";
    EXPECT_EQ(std::filesystem::file_size(file), 4096u);
}

}  // namespace
