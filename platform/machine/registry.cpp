/*
 * Keeps registry keys as a tree and shares them with other sessions through a text file. Callers
 * see and change root_, while saved_ and stored_ remember what it started from and what the file
 * holds. takeChanges() finds what differs between saved_ and root_ and carries it into another
 * tree, which is how takeStored() and save() join the work of both sides. Since these may replace
 * what is in root_, a pointer from find() or operator[] must not be kept across them; handles hold
 * paths instead.
 */
#include "platform/machine/registry.h"

#include <algorithm>
#include <cstring>
#include <iomanip>
#include <sstream>

#include "platform/machine/file_turn.h"
#include "strings/hex.h"

namespace {

// Visits the names between the separators of a path; answers whether all visits did.
template <typename Visit>
bool eachName(std::wstring_view path, Visit visit) {
  while (!path.empty()) {
    const std::wstring_view name = path.substr(0, path.find(L'\\'));
    // The last name has no separator behind it, so its size plus 1 would go past the end. Empty
    // names are skipped, and an empty path visits nothing, which makes it stand for the root.
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    if (!name.empty() && !visit(name)) return false;
  }
  return true;
}

template <typename Key>
Key* findBelow(Key& root, std::wstring_view path) {
  Key* key = &root;
  const bool found = eachName(path, [&](std::wstring_view name) {
    const auto below = key->keys.find(name);
    if (below == key->keys.end()) return false;
    key = &below->second;
    return true;
  });
  return found ? key : nullptr;
}

RegistryKey& makeBelow(RegistryKey& root, std::wstring_view path) {
  RegistryKey* key = &root;
  eachName(path, [&](std::wstring_view name) {
    key = &key->keys[std::wstring(name)];
    return true;
  });
  return *key;
}

// A line for each key and, after it, for each of its values.
void print(std::ostream& out, const RegistryKey& key, const std::wstring& path) {
  // The values come right behind their key, since load() gives each value to the last key it has
  // read.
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
  // A stored text may lack its terminator or go on behind it: the first null ends it, or else all
  // of it counts.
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
  // At most 511 separators, which makes 512 names. Whoever makes keys has to ask first, for
  // print() and takeChanges() call themselves once for each level.
  return std::count(path.begin(), path.end(), L'\\') < kMostLevels;
}

RegistryKey* Registry::find(std::wstring_view path) { return findBelow(root_, path); }
RegistryKey& Registry::operator[](std::wstring_view path) { return makeBelow(root_, path); }

bool Registry::refuses(std::wstring_view path) const {
  // The character behind the prefix decides: when A\B is refused, so is a\b\C, but not A\BC.
  for (const std::wstring& refused : refused_)
    if (text::equalNoCase(path.substr(0, refused.size()), refused) &&
        (path.size() <= refused.size() || path[refused.size()] == L'\\'))
      return true;
  return false;
}

HKEY Registry::open(const OpenKey& key) {
  // Counts from 1, so the first handle isn't null. It stands for a path and not for a key, so the
  // key may be deleted or replaced while the handle is open.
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

// Repeats in one tree what has happened between before and now, and leaves alone what hasn't
// changed. Where the other tree has changed the same value, the one from now wins.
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
    // Names are found without regard to case, so operator[] would keep the old spelling. The node
    // is taken out because the key of a map can't be changed in place.
    if (earlier != before.keys.end() && earlier->first != name)
      if (auto respelled = into.keys.extract(name)) {
        respelled.key() = name;
        into.keys.insert(std::move(respelled));
      }
    // Others have deleted this key. If it is unchanged here it stays deleted; if it has changed it
    // comes back whole.
    const bool isGone = earlier != before.keys.end() && !into.keys.contains(name);
    if (isGone && !(earlier->second == key))
      into.keys[name] = key;  // who still works with it needs all of it
    else if (earlier == before.keys.end())
      takeChanges({}, key, into.keys[name]);
    else if (!(earlier->second == key))
      takeChanges(earlier->second, key, into.keys[name]);
  }
}

// Gives a key the contents that it has elsewhere. Where keys above it are missing, all of those come along.
void bringKey(std::wstring_view path, const RegistryKey& from, RegistryKey& into) {
  // For A\B\C with only A present, end stops behind B, and A\B comes along with all that lies
  // below it. When every key above is there, end becomes npos and only the last key is brought.
  std::size_t end = path.find(L'\\');
  while (end != path.npos && findBelow(into, path.substr(0, end))) end = path.find(L'\\', end + 1);
  const std::wstring_view brought = path.substr(0, end);
  const RegistryKey* key = findBelow(from, brought);
  if (key || findBelow(into, brought)) makeBelow(into, brought) = key ? *key : RegistryKey();
}

}  // namespace

std::string Registry::toText() const {
  std::ostringstream out;
  print(out, root_, L"");
  return out.str();
}

void Registry::putOnTopOfStored() {
  RegistryKey base = stored_;
  // The kept key comes from saved_ first, and its shared part is then laid over it from stored_.
  // When the kept key has been deleted there, nothing is taken over it.
  if (!kept_.empty()) bringKey(kept_, saved_, base);
  if (findBelow(stored_, kept_)) bringKey(shared_, stored_, base);
  RegistryKey now = base;
  // The changes are found against the old saved_, which may therefore be replaced only afterwards.
  takeChanges(saved_, root_, now);
  saved_ = std::move(base);
  root_ = std::move(now);
}

void Registry::takeStored(Files& files, std::wstring_view path) {
  if (file_.empty()) file_ = files.real(path);
  Registry there;
  if (FileStamp::of(file_) == stamp_ || there.load(files, path) != FileStatus::Ok) return;
  stamp_ = there.stamp_;
  stored_ = std::move(there.stored_);
  putOnTopOfStored();
}

void Registry::keep(std::wstring_view path, std::wstring_view sharedPart) {
  // Cleared first, or a key that was kept before would come from saved_ again and not as it is
  // stored now.
  kept_.clear();
  putOnTopOfStored();
  kept_ = path;
  shared_ = kept_ + L"\\" + std::wstring(sharedPart);
}

std::optional<RegistryKey> Registry::joined(std::wstring_view path) const {
  RegistryKey all = stored_;
  takeChanges(saved_, root_, all);
  RegistryKey* key = findBelow(all, path);
  return key ? std::optional(std::move(*key)) : std::nullopt;
}

FileStatus Registry::save(Files& files, std::wstring_view path) {
  const FileTurn turn(files.real(path));
  takeStored(files, path);
  Registry joined;
  // Starts from stored_ and not from root_, which may hold a kept key in an older state and would
  // undo what others have stored.
  joined.root_ = stored_;
  takeChanges(saved_, root_, joined.root_);
  const FileStatus status = files.replace(path, joined.toText());
  if (status != FileStatus::Ok) return status;
  stamp_ = FileStamp::of(files.real(path));
  stored_ = std::move(joined.root_);
  saved_ = root_;
  return status;
}

FileStatus Registry::load(Files& files, std::wstring_view path) {
  std::string contents;
  // Set before anything can fail, so later changes are measured against the present contents even
  // when the file can't be read.
  saved_ = stored_ = root_;
  // Taken before the reading, so that a change to the file meanwhile leaves the stamps different
  // and it is read again.
  const FileStamp stamp = FileStamp::of(files.real(path));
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
  // The loop also ends where it can't read on; only the end of the contents counts as success, and
  // until then root_ is untouched.
  if (!in.eof()) return FileStatus::Failed;
  root_ = std::move(read.root_);
  saved_ = stored_ = root_;
  stamp_ = stamp;
  return FileStatus::Ok;
}
