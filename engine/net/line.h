// A line to a message broker (MQTT 5): messages go out under topics, and come in for the filters that were subscribed,
// in the order in which the broker took them. Around a drop of the line one may come twice, and one that was on its way
// out may be lost. No call waits for the network; the owner polls. A line that is given far more than the broker
// takes goes down, and begins a new session.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct LineOptions {
    std::string url;  // "mqtt://HOST:PORT", or that of a MemoryBroker
    std::string clientId;
    std::string user, password;
    // What the broker publishes once the line has been down for `willDelay` without having been closed, unless
    // another with its id has come by then.
    std::string willTopic, will;
    int willDelay = 10;
    int keepAlive = 5;        // after half as long again in silence the broker takes the line for down
    int sessionSeconds = 30;  // so long it keeps the subscriptions and messages of a line that is down
};

struct LineEvent {
    enum Kind {
        Up,       // first, and after each Down; to subscribe again is always right
        Down,     // lost, or not reached; the line tries again every second
        Refused,  // the broker does not take the login; the line tries again as well
        Message
    };
    Kind kind = Message;
    std::string topic, payload;
    bool isRetained = false;  // Message: it was kept from before the subscription
    bool isResumed = false;   // Up: the broker still knew the line, so nothing was missed
};

class Line {
  public:
    static constexpr size_t largestPayload = 1 << 20;  // larger messages are dropped
    static constexpr int mostUnconfirmed = 1000;       // messages on their way to a line
    static constexpr int retainSeconds = 3600;
    static constexpr double retrySeconds = 1;

    // Never none: a senseless address gives a line that stays down.
    static std::unique_ptr<Line> Open(LineOptions options);
    virtual ~Line() = default;  // without Close, the broker sees a crash

    // All that has happened since the last call. `now` is in seconds, on any clock that only goes forward.
    virtual std::vector<LineEvent> Poll(double now) = 0;
    // The descriptor that becomes readable when there is something to poll, for loops that sleep; -1 without one.
    virtual int Socket() const { return -1; }

    // These do nothing while the line is down.
    virtual void Subscribe(const std::string& filter) = 0;  // brings the retained messages, each time
    virtual void Unsubscribe(const std::string& filter) = 0;
    // A retained message replaces the topic's last one; an empty one removes it.
    virtual void Publish(const std::string& topic, std::string_view payload, bool retain = false) = 0;

    // Ends the session for good, without the will.
    virtual void Close() = 0;
};

// In a filter "+" stands for one level of the topic, and a last "#" for all that remain.
bool TopicMatches(std::string_view filter, std::string_view topic);
