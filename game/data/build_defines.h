// Named values that a build can be given, one a line: `Speed = 1.5  # a comment`. No build has any yet.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace dw::build {

struct BuildDefineVariable {
    std::string Name;   // empty when the line was wrong
    std::string Value;  // then it says why

    // None for a line that says nothing.
    static std::optional<BuildDefineVariable> Parse(std::string_view line);

    bool IsError() const { return Name.empty(); }
    int IntValue() const;        // 0 when it is none
    double DoubleValue() const;  // NaN when it is none
    // Not called yet.
    std::string LineString() const { return Name + "=\"" + Value + "\""; }
};

struct BuildDefines {
    static inline std::vector<BuildDefineVariable> m_Variables;

    static void Initialize() { m_Variables.clear(); }
    static const BuildDefineVariable* GetVariable(std::string_view name);  // the first of that name, or none
    static std::optional<std::string> Get(std::string_view name);
    static int GetInt(std::string_view name);
    static double GetDouble(std::string_view name);
};

}  // namespace dw::build
