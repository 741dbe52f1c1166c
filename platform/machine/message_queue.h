#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <mutex>
#include <optional>
#include <thread>

#include "win/messages.h"

// Posted messages, and those that other threads send. Every thread may put messages in; the main one takes
// them out.
class MessageQueue {
 public:
  bool isOwnThread() const { return std::this_thread::get_id() == ownThread_; }

  void post(const MSG& message);
  // Waits until the main thread has handled the message, and answers what that gave.
  LRESULT send(const MSG& message);
  // Handles what other threads have sent.
  void answerSent();

  // The first message that fits.
  std::optional<MSG> take(const std::function<bool(const MSG&)>& fits, bool remove);

  // Waits for a message as long as the condition holds, but not for ever. Answers whether one came.
  bool await(const std::function<bool()>& isWorthIt);
  // Has a wait look at its condition again.
  void wake();
  // Nobody answers any more.
  void close();

  std::chrono::milliseconds patience{10'000};  // of a wait for a message

 private:
  struct Sent {
    MSG message;
    std::promise<LRESULT> answer = {};
  };

  const std::thread::id ownThread_ = std::this_thread::get_id();
  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<MSG> posted_;
  std::deque<Sent> sent_;
  bool isClosed_ = false;
};
