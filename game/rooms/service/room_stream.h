// One state of a networked object: values that its owner writes, and that its copies read in the same order.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

class RoomStream {
  public:
    using Value = std::variant<bool, int, float, std::string>;

    RoomStream() = default;
    RoomStream(std::initializer_list<Value> all) : values(all) {}

    std::vector<Value> values;
    // It was written before this client came, or while it was away: what it says of a moment, such as a chat
    // phrase, is over.
    bool isOld = false;

    void Write(Value value) { values.push_back(std::move(value)); }
    // False, and `value` stays, when the next one is missing or of another type. No later read succeeds then.
    template <class T>
    bool Read(T& value) {
        const T* next = read_ < values.size() ? std::get_if<T>(&values[read_]) : nullptr;
        read_ = next ? read_ + 1 : values.size();
        if (next) value = *next;
        return next;
    }

    // A JSON list: the sequence number, then the values, a float inside a list of its own.
    std::string Encode(int sequence) const;
    // The values end before the first that is none of the four. Nothing for a text without a sequence number.
    static std::optional<RoomStream> Decode(std::string_view text, int& sequence);

  private:
    size_t read_ = 0;
};
