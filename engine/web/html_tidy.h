// Makes a page from anywhere safe to lay out: every element is closed in its order, none lies too deep, and nothing is
// left that runs or loads by itself. What a reader would see stays.
#pragma once

#include <string>
#include <string_view>

std::string TidyHtml(std::string_view html);
