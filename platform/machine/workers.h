#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <thread>
#include <vector>

#include "platform/machine/clock.h"
#include "platform/machine/message_queue.h"
#include "win/threads.h"

// The threads beside the main one.
class Workers {
 public:
  Workers(MessageQueue& messages, Clock& clock) : messages_(messages), clock_(clock) {}

  HANDLE start(LPTHREAD_START_ROUTINE work, void* data);
  bool isKnown(HANDLE thread) const { return workers_.contains(thread); }
  // Answers whether the thread has ended within the real time.
  bool await(HANDLE thread, DWORD milliseconds);
  void forget(HANDLE thread);
  bool sleep(const std::stop_token& stop, DWORD milliseconds);

  // Waits until all have ended.
  void join();

  // Whether one does anything but sleep.
  bool areBusy() const { return running_ > clock_.sleeping(); }

 private:
  struct Worker {
    std::thread thread;
    std::atomic<bool> hasEnded = false;
  };

  MessageQueue& messages_;
  Clock& clock_;
  std::atomic<int> running_ = 0;
  std::uintptr_t lastHandle_ = 0;
  std::map<HANDLE, std::unique_ptr<Worker>> workers_;
  std::vector<std::unique_ptr<Worker>> forgotten_;
};
