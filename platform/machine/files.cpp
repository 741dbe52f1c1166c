/*
 * Finds files on this machine by names in Windows or native spelling and works on them. parse
 * splits a name into a drive and clean parts, and real makes a path of them, looking for other
 * spellings where the exact one is missing. The questions and operations on the disk start from
 * real, while fullName leads back to the Windows spelling. Relative names depend on currentFolder,
 * and drive C on driveC_, which gets a fresh folder at its first use if none was set.
 */
#include "platform/machine/files.h"

#include <dirent.h>
#include <sys/stat.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>

#include "platform/strings/file_names.h"
#include "strings/characters.h"
#include "strings/composed.h"
#include "strings/format.h"

namespace fs = std::filesystem;

namespace {

bool isSeparator(wchar_t c) { return c == L'\\' || c == L'/'; }

// By its mode, since the administrator may write everywhere.
bool isProtected(const fs::path& file) {
  std::error_code error;
  const fs::file_status status = fs::status(file, error);
  // A file that doesn't exist is not a regular one and so counts as not protected.
  return fs::is_regular_file(status) && (status.permissions() & fs::perms::owner_write) == fs::perms::none;
}

// Whether a name on the disk is this one in any spelling. There may be thousands, most of them plain.
bool isSpelling(std::string_view own, std::wstring_view name) {
  const bool isOwnPlain = std::all_of(own.begin(), own.end(), [](unsigned char c) { return c < 0x80; });
  // Other than plain names may write one letter in several ways, so they are decoded and compared
  // as text. Plain ones are spared that cost.
  if (!isOwnPlain || !text::isPlain(name)) return text::readSame(text::fromFileName(own), name);
  return std::equal(own.begin(), own.end(), name.begin(), name.end(), [](char a, wchar_t b) {
    return text::toUpper(static_cast<wchar_t>(a)) == text::toUpper(b);
  });
}

struct ClosesFolder {
  void operator()(DIR* folder) const { closedir(folder); }
};

// The entry of this name in any spelling, or the name itself when there is none.
fs::path child(const fs::path& folder, const std::wstring& name) {
  // The exact spelling goes first, so that "Plan.dwg" and "plan.dwg" in one folder can each be
  // reached.
  const fs::path exact = folder / text::toFileName(name);
  std::error_code error;
  if (fs::exists(exact, error)) return exact;
  // A folder that can't be opened gives a null pointer; then the loop doesn't run, and the name
  // comes back as asked.
  const std::unique_ptr<DIR, ClosesFolder> all(opendir(folder.c_str()));
  while (const dirent* entry = all ? readdir(all.get()) : nullptr)
    if (isSpelling(entry->d_name, name)) return folder / entry->d_name;
  return exact;
}

}  // namespace

// Sorts the system's errors by what a caller can tell the user. What isn't listed, such as a full
// disk, counts as Failed.
FileStatus fileStatus(int error) {
  switch (error) {
    case 0:
      return FileStatus::Ok;
    case ENOENT:
    case ENOTDIR:
      return FileStatus::NotFound;
    case EACCES:
    case EPERM:
    case EROFS:
    case EISDIR:
    case EEXIST:
    case ENOTEMPTY:
      return FileStatus::NoAccess;
    default:
      return FileStatus::Failed;
  }
}

Files::~Files() {
  std::error_code ignored;
  if (ownsDriveC_) fs::remove_all(driveC_, ignored);
}

// Made canonical because fullName compares paths with it part by part. A folder that doesn't exist
// makes this throw.
void Files::setDriveC(const std::string& folder) { driveC_ = fs::canonical(folder); }

const std::string& Files::driveC() {
  if (driveC_.empty()) {
    // mkdtemp writes the final name over the X's, so it needs a string of its own that can be
    // changed.
    std::string name = (fs::temp_directory_path() / "drive-c-XXXXXX").native();
    if (!mkdtemp(name.data()))
      throw fs::filesystem_error("no folder for drive C", std::error_code(errno, std::generic_category()));
    driveC_ = fs::canonical(name);
    ownsDriveC_ = true;
  }
  return driveC_;
}

Files::Name Files::parse(std::wstring_view path) {
  Name name;
  // Empty names and network names keep the drive 0, for which real answers an empty path.
  if (path.empty() || path.starts_with(L"\\\\")) return name;
  // What follows the colon counts from the drive's root, with or without a separator: "C:x" is
  // "C:\x".
  if (path.size() >= 2 && path[1] == L':') {
    name.drive = text::toUpper(path[0]);
    path.remove_prefix(2);
  } else if (isSeparator(path[0])) {
    name.drive = L'Z';
  } else {
    // Begins with the parts of the current folder. That must not be a relative name itself, or
    // this would call itself without end.
    name = parse(currentFolder);
  }
  while (!path.empty()) {
    const auto end = std::find_if(path.begin(), path.end(), isSeparator);
    const std::wstring part(path.begin(), end);
    // Takes the separator off too, except behind the last part, where there is none.
    path.remove_prefix(std::min(path.size(), part.size() + 1));
    // At the root ".." has no effect: "C:\a\..\..\b" becomes "C:\b".
    if (part == L"..") {
      if (!name.parts.empty()) name.parts.pop_back();
    } else if (!part.empty() && part != L".") {
      name.parts.push_back(part);
    }
  }
  return name;
}

std::string Files::real(std::wstring_view path) {
  const Name name = parse(path);
  if (name.drive != L'C' && name.drive != L'Z') return {};
  const fs::path drive = name.drive == L'C' ? driveC() : "/";
  // The path as written is tried first, which spares reading folders. Only when it doesn't exist
  // is each part looked up in its folder in any spelling.
  fs::path exact = drive, at = drive;
  for (const std::wstring& part : name.parts) exact /= text::toFileName(part);
  std::error_code error;
  if (fs::exists(exact, error)) return exact;
  // Parts that aren't found stay as they were written, so a new file gets the spelling that was
  // asked for.
  for (const std::wstring& part : name.parts) at = child(at, part);
  return at;
}

std::wstring Files::shown(std::wstring_view path) {
  const std::wstring name = fullName(path), place = text::fromFileName(real(path));
  // Names on drive C get the real place in brackets. Others are shown by their place alone, or by
  // their name when they have none.
  return name.starts_with(L"C:") ? text::format(L"%s (%s)", name, place) : place.empty() ? name : place;
}

std::wstring Files::fullName(std::wstring_view path) {
  Name name = parse(path);
  if (!name.drive) return std::wstring(path);
  // A native path that leads into drive C's folder is named as a file of drive C, so both
  // spellings give one full name.
  if (name.drive == L'Z' && !driveC_.empty()) {
    const fs::path inside = fs::path(real(path)).lexically_relative(driveC_);
    // A relative path that begins with ".." leads out of drive C.
    if (!inside.empty() && *inside.begin() != "..") {
      const fs::path drive = driveC_;
      // The path's root counts as an element but is no part of the name, hence the 1 less. With
      // drive C at "/tmp/c" there are 3 elements, so 2 parts go, and "/tmp/c/x" becomes "C:\x".
      const auto above = std::distance(drive.begin(), drive.end()) - 1;
      name.drive = L'C';
      name.parts.erase(name.parts.begin(), name.parts.begin() + above);
    }
  }
  std::wstring full{name.drive, L':'};
  // A bare drive keeps its separator, since "C:" alone would not name the root in Windows.
  if (name.parts.empty()) full += L'\\';
  for (const std::wstring& part : name.parts) full += L'\\' + part;
  return full;
}

std::wstring Files::fromStart(std::wstring_view name) {
  const std::wstring_view first = name.substr(0, name.find_first_of(L"\\/"));
  // There must be something behind the dots: "..\x" is meant, ".." alone is not.
  const bool isMeant = first != name && (first == L"." || first == L"..");
  return isMeant && !startFolder.empty() ? fullName(startFolder + L'\\' + std::wstring(name)) : L"";
}

std::wstring Files::typedName(std::wstring_view name) {
  const std::wstring place = fromStart(name);
  return place.empty() ? fullName(name) : place;
}

std::string Files::canonical(std::wstring_view path) {
  std::error_code error;
  return fs::canonical(real(path), error);
}

// Device and inode together name a file; stat follows links, so a link has the place of its
// target.
std::optional<Files::Place> Files::placeOf(std::wstring_view path) {
  struct stat found;
  return stat(real(path).c_str(), &found) == 0 ? std::optional(Place(found.st_dev, found.st_ino))
                                               : std::nullopt;
}

std::function<bool(std::wstring_view)> Files::sameAs(std::wstring_view path) {
  const auto place = placeOf(path);
  // What concerns the first name is looked up once, here, for all later comparisons. The function
  // holds this object's address and must not outlive it.
  return [this, place, path = place ? std::wstring(path) : fullName(path)](std::wstring_view other) {
    if (other == path) return true;
    // Hard links share a place but have different canonical names, and so are not the same here.
    // When the first file doesn't exist, the full names are compared in any spelling, and the
    // other must not exist either.
    return place ? placeOf(other) == place && canonical(other) == canonical(path)
                 : text::readSame(fullName(other), path) && !placeOf(other);
  };
}

bool Files::exists(std::wstring_view path) {
  std::error_code error;
  return fs::exists(real(path), error);
}

bool Files::isFolder(std::wstring_view path) {
  std::error_code error;
  return fs::is_directory(real(path), error);
}

bool Files::isFile(std::wstring_view path) {
  std::error_code error;
  return fs::is_regular_file(real(path), error);
}

bool Files::isReadOnly(std::wstring_view path) { return isProtected(real(path)); }

FileStatus Files::read(std::wstring_view path, std::string& contents) {
  const fs::path file = real(path);
  std::error_code error;
  if (!fs::exists(file, error)) return FileStatus::NotFound;
  // Asked before opening, because opening a pipe could wait for a writer.
  if (!fs::is_regular_file(file, error)) return FileStatus::NoAccess;
  std::ifstream in(file, std::ios::binary);
  if (!in) return FileStatus::NoAccess;
  std::string all(fs::file_size(file, error),
                  '\0');  // a stream would take a part for the whole without memory
  const bool isWhole = !error && in.read(all.data(), static_cast<std::streamsize>(all.size()));
  // The caller's string changes only after a complete read.
  if (isWhole) contents = std::move(all);
  return isWhole ? FileStatus::Ok : FileStatus::Failed;
}

std::optional<std::size_t> Files::sum(std::wstring_view path) {
  std::string contents;
  // std::hash promises equal sums for equal contents only within one run of the program, so they
  // are not for keeping in a file.
  return read(path, contents) == FileStatus::Ok ? std::optional(std::hash<std::string>()(contents))
                                                : std::nullopt;
}

std::optional<std::int64_t> Files::lastWriteTime(std::wstring_view path) {
  struct stat found;
  return stat(real(path).c_str(), &found) == 0 ? std::optional<std::int64_t>(found.st_mtime) : std::nullopt;
}

std::optional<std::int64_t> Files::size(std::wstring_view path) {
  struct stat found;
  return stat(real(path).c_str(), &found) == 0 ? std::optional<std::int64_t>(found.st_size) : std::nullopt;
}

std::vector<Files::Entry> Files::list(std::wstring_view folder) {
  std::vector<Entry> entries;
  std::error_code error;
  // A folder that can't be opened gives an empty list, as its error is not passed on.
  for (const fs::directory_entry& entry : fs::directory_iterator(real(folder), error))
    entries.push_back({text::fromFileName(entry.path().filename().native()), entry.is_directory(error)});
  std::sort(entries.begin(), entries.end(),
            [](const Entry& a, const Entry& b) { return text::compareNoCase(a.name, b.name) < 0; });
  return entries;
}

std::wstring Files::freeName(std::wstring_view path, std::wstring_view ending) {
  // Without a dot the number goes to the end: "plan" becomes "plan (2)", where "plan.dwg" becomes
  // "plan (2).dwg".
  const std::size_t dot = std::min(path.rfind(L'.'), path.size());
  std::wstring name(path);
  // Each try starts from the given path again, so the numbers don't pile up. A name is also passed
  // over when only the one with the ending behind it exists.
  for (int i = 2; exists(name) || exists(name + std::wstring(ending)); ++i)
    name = text::format(L"%s (%d)%s", path.substr(0, dot), i, path.substr(dot));
  return name;
}

FileStatus Files::makeFolder(std::wstring_view path) {
  std::error_code error;
  const fs::path folder = real(path);
  // Only a folder that was really made gets the owner's rights; one that was there before keeps
  // its own.
  if (fs::create_directories(folder, error)) fs::permissions(folder, fs::perms::owner_all, error);
  return fileStatus(error.value());
}

FileStatus Files::remove(std::wstring_view path) {
  const fs::path file = real(path);
  // This system asks for rights on the folder when a file is removed, not on the file, so a
  // read-only file has to be refused here.
  if (isProtected(file)) return FileStatus::NoAccess;
  std::error_code error;
  const bool removed = fs::remove(file, error);
  // Removing what isn't there is no error to the library, only a false answer, which becomes
  // NotFound.
  return error ? fileStatus(error.value()) : removed ? FileStatus::Ok : FileStatus::NotFound;
}
