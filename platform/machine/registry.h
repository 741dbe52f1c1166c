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

  friend bool operator==(const RegistryKey& a, const RegistryKey& b) {
    return a.values == b.values && a.keys == b.keys;
  }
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

  // Whether something has changed since it was read or saved.
  bool isModified() const { return !(root_ == saved_); }
  // As a file has it.
  std::string toText() const;
  // Other sessions may have saved theirs meanwhile: only what has changed here takes its place there.
  FileStatus save(Files& files, std::wstring_view path);
  // Leaves everything as it is when the file can't be read.
  FileStatus load(Files& files, std::wstring_view path);

 private:
  RegistryKey root_;
  RegistryKey saved_;  // what it was when it was read or saved last
  std::vector<std::wstring> refused_;
  std::map<HKEY, OpenKey> open_;
  std::uintptr_t lastHandle_ = 0;
};
