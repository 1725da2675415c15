#include "game/cards/growth/growth_table.h"

#include <fmt/format.h>

#include "engine/scene/object.h"

namespace {

std::string After(int before, int after) {
    return after > before ? fmt::format("<color=gain>{}</color>", after) : std::to_string(after);
}

}  // namespace

void GrowthRow::ShowIncrease(std::string figure, int increase) {
    _figure->text = std::move(figure);
    _change->text = std::to_string(increase);
    _change->color = *ParseColor(increase > 0 ? "gain" : increase < 0 ? "loss" : "white");
    _next->SetActive(false);
    _upper->SetActive(increase > 0);
    _lower->SetActive(increase < 0);
}

void GrowthTable::ShowBefore(const Column& values, const Column& limits) {
    before_ = values;
    limitsBefore_ = limits;
    for (size_t i = 0; i < _cardStateList.size(); i++)
        _cardStateList[i]->_figure->text = fmt::format("{}/{}", values[i], limits[i]);
}

void GrowthTable::ShowAfter(const Column& values, const Column& limits) {
    for (size_t i = 0; i < _cardStateList.size(); i++)
        _cardStateList[i]->_change->text =
            After(before_[i], values[i]) + "/" + After(limitsBefore_[i], limits[i]);
}

void GrowthTable::ShowNoAfter() {
    for (const Ref<GrowthRow>& row : _cardStateList) row->_change->text = "--- / ---";
}

void GrowthTable::Compare(const Column& before, const Column& after) {
    for (size_t i = 0; i < _cardStateList.size(); i++) {
        _cardStateList[i]->_figure->text = std::to_string(before[i]);
        _cardStateList[i]->_change->text = After(before[i], after[i]);
    }
}
