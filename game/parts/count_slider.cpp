#include "game/parts/count_slider.h"

void CountSlider::SetRange(int least, int most, int first) {
    _slider->SetRange(static_cast<float>(least), static_cast<float>(most));
    _slider->SetValue(static_cast<float>(first), false);
    sliderValueChange();
}

void CountSlider::sliderValueChange() {
    _count->text = std::to_string(Count());
    _minus->interactable = _slider->value > _slider->minimum;
    _plus->interactable = _slider->value < _slider->maximum;
    onChanged(Count());
}
