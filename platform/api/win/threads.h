#pragma once

#include "win/types.h"

using LPTHREAD_START_ROUTINE = DWORD (*)(void* data);

// Work beside the main thread. It may post and send messages; all else belongs to the main thread.
HANDLE CreateThread(LPTHREAD_START_ROUTINE work, void* data);

constexpr DWORD INFINITE = 0xFFFFFFFF;
constexpr DWORD WAIT_OBJECT_0 = 0;
constexpr DWORD WAIT_TIMEOUT = 258;
constexpr DWORD WAIT_FAILED = 0xFFFFFFFF;
// Until the thread has ended; the milliseconds are real ones.
DWORD WaitForSingleObject(HANDLE thread, DWORD milliseconds);
// The thread goes on.
BOOL CloseHandle(HANDLE thread);
