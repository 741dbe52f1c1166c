#pragma once

#include <stop_token>

#include "win/types.h"

using LPTHREAD_START_ROUTINE = DWORD (*)(void* data);

// Work beside the main thread. It may post and send messages, use files, the Internet and the time; all else
// belongs to the main thread.
HANDLE CreateThread(LPTHREAD_START_ROUTINE work, void* data);

constexpr int THREAD_PRIORITY_NORMAL = 0;
constexpr int THREAD_PRIORITY_IDLE = -15;
BOOL SetThreadPriority(HANDLE thread, int priority);

constexpr DWORD INFINITE = 0xFFFFFFFF;
constexpr DWORD WAIT_OBJECT_0 = 0;
constexpr DWORD WAIT_TIMEOUT = 258;
constexpr DWORD WAIT_FAILED = 0xFFFFFFFF;
// Until the thread has ended; the milliseconds are real ones.
DWORD WaitForSingleObject(HANDLE thread, DWORD milliseconds);
// The thread goes on.
BOOL CloseHandle(HANDLE thread);

// Has a worker sleep. Answers at once, with true, when it is asked to stop.
bool SleepUntilStopped(const std::stop_token& stop, DWORD milliseconds);
