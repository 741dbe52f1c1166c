#pragma once

#include <string>

#include "platform/machine/ledger.h"
#include "win/types.h"

class Host;

// A library that the host has loaded. It is initialised here, and unloaded and freed at the end. One that
// refuses is told with a std::runtime_error.
class LoadedModule {
 public:
  enum class Of { Host, User };
  LoadedModule(Host& host, const std::string& path, Of owner = Of::Host);
  // What the library leaves behind is a fault.
  ~LoadedModule();
  LoadedModule(const LoadedModule&) = delete;
  LoadedModule& operator=(const LoadedModule&) = delete;

  // Sends a message to the library's entry function.
  int send(int message) { return entry_(message, nullptr); }
  // Answers why the library can't go: its command runs, or others still call what it has registered. It then
  // works on as before.
  std::wstring unload();
  void* symbol(const char* name) const;

 private:
  using Attach = BOOL (*)(HINSTANCE, DWORD, void*);
  using Entry = int (*)(int, void*);

  void free();
  void openAccount(const Ledger::Counts& before);
  void giveBackAccount();

  Host& host_;
  const std::wstring name_;
  const Ledger::Counts before_;
  void* library_;
  Attach attach_ = nullptr;
  Entry entry_ = nullptr;
  // What a user's library has taken isn't counted among what others hold, so that it can be loaded and go
  // while they take and give.
  Ledger::Counts account_;
  Ledger::Program* program_ = nullptr;  // none for the host's own
};
