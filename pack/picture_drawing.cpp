#include "pack/picture_drawing.h"

#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

// Names are local to a file: those of the n-th file that parts come from begin with "n:".
class PartCollector {
  public:
    explicit PartCollector(const PictureValues& values) : _values(values) {}

    std::string Read(const fs::path& file) const {
        std::ifstream stream(file, std::ios::binary);
        if (!stream) throw std::runtime_error(fmt::format("{}: cannot be read", file.string()));
        std::ostringstream text;
        text << stream.rdbuf();
        try {
            return FillIn(text.str(), _values);
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
        }
    }

    // The text with its names and references made to fit the common document.
    std::string Join(std::string_view text, const fs::path& folder, const std::string& prefix) {
        std::string joined;
        while (true) {
            const auto [at, token] = NextName(text);
            joined += text.substr(0, at);
            if (at == std::string_view::npos) return joined;
            joined += token;
            text.remove_prefix(at + token.size());
            const auto name = text.substr(0, text.find_first_of("\")"));
            text.remove_prefix(name.size());
            const auto hash = name.find(".svg#");
            if (token == " href=\"" && hash != std::string_view::npos)
                joined +=
                    PartOf((folder / name.substr(0, hash + 4)).lexically_normal(), name.substr(hash + 5));
            else if (token == " href=\"" && name.starts_with('#'))
                joined += fmt::format("#{}{}", prefix, name.substr(1));
            else
                joined += prefix + std::string(name);
        }
    }

    // What the parts were taken from, for the common document.
    std::string parts;

  private:
    static std::pair<size_t, std::string_view> NextName(std::string_view text) {
        std::pair<size_t, std::string_view> next{std::string_view::npos, {}};
        for (const std::string_view token : {" id=\"", " href=\"", "url(#"})
            next = std::min(next, {text.find(token), token});
        return next;
    }

    std::string PartOf(const fs::path& file, std::string_view part) {
        const auto known = std::ranges::find(_files, file);
        const auto prefix = fmt::format("{}:", known - _files.begin());
        if (known == _files.end()) {
            _files.push_back(file);
            const auto text = Read(file);
            const auto begin = text.find('>', text.find("<svg")) + 1;
            parts += Join(std::string_view(text).substr(begin, text.rfind("</svg>") - begin),
                          file.parent_path(), prefix);
        }
        return fmt::format("#{}{}", prefix, part);
    }

    const PictureValues& _values;
    std::vector<fs::path> _files;
};

}  // namespace

std::string ReadDrawing(const fs::path& file, const PictureValues& values) {
    PartCollector collector(values);
    auto drawing = collector.Join(collector.Read(file), file.parent_path(), "");
    const auto end = drawing.rfind("</svg>");
    if (end == std::string::npos) throw std::runtime_error(fmt::format("{}: is no drawing", file.string()));
    drawing.insert(end, fmt::format("<defs>{}</defs>", collector.parts));

    // The library that draws says nothing about a part that is not there.
    constexpr std::string_view reference = " href=\"#";
    for (auto at = drawing.find(reference); at != std::string::npos; at = drawing.find(reference, at)) {
        at += reference.size();
        const auto name = drawing.substr(at, drawing.find('"', at) - at);
        if (drawing.find(fmt::format(" id=\"{}\"", name)) == std::string::npos)
            throw std::runtime_error(fmt::format("{}: there is no part {}", file.string(), name));
    }
    return drawing;
}
