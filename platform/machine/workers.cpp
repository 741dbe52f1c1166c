/*
 * Runs the program's threads as real ones and keeps them by handle. start launches a thread, await
 * waits for it, and forget gives up its handle without stopping it; join collects those that are
 * left, including the forgotten. The functions of the system at the end look up the current
 * machine's Workers and pass their calls on. A thread that ends wakes the message queue.
 */
#include "platform/machine/workers.h"

#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/memory.h"

namespace {
constexpr const wchar_t* kThread = L"thread handle";
}

void Workers::join() {
  // await may have joined some of these already. The forgotten ones need no such test, as forget
  // only puts aside threads that can still be joined.
  for (auto& [handle, worker] : workers_)
    if (worker->thread.joinable()) worker->thread.join();
  for (const auto& worker : forgotten_) worker->thread.join();
  forgotten_.clear();
}

HANDLE Workers::start(LPTHREAD_START_ROUTINE work, void* data) {
  const HANDLE handle = reinterpret_cast<HANDLE>(++lastHandle_);
  // The worker has its own allocation, so the reference that the thread holds stays valid when
  // forget moves the pointer elsewhere.
  Worker& worker = *(workers_[handle] = std::make_unique<Worker>());
  // Counted before the thread starts, since a short one may count itself down at once.
  ++running_;
  worker.thread = std::thread([this, &worker, work, data] {
    work(data);
    // Set before the wake, so that whoever wakes up finds the thread ended.
    worker.hasEnded = true;
    --running_;
    messages_.wake();
  });
  Machine::current().ledger.take(kThread);
  return handle;
}

bool Workers::await(HANDLE thread, DWORD milliseconds) {
  constexpr std::chrono::milliseconds kStep{1};
  // Throws for an unknown handle; WaitForSingleObject asks isKnown first.
  Worker& worker = *workers_.at(thread);
  const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
  // INFINITE skips the polling and goes straight to the join. With 0 milliseconds, a thread still
  // at work gives false without a sleep.
  while (milliseconds != INFINITE && !worker.hasEnded) {
    if (std::chrono::steady_clock::now() >= end) return false;
    std::this_thread::sleep_for(kStep);
  }
  // A second wait for the same thread finds it joined and succeeds too.
  if (worker.thread.joinable()) worker.thread.join();
  return true;
}

void Workers::forget(HANDLE thread) {
  auto found = workers_.extract(thread);
  if (!found) return;
  // Destroying a std::thread that can still be joined ends the whole process, so it is put aside
  // for join.
  if (found.mapped()->thread.joinable()) forgotten_.push_back(std::move(found.mapped()));
  Machine::current().ledger.give(kThread);
}

bool Workers::sleep(const std::stop_token& stop, DWORD milliseconds) {
  return clock_.sleepAside(stop, milliseconds, [this] { messages_.wake(); });
}

HANDLE CreateThread(LPTHREAD_START_ROUTINE work, void* data) {
  return Machine::current().workers.start(work, data);
}

BOOL SetThreadPriority(HANDLE, int priority) {
  Machine::current().calls.add(L"SetThreadPriority", L"%d", priority);
  return TRUE;
}

DWORD WaitForSingleObject(HANDLE thread, DWORD milliseconds) {
  Workers& workers = Machine::current().workers;
  if (!workers.isKnown(thread)) return WAIT_FAILED;
  return workers.await(thread, milliseconds) ? WAIT_OBJECT_0 : WAIT_TIMEOUT;
}

BOOL CloseHandle(HANDLE thread) {
  if (Machine::current().memory.named.close(thread)) return TRUE;
  Workers& workers = Machine::current().workers;
  // Asked before forget, which removes the handle.
  const bool isKnown = workers.isKnown(thread);
  workers.forget(thread);
  return isKnown;
}

bool SleepUntilStopped(const std::stop_token& stop, DWORD milliseconds) {
  return Machine::current().workers.sleep(stop, milliseconds);
}
