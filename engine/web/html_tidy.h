// Makes any web page safe to lay out: all elements are closed in the right order, none is nested too deeply, and
// scripts, frames and the like are removed. Everything else that a reader would see stays, unless the page is enormous.
#pragma once

#include <string>
#include <string_view>

std::string TidyHtml(std::string_view html);
