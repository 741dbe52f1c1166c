/*
 * Answers a few system calls from the machine's state: debug output goes to the call log, and
 * GUIDs come from a random device or, once a seed is given, from a sequence that repeats. One lock
 * guards that sequence.
 */
#include <mutex>
#include <optional>
#include <random>

#include "platform/machine/call_log.h"
#include "platform/machine/guids.h"
#include "platform/machine/machine.h"
#include "platform/strings/copy_text.h"
#include "win/debug.h"
#include "win/guid.h"
#include "win/program.h"

void OutputDebugStringW(LPCWSTR text) { Machine::current().calls.add(L"OutputDebugStringW", L"%s", text); }

namespace {
std::mutex repeatedLock;
std::optional<std::mt19937> repeated;
}  // namespace

void repeatGuids(unsigned seed) {
  const std::lock_guard lock(repeatedLock);
  repeated.emplace(seed);
}

// Of the kind that is made of random numbers.
LONG CoCreateGuid(GUID* guid) {
  const std::lock_guard lock(repeatedLock);
  std::random_device device;
  const auto random = [&] { return repeated ? static_cast<unsigned>((*repeated)()) : device(); };
  guid->Data1 = random();
  guid->Data2 = static_cast<WORD>(random());
  // The top four bits become 4, the version for random GUIDs: 0xABCD turns into 0x4BCD.
  guid->Data3 = static_cast<WORD>((random() & 0x0FFF) | 0x4000);
  for (BYTE& byte : guid->Data4) byte = static_cast<BYTE>(random());
  // The top two bits become binary 10, the variant: 0xFF turns into 0xBF.
  guid->Data4[0] = static_cast<BYTE>((guid->Data4[0] & 0x3F) | 0x80);
  return 0;
}

DWORD GetModuleFileNameW(HMODULE, LPWSTR buffer, DWORD size) {
  if (!buffer || size == 0) return 0;
  return static_cast<DWORD>(text::copyTo(buffer, size, Machine::current().program));
}
