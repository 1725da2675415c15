// Requests to web servers, any number side by side and without a thread of ours. The frame calls `Http::Poll` once:
// only there do requests become done.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

using HttpHeaders = std::map<std::string, std::string, std::less<>>;

// Whether a request may arrive twice: one that went out over a kept connection, which then closes without an answer, goes
// out again. `Once` takes a connection of its own.
enum class Arrives { AtLeastOnce, Once };

// One request, sent when it is made and abandoned when it goes. With a body it is a POST, else a GET. Redirects are
// followed, with the body; a compressed body arrives as it was sent.
class HttpCall {
  public:
    explicit HttpCall(const std::string& url, const HttpHeaders& headers = {},
                      std::optional<std::string> body = {}, Arrives arrives = Arrives::AtLeastOnce);
    ~HttpCall();
    HttpCall(const HttpCall&) = delete;
    HttpCall& operator=(const HttpCall&) = delete;

    std::function<void()> then;  // runs once when all has arrived or failed; may destroy this call
    size_t largest = 32 << 20;   // an answer of more bytes fails

    bool IsDone() const { return done_; }
    float Progress() const;                        // 0 to 1; 0 until done where the server names no length
    size_t Received() const { return received_; }  // bytes, headers included
    // Connections that were kept open die unnoticed when the network changes. True when this call went out on one and
    // has heard nothing at all for some seconds; the caller says how long it has waited.
    bool SeemsDead(double waited) const;
    // For whoever met silence: after a change of network all connections are dead, and nothing tells. Calls from now on take
    // none that was open to this one.
    void ForgetConnections();

    // Once done: why it failed, be it the connection or a status of 400 and above; else empty.
    const std::string& Error() const { return error_; }
    int Status() const { return status_; }  // 0 without an answer
    bool IsTooLarge() const { return isTooLarge_; }
    // Names are upper case. "STATUS" holds the status line, of at least three words.
    const HttpHeaders& Headers() const { return headers_; }
    std::string_view Header(std::string_view name) const;  // in letters of either case; empty without one
    const std::string& Body() const { return body_; }
    std::string TakeBody() { return std::move(body_); }

  private:
    friend class Http;
    static size_t OnHeader(const char* line, size_t size, size_t count, void* call);
    static size_t OnBody(const char* bytes, size_t size, size_t count, void* call);
    bool Admit(size_t bytes);
    void Finish(int result);
    size_t ExpectedLength() const;  // of the body; 0 when unknown

    void* handle_ = nullptr;
    std::shared_ptr<void> connections_;
    void* sentHeaders_ = nullptr;
    std::string sentBody_;
    HttpHeaders headers_;
    std::string body_;
    std::string error_;
    int status_ = 0;
    size_t received_ = 0;
    bool isTooLarge_ = false;
    bool done_ = false;
};

class Http {
  public:
    // Moves bytes, then marks what has ended as done and runs each `then`.
    static void Poll();
    // Moves bytes for as long as the frame has nothing else to do. Nothing becomes done; returns early when
    // something is about to.
    static void Work(double seconds);
    static void WakeUp();  // from another thread, whose result is waited for too: ends `Work`
    static bool IsAnyUnderWay();

  private:
    static void MoveBytes();
};
