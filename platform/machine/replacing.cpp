/*
 * Puts new contents in a file's place, or moves a file there, by renaming over the target, so that
 * whoever opens it finds the old contents or the new ones, but no half-written mixture. Both ways
 * take a turn on the target, refuse what is no regular file or is read-only, and end in the same
 * rename. New contents are first written in the target's own folder, because a rename works within
 * one file system.
 */
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <optional>

#include "platform/machine/file_turn.h"
#include "platform/machine/files.h"
#include "platform/machine/owned_file.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kBeside = "~kstx";
constexpr const char* kBesideEnd = ".tmp";

// What sessions left that ended while they wrote.
void removeLeftFiles(const fs::path& folder) {
  std::error_code error;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
    const std::string name = entry.path().filename();
    if (name.starts_with(kBeside) && name.ends_with(kBesideEnd)) OwnedFile::removeLeft(entry.path());
  }
}

// A folder, or a device: neither can be replaced by a file.
bool isNoFile(const fs::path& path) {
  std::error_code error;
  return fs::exists(path, error) && !fs::is_regular_file(path, error);
}

// Colleagues may have their rights by the group. Who isn't in it can't give it, and goes on without.
void giveGroupOf(const fs::path& model, int file) {
  struct stat status {};
  if (stat(model.c_str(), &status) != 0) return;
  [[maybe_unused]] const int given = fchown(file, static_cast<uid_t>(-1), status.st_gid);
}

}  // namespace

FileStatus Files::replace(std::wstring_view path, std::string_view contents, std::wstring_view like) {
  const FileTurn turn(real(path));
  const fs::path file = real(path);
  std::error_code error;
  if (!fs::is_directory(file.parent_path(), error)) return FileStatus::NotFound;
  // A rename asks for rights to the folder and not to the file, so a read-only file would be
  // replaced without this check.
  if (!turn.isOurs() || isNoFile(file) || isReadOnly(path)) return FileStatus::NoAccess;
  const bool isNew = !fs::exists(file, error);
  // A link is followed to the file it names; renaming over the link itself would put a plain file
  // in its place.
  const fs::path target = isNew ? file : fs::canonical(file, error);
  const fs::path model = isNew ? fs::path(like.empty() ? "" : real(like)) : file;
  const bool hasModel = fs::exists(model, error);
  const unsigned mode = hasModel ? static_cast<unsigned>(fs::status(model, error).permissions()) : 0666;

  removeLeftFiles(target.parent_path());
  std::string beside;
  std::optional<OwnedFile> written;
  // A name that is taken gives EEXIST, and the next number is tried: ~kstx0.tmp, then ~kstx1.tmp.
  // Another error ends the loop and is answered below.
  for (int i = 0; !written || written->error() == EEXIST; ++i) {
    beside = target.parent_path() / (kBeside + std::to_string(i) + kBesideEnd);
    written.emplace(beside, mode);
  }
  if (written->error()) return fileStatus(written->error());
  if (hasModel) {
    giveGroupOf(model, written->descriptor());  // which may take rights away
    // The umask cuts a mode given at creation, but not one given to fchmod, so this gives the
    // model's rights in full.
    fchmod(written->descriptor(), mode);
  }
  const bool whole = !fails(Operation::Write) && written->write(contents);
  const FileStatus status = whole ? rename(beside, target) : FileStatus::Failed;
  if (status != FileStatus::Ok) fs::remove(beside, error);
  return status;
}

FileStatus Files::move(std::wstring_view from, std::wstring_view to) {
  std::error_code error;
  const FileTurn turn(real(to));
  const std::string target = real(to);
  if (!turn.isOurs() || isNoFile(target) || isReadOnly(to)) return FileStatus::NoAccess;
  return rename(real(from), fs::exists(target, error) ? fs::canonical(target, error).native() : target);
}

FileStatus Files::rename(const std::string& from, const std::string& to) {
  if (fails(Operation::Rename)) return FileStatus::Failed;
  return fileStatus(std::rename(from.c_str(), to.c_str()) ? errno : 0);
}
