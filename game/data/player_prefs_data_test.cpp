#include "game/data/player_prefs_data.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <map>

#include "engine/base/cipher.h"
#include "engine/files/preferences.h"
#include "engine/files/temporary_folder.h"
#include "engine/scene/game.h"
#include "game/data/encrypted_player_prefs.h"

using testing::Contains;

namespace {

struct PlayerPrefs : testing::Test {
    PlayerPrefs() { Preferences::Shared().DeleteAll(); }
};

TEST_F(PlayerPrefs, ReadAsTheirDefaultsUntilTheyAreSet) {
    EXPECT_EQ(PlayerPrefsData::BgmRank, 3);
    EXPECT_EQ(PlayerPrefsData::VoiceVolume, 1.0f);
    EXPECT_EQ(PlayerPrefsData::DeviceId.Get(), "");
    EXPECT_EQ(PlayerPrefsData::FPS, 30);

    Game game;
    PlayerPrefsData::FPS = 60;
    PlayerPrefsData::VoiceVolume = 0.2f;
    PlayerPrefsData::DeviceId = "abc";
    EXPECT_EQ(game.frameRate, 60);
    EXPECT_EQ(PlayerPrefsData::FPS, 60);
    EXPECT_EQ(PlayerPrefsData::VoiceVolume, 0.2f);
    EXPECT_EQ(PlayerPrefsData::DeviceId.Get(), "abc");
}

TEST_F(PlayerPrefs, AreNotReadableOnTheDeviceAndBearDamage) {
    EncryptedPlayerPrefs::SaveString("key", "value");
    const std::string key = EncryptedPlayerPrefs::Encrypt("key");
    EXPECT_FALSE(Preferences::Shared().Has("key"));
    EXPECT_EQ(Preferences::Shared().Text(key), EncryptedPlayerPrefs::Encrypt("value"));

    EXPECT_EQ(EncryptedPlayerPrefs::LoadInt("key", 7), 7);
    for (const char* damaged : {"", "no base64!", "QUJD", "AAAAAAAAAAAAAAAAAAAAAA=="}) {
        Preferences::Shared().SetText(key, damaged);
        EXPECT_EQ(EncryptedPlayerPrefs::LoadString("key", "default"), "default") << damaged;
    }
}

TEST_F(PlayerPrefs, NewsAreMarkedAsReadOnce) {
    PlayerPrefsData::setReadInformationId("12");
    PlayerPrefsData::setReadInformationId("3");
    PlayerPrefsData::setReadInformationId("12");
    EXPECT_EQ(Preferences::Shared().Text("KEY_READ_INFORMATION"), ",12,3");
    EXPECT_THAT(PlayerPrefsData::getReadInformationId(), Contains("3"));
}

// Lets the n-th write of the database in this process go wrong.
enum class Trouble { Kill, Error, FullDisk };
int writesLeft = 0;
Trouble trouble;

void FailAtWrite(int count, Trouble kind) {
    writesLeft = count;
    trouble = kind;
    static const sqlite3_vfs* const usual = sqlite3_vfs_find(nullptr);
    static sqlite3_vfs failing = *usual;
    static std::map<const sqlite3_io_methods*, sqlite3_io_methods> patched;  // each kind of file has its own
    static int (*usualWrite)(sqlite3_file*, const void*, int, sqlite3_int64);
    failing.zName = "failing";
    failing.xOpen = [](sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* outFlags) {
        const int result = usual->xOpen(const_cast<sqlite3_vfs*>(usual), name, file, flags, outFlags);
        if (!file->pMethods) return result;
        usualWrite = file->pMethods->xWrite;
        sqlite3_io_methods& methods = patched.try_emplace(file->pMethods, *file->pMethods).first->second;
        methods.xWrite = [](sqlite3_file* f, const void* bytes, int size, sqlite3_int64 at) {
            if (--writesLeft != 0) return usualWrite(f, bytes, size, at);
            if (trouble == Trouble::Kill) kill(getpid(), SIGKILL);
            return trouble == Trouble::Error ? SQLITE_IOERR_WRITE : SQLITE_FULL;
        };
        file->pMethods = &methods;
        return result;
    };
    sqlite3_vfs_register(&failing, 1);
}

TEST_F(PlayerPrefs, TheAccountSurvivesWhateverInterruptsAChange) {
    for (const Trouble kind : {Trouble::Kill, Trouble::Error, Trouble::FullDisk}) {
        for (int write = 1, reached = true; reached; write++) {
            TemporaryFolder folder;
            const auto file = folder.Path() / "preferences";
            const pid_t child = fork();
            if (child == 0) {
                bool ready = !!Preferences::Shared().Open(file);
                PlayerPrefsData::LoginId = "account";
                PlayerPrefsData::MasterVersion = 5;
                ready &= !!Preferences::Shared().Save();
                FailAtWrite(write, kind);
                ready &= !!Preferences::Shared().Open(file);
                PlayerPrefsData::LoginSession = "session";
                PlayerPrefsData::DeleteResourceInfo();
                _exit(ready && writesLeft > 0 ? 0 : 1);
            }
            int status = 0;
            waitpid(child, &status, 0);
            reached = !WIFEXITED(status) || WEXITSTATUS(status) != 0;
            ASSERT_LT(write, 100) << "no end in sight";

            ASSERT_TRUE(Preferences::Shared().Open(file));
            EXPECT_EQ(PlayerPrefsData::LoginId.Get(), "account") << write;
            if (!reached) {
                EXPECT_EQ(PlayerPrefsData::LoginSession.Get(), "session");
                EXPECT_EQ(PlayerPrefsData::MasterVersion, 0);
            }
        }
    }
}

}  // namespace
