#include "engine/net/line.h"

#include "engine/net/memory_broker.h"
#include "engine/net/mqtt_line.h"

std::unique_ptr<Line> Line::Open(LineOptions options) {
    if (options.url.starts_with(MemoryBroker::scheme)) return MemoryBroker::Open(std::move(options));
    return std::make_unique<MqttLine>(std::move(options));
}

bool TopicMatches(std::string_view filter, std::string_view topic) {
    for (;;) {
        if (filter == "#") return true;
        const size_t filterEnd = filter.find('/'), topicEnd = topic.find('/');
        const std::string_view level = filter.substr(0, filterEnd);
        if (level != "+" && level != topic.substr(0, topicEnd)) return false;
        if (filterEnd == filter.npos) return topicEnd == topic.npos;
        filter.remove_prefix(filterEnd + 1);
        if (topicEnd == topic.npos) return filter == "#";
        topic.remove_prefix(topicEnd + 1);
    }
}
