#pragma once

#include <atomic>
#include <future>
#include <map>
#include <thread>

#include "platform/machine/message_queue.h"
#include "win/threads.h"

// The threads beside the main one.
class Workers {
 public:
  explicit Workers(MessageQueue& messages) : messages_(messages) {}

  HANDLE start(LPTHREAD_START_ROUTINE work, void* data);
  // None when there is no such thread.
  std::future<void>* find(HANDLE thread);
  void forget(HANDLE thread);

  // Waits until all have ended.
  void join();

  bool areRunning() const { return running_ > 0; }

 private:
  MessageQueue& messages_;
  std::atomic<int> running_ = 0;
  std::map<HANDLE, std::future<void>> ends_;
  std::vector<std::thread> threads_;
};
