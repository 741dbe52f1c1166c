#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/machine/file_stamp.h"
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

  // Whether something has changed here that isn't stored.
  bool isModified() const { return !(root_ == saved_); }
  // As a file has it.
  std::string toText() const;
  // Leaves everything as it is when the file can't be read.
  FileStatus load(Files& files, std::wstring_view path);
  // Takes in what other sessions have stored there since. What has changed here stays on top of it.
  void takeStored(Files& files, std::wstring_view path);
  // Stores what has changed here, beside what others have stored meanwhile.
  FileStatus save(Files& files, std::wstring_view path);

  // Takes the key as it is stored now. What others store there later, but for one part of it, isn't taken in
  // as long as it is kept, nor that they have deleted it.
  void keep(std::wstring_view path, std::wstring_view sharedPart);
  // A key as the next session would find it. None when there is no such key.
  std::optional<RegistryKey> joined(std::wstring_view path) const;

 private:
  void putOnTopOfStored();

  RegistryKey root_;
  RegistryKey saved_;           // the same without the changes that aren't stored
  RegistryKey stored_;          // what the file holds
  std::string file_;            // its path, found once since it is looked at with each step
  FileStamp stamp_;             // of that file
  std::wstring kept_, shared_;  // paths
  std::vector<std::wstring> refused_;
  std::map<HKEY, OpenKey> open_;
  std::uintptr_t lastHandle_ = 0;
};
