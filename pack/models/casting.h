// What the design tables ask of the battle's models: which there are, in which textures, and for each the numbered
// scenes that its weapons and abilities name, with their hits and their reach.
#pragma once

#include <map>
#include <set>

#include "pack/models/table_row.h"

namespace models {

struct Action {
    enum class Reach { Nobody, Opponents, Allies };

    bool isAbility = false;  // one scene with both sides, where a weapon has one for each
    Reach reach = Reach::Nobody;
    bool isMulti = false;
    int hits = 0;  // on each target

    bool operator==(const Action&) const = default;
};

struct Role {
    TableRow row;  // the first that names the model
    int unit = 0;  // whose voice it has
    std::set<int> textures;
    std::set<int> partRetreats;
    std::map<int, Action> actions;
};

// By model. Throws std::runtime_error where the tables ask for what no model can be.
std::map<int, Role> Cast(const TableFolder& tables);

}  // namespace models
