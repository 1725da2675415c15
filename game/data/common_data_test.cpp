#include "game/data/common_data.h"

#include <gtest/gtest.h>

#include "engine/base/json.h"
#include "game/api/response_base.h"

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

}  // namespace
