#include "game/rooms/service/room_stream.h"

#include <cfloat>
#include <climits>
#include <cmath>

#include "engine/base/json.h"

namespace {

std::optional<int> WholeNumber(const Json& json) {
    const double number = json.Number(0.5);
    if (number != std::trunc(number) || number < INT_MIN || number > INT_MAX) return {};
    return static_cast<int>(number);
}

std::optional<RoomStream::Value> ValueOf(const Json& json) {
    if (json.IsText()) return std::string(json.Text());
    if (json.IsNumber()) return WholeNumber(json);
    if (json.Bool(false) == json.Bool(true)) return json.Bool();
    const std::vector<Json> items = json.Items();
    if (items.size() != 1 || !items[0].IsNumber() || std::abs(items[0].Number()) > FLT_MAX) return {};
    return static_cast<float>(items[0].Number());
}

}  // namespace

std::string RoomStream::Encode(int sequence) const {
    JsonWriter writer;
    writer.BeginList();
    writer.Int(sequence);
    for (const Value& value : values) {
        if (const float* number = std::get_if<float>(&value))
            writer.Value(std::vector{*number});
        else
            std::visit([&](const auto& plain) { writer.Value(plain); }, value);
    }
    writer.EndList();
    return writer.Take();
}

std::optional<RoomStream> RoomStream::Decode(std::string_view text, int& sequence) {
    JsonText json;
    if (!json.Parse(text)) return {};
    const std::vector<Json> items = json.Root().Items();
    const std::optional<int> number = items.empty() ? std::nullopt : WholeNumber(items[0]);
    if (!number) return {};
    sequence = *number;
    RoomStream stream;
    for (size_t i = 1; i < items.size(); i++) {
        std::optional<Value> value = ValueOf(items[i]);
        if (!value) break;
        stream.Write(*std::move(value));
    }
    return stream;
}
