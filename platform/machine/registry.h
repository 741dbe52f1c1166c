#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/machine/files.h"
#include "strings/characters.h"
#include "win/registry.h"

struct RegistryValue {
  DWORD type = REG_BINARY;
  std::string bytes;

  static RegistryValue ofNumber(DWORD number);
  static RegistryValue ofText(std::wstring_view text);
  // None when the value is of another type.
  std::optional<DWORD> number() const;
  std::optional<std::wstring> text() const;
  friend bool operator==(const RegistryValue&, const RegistryValue&) = default;
};

struct RegistryKey {
  std::map<std::wstring, RegistryValue, text::LessNoCase> values;
  std::map<std::wstring, RegistryKey, text::LessNoCase> keys;
};

// The settings of the machine and its user. A path starts with the root's name: "HKEY_CURRENT_USER\Software".
class Registry {
 public:
  Registry();

  struct OpenKey {
    std::wstring path;
    REGSAM access;
  };

  // Whether a key may lie that deep.
  static bool allows(std::wstring_view path);
  RegistryKey* find(std::wstring_view path);
  // Makes what is missing.
  RegistryKey& operator[](std::wstring_view path);

  // Keys at and below the path can't be opened from now on.
  void refuse(std::wstring_view path) { refused_.emplace_back(path); }
  bool refuses(std::wstring_view path) const;

  HKEY open(const OpenKey& key);
  bool close(HKEY key) { return open_.erase(key) != 0; }
  const OpenKey* opened(HKEY key) const;

  FileStatus save(Files& files, std::wstring_view path) const;
  // Leaves everything as it is when the file can't be read.
  FileStatus load(Files& files, std::wstring_view path);

 private:
  RegistryKey root_;
  std::vector<std::wstring> refused_;
  std::map<HKEY, OpenKey> open_;
  std::uintptr_t lastHandle_ = 0;
};
