#include "game/data/common_data.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <thread>

#include "engine/base/json.h"
#include "game/api/response_base.h"
#include "game/data/server_clock.h"

namespace {

TEST(CommonData, EveryReplyHeadIsMergedAndEmptyTextsChangeNothing) {
    CommonData::_header = {};
    ResponseBase reply;
    ASSERT_TRUE(ReadJson(R"({"header": {"ap": "12", "comment": "hello", "level": "12a"}})", reply));
    ASSERT_TRUE(ReadJson(R"({"error": {"code": 1203},
                             "header": {"ap": "9", "comment": "", "nickname": null}})",
                         reply));
    ASSERT_TRUE(ReadJson("{}", reply));
    EXPECT_EQ(CommonData::_header.Ap(), 9);
    EXPECT_EQ(CommonData::_header.comment, "hello");
    EXPECT_EQ(CommonData::_header.Level(), 0);
    ASSERT_TRUE(ReadJson(R"({"header": {"comment": " "}})", reply));
    EXPECT_EQ(CommonData::_header.comment, " ");
}

TEST(ServerClock, GoesOnFromTheLastReplyWhateverTheDeviceShows) {
    ResponseBase reply;
    const auto begin = std::chrono::steady_clock::now(), patience = begin + std::chrono::seconds(3);
    ASSERT_TRUE(ReadJson(R"({"header": {"current_datetime": "2026-12-31 23:59:59"}})", reply));
    ASSERT_TRUE(ReadJson(R"({"header": {"current_datetime": "soon"}})", reply));
    const DateTime told(2026, 12, 31, 23, 59, 59);
    setenv("TZ", "Elsewhere-9", 1);
    tzset();
    while (ServerClock::Now() == told && std::chrono::steady_clock::now() < patience)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_GE(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(990))
        << "ahead of the server";
    EXPECT_EQ(ServerClock::Now().Text(), "2027-01-01 00:00:00");
    unsetenv("TZ");
    tzset();
    ServerClock::Set(DateTime::Now());
}

}  // namespace
