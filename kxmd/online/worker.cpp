#include "online/worker.h"

#include <utility>

bool Worker::start(Work work, int priority) {
  stop();
  work_ = std::move(work);
  stop_ = std::stop_source();
  thread_ = CreateThread(run, this);
  if (thread_) SetThreadPriority(thread_, priority);
  return thread_ != nullptr;
}

void Worker::stop() {
  if (!thread_) return;
  stop_.request_stop();
  WaitForSingleObject(thread_, INFINITE);
  CloseHandle(std::exchange(thread_, nullptr));
}

bool Worker::isRunning() const { return thread_ && WaitForSingleObject(thread_, 0) == WAIT_TIMEOUT; }

// An exception that left the thread would end the application, with all that isn't saved.
DWORD Worker::run(void* worker) {
  const Worker& self = *static_cast<const Worker*>(worker);
  try {
    self.work_(self.stop_.get_token());
  } catch (...) {
  }
  return 0;
}
