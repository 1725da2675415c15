#include "game/data/common_data.h"

void CommonData::UpdateHeader(const CommonResponse& newer) {
    for (const Field& field : CommonResponse::Type().fields) {
        const std::string& text = *static_cast<const std::string*>(field.In(&newer));
        if (!text.empty()) *static_cast<std::string*>(field.In(&_header)) = text;
    }
}

void CommonResponse::AfterRead() { CommonData::UpdateHeader(*this); }
