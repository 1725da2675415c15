#include "pack/script_check.h"

#include <gtest/gtest.h>

#include "engine/files/file.h"
#include "engine/files/temporary_folder.h"

namespace {

TEST(ScriptCheck, FindsWhatAPlayerWouldMeet) {
    const TemporaryFolder scripts, bundles;
    for (const char* bundle : {"adv/bg/bg001_01", "adv/body/chara_body_001_01", "adv/face/chara_face_001_02",
                               "adv/enemy/enemy_205", "voice/001/c001045", "se/bell"}) {
        const std::filesystem::path file = bundles.Path() / "otherdl" / bundle;
        std::filesystem::create_directories(file.parent_path());
        ASSERT_TRUE(WriteFile(file, ""));
    }
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"「ね、\nSE gong\n」\n", ""},
        {"VO C001046\n", "5: there is no otherdl/voice/001/c001046"},
        {"P1 7/1,f2\n", "5: there is no otherdl/adv/body/chara_body_007_01"},
        {"P1 1/1,i20,f9\n", "5: there is no otherdl/adv/face/chara_face_001_09"},
        {"P1 206\n", "5: there is no otherdl/adv/enemy/enemy_206"},
        {"BG bg002_01\n", "5: there is no otherdl/adv/bg/bg002_01"},
        {"「あれ、<se gong>鐘？」\n", "5: there is no otherdl/se/gong"},
        {"「鐘？\n", "5: no line of this text ends with 」"},
    };
    for (const auto& [line, error] : cases) {
        ASSERT_TRUE(
            WriteFile(scripts.Path() / "bell.txt", "BG bg001_01\nP1 1/1,f2,i20\nP3 205\nSE bell\n" + line +
                                                       "VO C001045\nルカ\n「ほら、<se bell>\n鐘だよ。」\n"));
        EXPECT_EQ(CheckScripts(scripts.Path(), bundles.Path()).error,
                  error.empty() ? "" : "bell.txt, line " + error);
    }
}

}  // namespace
