#pragma once

#include <functional>
#include <stop_token>

#include "win/threads.h"

// Work beside the main thread. Nothing of it is left when its owner lets it go.
class Worker {
 public:
  // Has to return soon once it is asked to stop, and must never wait for the main thread.
  using Work = std::function<void(const std::stop_token&)>;

  Worker() = default;
  ~Worker() { stop(); }
  Worker(const Worker&) = delete;
  Worker& operator=(const Worker&) = delete;

  // Answers false when there is no thread to be had.
  bool start(Work work, int priority = THREAD_PRIORITY_NORMAL);
  // Returns when the work has ended.
  void stop();
  bool isRunning() const;

 private:
  static DWORD run(void* worker);

  Work work_;
  std::stop_source stop_;
  HANDLE thread_ = nullptr;
};
