#include "platform/machine/workers.h"

#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kThread = L"thread handle";
}

void Workers::join() {
  for (std::thread& thread : threads_) thread.join();
  threads_.clear();
}

HANDLE Workers::start(LPTHREAD_START_ROUTINE work, void* data) {
  std::packaged_task<void()> task([=] { work(data); });
  const HANDLE handle = reinterpret_cast<HANDLE>(threads_.size() + 1);
  ends_[handle] = task.get_future();
  ++running_;
  threads_.emplace_back([this, task = std::move(task)]() mutable {
    task();
    --running_;
    messages_.wake();
  });
  Machine::current().ledger.take(kThread);
  return handle;
}

std::future<void>* Workers::find(HANDLE thread) {
  const auto found = ends_.find(thread);
  return found == ends_.end() ? nullptr : &found->second;
}

void Workers::forget(HANDLE thread) {
  if (ends_.erase(thread)) Machine::current().ledger.give(kThread);
}

HANDLE CreateThread(LPTHREAD_START_ROUTINE work, void* data) {
  return Machine::current().workers.start(work, data);
}

DWORD WaitForSingleObject(HANDLE thread, DWORD milliseconds) {
  const std::future<void>* end = Machine::current().workers.find(thread);
  if (!end) return WAIT_FAILED;
  if (milliseconds == INFINITE) return end->wait(), WAIT_OBJECT_0;
  return end->wait_for(std::chrono::milliseconds(milliseconds)) == std::future_status::ready ? WAIT_OBJECT_0
                                                                                             : WAIT_TIMEOUT;
}

BOOL CloseHandle(HANDLE thread) {
  Workers& workers = Machine::current().workers;
  const bool isKnown = workers.find(thread);
  workers.forget(thread);
  return isKnown;
}
