#include "pack/script_check.h"

#include <fmt/format.h>

#include <string>
#include <vector>

#include "engine/base/text.h"
#include "pack/content_file.h"

namespace fs = std::filesystem;

namespace {

// "P1 1/2,f3,i20": character 1 in costume 2, with face 3. An enemy has no costume.
std::vector<std::string> BundlesOfFigure(const std::vector<std::string>& fields) {
    const std::vector<std::string> figure = Split(fields[0], '/');
    if (figure.size() < 2) return {"otherdl/adv/enemy/enemy_" + fields[0]};
    const int id = ToInt(figure[0]).value_or(0);
    std::vector<std::string> bundles{
        fmt::format("otherdl/adv/body/chara_body_{:03}_{:02}", id, ToInt(figure[1]).value_or(0))};
    for (const std::string& field : fields)
        if (field.starts_with('f'))
            bundles.push_back(fmt::format("otherdl/adv/face/chara_face_{:03}_{:02}", id,
                                          ToInt(field.substr(1)).value_or(0)));
    return bundles;
}

std::vector<std::string> BundlesOfCommand(const std::string& line) {
    if (line.size() < 4 || line[2] != ' ') return {};
    const std::vector<std::string> fields = Split(ToLower(Trim(line.substr(3))), ',');
    if (fields.empty() || fields[0].empty()) return {};
    if (line.starts_with("BG")) return {"otherdl/adv/bg/" + fields[0]};
    if (line.starts_with("SE")) return {"otherdl/se/" + fields[0]};
    if (line.starts_with("V"))  // "C012045" is a voice of character 12
        return {fmt::format("otherdl/voice/{:.3}/{}", fields[0].substr(1), fields[0])};
    return line.starts_with("P") ? BundlesOfFigure(fields) : std::vector<std::string>();
}

// "ほら、<se bell>鐘だよ。"
std::vector<std::string> BundlesOfText(std::string_view line) {
    std::vector<std::string> bundles;
    constexpr std::string_view tag = "<se ";
    for (size_t at = line.find(tag); at != line.npos; at = line.find(tag, at)) {
        at += tag.size();
        bundles.push_back("otherdl/se/" + ToLower(Trim(line.substr(at, line.find('>', at) - at))));
    }
    return bundles;
}

Outcome CheckScript(const fs::path& file, const fs::path& bundles) {
    std::string script;
    if (Outcome read = ReadContent(file, script); !read) return read;
    const auto failed = [&file](int line, std::string_view what) {
        return Outcome::Failed(fmt::format("{}, line {}: {}", file.filename().string(), line, what));
    };
    constexpr std::string_view unclosed = "no line of this text ends with 」";
    int number = 0, opened = 0;  // the line where a text began
    for (const std::string& line : Split(script, '\n')) {
        number++;
        if (line.starts_with("「")) {
            if (opened) return failed(opened, unclosed);
            opened = number;
        }
        for (const std::string& bundle : opened ? BundlesOfText(line) : BundlesOfCommand(line))
            if (!fs::exists(bundles / bundle)) return failed(number, "there is no " + bundle);
        if (line.ends_with("」")) opened = 0;
    }
    return opened ? failed(opened, unclosed) : Outcome{};
}

}  // namespace

Outcome CheckScripts(const fs::path& scripts, const fs::path& bundles) {
    for (const auto& entry : fs::directory_iterator(scripts))
        if (Outcome checked = CheckScript(entry.path(), bundles); !checked) return checked;
    return {};
}
