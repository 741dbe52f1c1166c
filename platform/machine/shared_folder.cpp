/*
 * Keeps a folder that is open to one user, and locks on files in it that hold among programs. A
 * folder that fails the ownership check isn't shared; a temporary one is then made when a path is
 * first asked for.
 */
#include "platform/machine/shared_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

namespace {

int openLock(const std::string& path) {
  return open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, S_IRUSR | S_IWUSR);
}

}  // namespace

bool isUsersAlone(const std::string& folder) {
  struct stat status {};
  // lstat doesn't follow links, so a link to a folder fails the test even if the folder is the
  // user's.
  return lstat(folder.c_str(), &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == getuid() &&
         chmod(folder.c_str(), S_IRWXU) == 0;
}

bool makeUsersAlone(const std::string& folder) {
  // The result doesn't matter: a folder that exists already is fine, and the check decides.
  mkdir(folder.c_str(), S_IRWXU);
  return isUsersAlone(folder);
}

FileLock::FileLock(const std::string& path) : file_(openLock(path)) {
  if (file_ >= 0) flock(file_, LOCK_EX);
}

bool FileLock::tryTake(const std::string& path) {
  release();
  file_ = openLock(path);
  if (file_ >= 0 && flock(file_, LOCK_EX | LOCK_NB) == 0) return true;
  release();
  return false;
}

void FileLock::release() {
  if (file_ >= 0) close(file_);
  file_ = -1;
}

SharedFolder::~SharedFolder() {
  std::error_code error;
  // A shared folder stays for the other programs; the temporary one goes with its contents.
  if (!isShared_ && !folder_.empty()) std::filesystem::remove_all(folder_, error);
}

void SharedFolder::set(const std::string& folder) {
  isShared_ = makeUsersAlone(folder);
  if (isShared_) folder_ = folder;
}

std::string SharedFolder::path(std::string_view file) {
  if (folder_.empty()) {
    std::error_code error;
    std::string own = (std::filesystem::temp_directory_path(error) / "kstx-shared-XXXXXX").string();
    // mkdtemp writes the final name over the six X in the string itself.
    if (mkdtemp(own.data())) folder_ = own;
  }
  return folder_.empty() ? "" : folder_ + "/" + std::string(file);
}
