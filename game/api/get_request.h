// The base of a request without a body, of which the game has none yet. It says everything in its address:
//
//     struct APIRanking : GetRequest { using Reply = ResponseRanking; static constexpr std::string_view Path = "ranking"; };
#pragma once

#include <fmt/format.h>

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/text.h"

class GetRequest {
  public:
    // A key that is given again keeps its place and takes the new values.
    void AddParam(std::string_view key, const auto& value) {
        AddParam(key, std::vector{fmt::to_string(value)});
    }
    template <class Value>
    void AddParam(std::string_view key, const std::vector<Value>& values) {  // the key before each of them
        Set(key, Join(values, "&" + PercentEncode(key) + "="));
    }
    template <class Value>
    void AddCommaSeparatedParam(std::string_view key, const std::vector<Value>& values) {
        Set(key, Join(values, ","));
    }

    // `url` with the parameters behind it, encrypted as a body would be.
    std::string CreateRequestGetUrl(std::string url) const;

  private:
    template <class Value>
    static std::string Join(const std::vector<Value>& values, const std::string& between) {
        std::string all;
        for (size_t i = 0; i < values.size(); i++)
            all += (i ? between : "") + PercentEncode(fmt::to_string(values[i]));
        return all;
    }
    void Set(std::string_view key, std::string values);

    std::vector<std::pair<std::string, std::string>> _requestParam;
};
