#pragma once

#include <string>

#include "platform/machine/ledger.h"
#include "win/types.h"

class Host;

// A library that the host has loaded. It is initialised here, and unloaded and freed at the end.
class LoadedModule {
 public:
  LoadedModule(Host& host, const std::string& path);
  ~LoadedModule();
  LoadedModule(const LoadedModule&) = delete;
  LoadedModule& operator=(const LoadedModule&) = delete;

  // Sends a message to the library's entry function.
  int send(int message) { return entry_(message, nullptr); }
  void* symbol(const char* name) const;

 private:
  using Attach = BOOL (*)(HINSTANCE, DWORD, void*);
  using Entry = int (*)(int, void*);

  Host& host_;
  const std::wstring name_;
  const Ledger::Counts before_;
  void* library_;
  Attach attach_ = nullptr;
  Entry entry_ = nullptr;
};
