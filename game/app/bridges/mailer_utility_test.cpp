#include "game/app/bridges/mailer_utility.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/text.h"
#include "game/data/game_settings.h"
#include "game/data/player_prefs_data.h"

namespace {

TEST(InquiryMail, ArrivesAsItWasWritten) {
    GameSettings::SupportAddress = "support@example.com";
    PlayerPrefsData::GameUserID = "12345678";
    const std::string link = MailerUtility::MailAddress(MailerUtility::CONTACT);
    EXPECT_THAT(link, testing::MatchesRegex(
                          "mailto:support@example\\.com\\?subject=[-_.~%A-Za-z0-9]+&body=[-_.~%A-Za-z0-9]+"));
    const std::string text = PercentDecode(link);
    EXPECT_THAT(
        text,
        testing::HasSubstr(
            "?subject=VELKお問い合わせ&body=\n下記の内容を記載し、メールをお送り下さい\n\n■ユーザーID： 12345678\n"));
    EXPECT_THAT(text,
                testing::EndsWith("■アプリバージョン： 1.0.3\n■お問い合わせ内容： \n■問題発生日時： \n"));
}

}  // namespace
