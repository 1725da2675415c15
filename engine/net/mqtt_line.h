// A connection to a real broker, through libmosquitto. Looking up the host and connecting may take long, so a thread
// does that; everything else happens in the owner's calls. Made by `Line::Open`.
#pragma once

#include "engine/net/line.h"

class MqttLine : public Line {
  public:
    explicit MqttLine(LineOptions options) : options_(std::move(options)) {}

    std::vector<LineEvent> Poll(double now) override;
    int Socket() const override;
    void Subscribe(const std::string& filter) override;
    void Unsubscribe(const std::string& filter) override;
    void Publish(const std::string& topic, std::string_view payload, bool retain) override;
    void Close() override;

  private:
    struct Link;  // one attempt to connect, and the connection that it becomes

    bool IsUp() const;

    const LineOptions options_;
    std::shared_ptr<Link> link_;
    double nextTry_ = 0;
    bool wasUp_ = false, isClosed_ = false;
};
