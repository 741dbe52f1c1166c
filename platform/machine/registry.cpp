#include "platform/machine/registry.h"

#include <algorithm>
#include <cstring>
#include <iomanip>
#include <sstream>

#include "strings/hex.h"

namespace {

// Visits the names between the separators of a path; answers whether all visits did.
template <typename Visit>
bool eachName(std::wstring_view path, Visit visit) {
  while (!path.empty()) {
    const std::wstring_view name = path.substr(0, path.find(L'\\'));
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    if (!name.empty() && !visit(name)) return false;
  }
  return true;
}

// A line for each key and, after it, for each of its values.
void print(std::ostream& out, const RegistryKey& key, const std::wstring& path) {
  out << "key " << std::quoted(text::toUtf8(path)) << "\n";
  for (const auto& [name, value] : key.values)
    out << "value " << std::quoted(text::toUtf8(name)) << " " << value.type << " "
        << std::quoted(text::toHex(value.bytes)) << "\n";
  for (const auto& [name, below] : key.keys) print(out, below, path.empty() ? name : path + L"\\" + name);
}

}  // namespace

RegistryValue RegistryValue::ofNumber(DWORD number) {
  return {REG_DWORD, std::string(reinterpret_cast<const char*>(&number), sizeof number)};
}

RegistryValue RegistryValue::ofText(std::wstring_view text) {
  const std::wstring terminated(text);
  return {REG_SZ, std::string(reinterpret_cast<const char*>(terminated.c_str()),
                              (terminated.size() + 1) * sizeof(wchar_t))};
}

std::optional<DWORD> RegistryValue::number() const {
  DWORD number = 0;
  if (type != REG_DWORD || bytes.size() != sizeof number) return std::nullopt;
  std::memcpy(&number, bytes.data(), sizeof number);
  return number;
}

std::optional<std::wstring> RegistryValue::text() const {
  if (type != REG_SZ) return std::nullopt;
  std::wstring text(bytes.size() / sizeof(wchar_t), L'\0');
  std::memcpy(text.data(), bytes.data(), text.size() * sizeof(wchar_t));
  return text.substr(0, text.find(L'\0'));
}

Registry::Registry() {
  (*this)[L"HKEY_LOCAL_MACHINE\\Software\\Microsoft\\Windows NT\\CurrentVersion"].values[L"ProductName"] =
      RegistryValue::ofText(L"Windows 11 Pro");
  RegistryValue favourites = RegistryValue::ofText(L"%USERPROFILE%\\Favorites");
  favourites.type = REG_EXPAND_SZ;
  (*this)[L"HKEY_CURRENT_USER\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders"]
      .values[L"Favorites"] = favourites;
}

bool Registry::allows(std::wstring_view path) {
  constexpr auto kMostLevels = 512;
  return std::count(path.begin(), path.end(), L'\\') < kMostLevels;
}

RegistryKey* Registry::find(std::wstring_view path) {
  RegistryKey* key = &root_;
  const bool found = eachName(path, [&](std::wstring_view name) {
    const auto below = key->keys.find(name);
    if (below == key->keys.end()) return false;
    key = &below->second;
    return true;
  });
  return found ? key : nullptr;
}

RegistryKey& Registry::operator[](std::wstring_view path) {
  RegistryKey* key = &root_;
  eachName(path, [&](std::wstring_view name) {
    key = &key->keys[std::wstring(name)];
    return true;
  });
  return *key;
}

bool Registry::refuses(std::wstring_view path) const {
  for (const std::wstring& refused : refused_)
    if (text::equalNoCase(path.substr(0, refused.size()), refused) &&
        (path.size() <= refused.size() || path[refused.size()] == L'\\'))
      return true;
  return false;
}

HKEY Registry::open(const OpenKey& key) {
  const HKEY handle = reinterpret_cast<HKEY>(++lastHandle_);
  open_.emplace(handle, key);
  return handle;
}

const Registry::OpenKey* Registry::opened(HKEY key) const {
  static const OpenKey user{L"HKEY_CURRENT_USER", KEY_ALL_ACCESS};
  static const OpenKey machine{L"HKEY_LOCAL_MACHINE", KEY_ALL_ACCESS};
  if (key == HKEY_CURRENT_USER) return &user;
  if (key == HKEY_LOCAL_MACHINE) return &machine;
  const auto found = open_.find(key);
  return found == open_.end() ? nullptr : &found->second;
}

namespace {

void takeChanges(const RegistryKey& before, const RegistryKey& now, RegistryKey& into) {
  for (const auto& [name, value] : before.values)
    if (!now.values.contains(name)) into.values.erase(name);
  for (const auto& [name, value] : now.values) {
    const auto earlier = before.values.find(name);
    if (earlier == before.values.end() || earlier->second != value) into.values[name] = value;
  }
  for (const auto& [name, key] : before.keys)
    if (!now.keys.contains(name)) into.keys.erase(name);
  for (const auto& [name, key] : now.keys) {
    const auto earlier = before.keys.find(name);
    const bool isGone = earlier != before.keys.end() && !into.keys.contains(name);
    if (isGone && !(earlier->second == key))
      into.keys[name] = key;  // who still works with it needs all of it
    else if (earlier == before.keys.end())
      takeChanges({}, key, into.keys[name]);
    else if (!(earlier->second == key))
      takeChanges(earlier->second, key, into.keys[name]);
  }
}

}  // namespace

std::string Registry::toText() const {
  std::ostringstream out;
  print(out, root_, L"");
  return out.str();
}

FileStatus Registry::save(Files& files, std::wstring_view path) {
  Registry there;
  if (there.load(files, path) == FileStatus::Ok)
    takeChanges(saved_, root_, there.root_);
  else
    there.root_ = root_;
  const FileStatus status = files.replace(path, there.toText());
  if (status == FileStatus::Ok) saved_ = root_;
  return status;
}

FileStatus Registry::load(Files& files, std::wstring_view path) {
  std::string contents;
  saved_ = root_;
  if (const FileStatus status = files.read(path, contents); status != FileStatus::Ok) return status;
  if (!contents.ends_with('\n')) return FileStatus::Failed;  // its end is missing
  std::istringstream in(contents);
  Registry read;
  RegistryKey* key = &read.root_;
  for (std::string kind, name; in >> kind >> std::quoted(name);) {
    if (kind == "key") {
      const std::wstring below = text::fromUtf8(name);
      if (!allows(below)) return FileStatus::Failed;
      key = &read[below];
      continue;
    }
    RegistryValue value;
    std::string hex;
    if (!(in >> value.type >> std::quoted(hex))) return FileStatus::Failed;
    const auto bytes = text::fromHex(hex);
    if (!bytes) return FileStatus::Failed;
    value.bytes = *bytes;
    key->values[text::fromUtf8(name)] = value;
  }
  if (!in.eof()) return FileStatus::Failed;
  root_ = std::move(read.root_);
  saved_ = root_;
  return FileStatus::Ok;
}
