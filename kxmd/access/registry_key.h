#pragma once

#include <optional>

#include "kxbase/string.h"
#include "win/registry.h"

// A key in the current user's part of the registry. One that can't be had has no values and takes none.
class UserRegistryKey {
 public:
  enum Use { ForRead, ForWrite };  // for writing it is made where there is none

  UserRegistryKey(const KxString& path, Use use);
  ~UserRegistryKey();
  UserRegistryKey(const UserRegistryKey&) = delete;
  UserRegistryKey& operator=(const UserRegistryKey&) = delete;

  std::optional<DWORD> number(const wchar_t* name) const;
  void setNumber(const wchar_t* name, DWORD value);

 private:
  HKEY key_ = nullptr;
};

// Where the current profile keeps what a dialog remembers.
KxString dialogSettingsPath(const wchar_t* dialog);
