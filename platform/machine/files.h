#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "strings/characters.h"

enum class FileStatus {
  Ok,
  NotFound,  // the file, its folder or its drive
  NoAccess,  // a read-only file, a folder where a file is wanted, or a file that others keep busy
  Failed     // the medium: what was written did not arrive
};

// What an error of the system's own means.
FileStatus fileStatus(int error);

// The disk. Names are taken without regard to case, in Windows spelling ("C:\dir\x.dwg") and in this
// machine's own ("/tmp/x"), and are handed out in Windows spelling. Drive C is a folder of the machine's own,
// drive Z this machine's root.
class Files {
 public:
  struct Entry {
    std::wstring name;
    bool isFolder;
  };
  enum class Operation { Write, Rename };

  Files() = default;
  ~Files();
  Files(const Files&) = delete;
  Files& operator=(const Files&) = delete;

  // Without a folder given, drive C is a fresh one that goes with the machine.
  void setDriveC(const std::string& folder);

  std::wstring fullName(std::wstring_view path);
  // The path of a name that begins with "./" or "../", which counts from where the user is, whatever has such
  // a name elsewhere. Empty for any other name.
  std::wstring fromStart(std::wstring_view name);
  // The path of a name as the user types it: one from his place counts from there.
  std::wstring typedName(std::wstring_view name);
  // Where the file is, or would be, on this machine; empty when there is no such drive.
  std::string real(std::wstring_view path);
  // The file for a person who reads where it is: its name and, where that differs, its place on this machine.
  std::wstring shown(std::wstring_view path);

  // The one name on this machine that all names of a file lead to; empty when it isn't there.
  std::string canonical(std::wstring_view path);
  // Whether two names lead to one file, which only the disk knows: it may hold "Plan.dwg" beside "plan.dwg".
  bool isSame(std::wstring_view a, std::wstring_view b) { return sameAs(a)(b); }
  // The same for one name beside many others.
  std::function<bool(std::wstring_view other)> sameAs(std::wstring_view path);

  bool exists(std::wstring_view path);
  bool isFolder(std::wstring_view path);
  // Pipes and devices are none: a reader might wait for ever.
  bool isFile(std::wstring_view path);
  bool isReadOnly(std::wstring_view path);
  FileStatus read(std::wstring_view path, std::string& contents);
  // By which contents are known again; none when they can't be read.
  std::optional<std::size_t> sum(std::wstring_view path);
  // In seconds since 1970, universal time; none when there is no such file.
  std::optional<std::int64_t> lastWriteTime(std::wstring_view path);
  // In bytes; none when there is no such file.
  std::optional<std::int64_t> size(std::wstring_view path);
  // In the order of their names.
  std::vector<Entry> list(std::wstring_view folder);

  // Makes the folders above it too. Nobody but the user can look into a new one.
  FileStatus makeFolder(std::wstring_view path);
  // A file or an empty folder.
  FileStatus remove(std::wstring_view path);
  // Gives the file new contents. On any failure the old file stays as it was, and nothing else remains. A new
  // one is for those who may use the file that it is like.
  FileStatus replace(std::wstring_view path, std::string_view contents, std::wstring_view like = {});
  // Gives a file another name, in place of the file that has it.
  FileStatus move(std::wstring_view from, std::wstring_view to);
  // The name itself, or the first like "plan (2).dwg" that no file has, nor one with the ending behind it.
  std::wstring freeName(std::wstring_view path, std::wstring_view ending = {});

  // Lets the nth such operation from now on fail.
  void failNth(Operation operation, int n) { failAt_[static_cast<std::size_t>(operation)] = n; }

  std::wstring currentFolder = L"C:\\";  // where relative names start
  std::wstring startFolder;              // where the user was when he started the program; may be empty
  // Full names of files that another program is writing to.
  std::set<std::wstring, text::LessNoCase> heldElsewhere;
  // Whether this program itself works with the file of a full name, which then can only be read.
  std::function<bool(const std::wstring& path)> isInUse = [](const std::wstring&) { return false; };

 private:
  // A name without "." and "..", below a drive.
  struct Name {
    wchar_t drive = 0;
    std::vector<std::wstring> parts;
  };

  // Where the disk has the file, which names that follow a link share, and a file with several names too.
  using Place = std::pair<std::uint64_t, std::uint64_t>;

  Name parse(std::wstring_view path);
  std::optional<Place> placeOf(std::wstring_view path);
  const std::string& driveC();
  FileStatus rename(const std::string& from, const std::string& to);
  bool fails(Operation operation) { return --failAt_[static_cast<std::size_t>(operation)] == 0; }

  std::string driveC_;
  bool ownsDriveC_ = false;
  std::array<std::atomic<int>, 2> failAt_{};
};
