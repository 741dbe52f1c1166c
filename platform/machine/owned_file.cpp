#include "platform/machine/owned_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

// The system gives a lock back when the process is gone. Between its making and its locking, another session
// may take the file for one that was left, and remove it.
OwnedFile::OwnedFile(const std::string& path, unsigned mode) {
  for (;;) {
    file_ = open(path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, mode);
    error_ = file_ < 0 ? errno : 0;
    if (file_ < 0) return;
    flock(file_, LOCK_EX);
    struct stat status {};
    if (fstat(file_, &status) != 0 || status.st_nlink > 0) return;
    close(file_);
  }
}

OwnedFile::~OwnedFile() {
  if (file_ >= 0) close(file_);
}

bool OwnedFile::write(std::string_view contents) {
  while (!contents.empty()) {
    const ssize_t written = ::write(file_, contents.data(), contents.size());
    if (written <= 0) return false;
    contents.remove_prefix(static_cast<std::size_t>(written));
  }
  return fsync(file_) == 0;
}

static int openOther(const std::string& path, int mode) {
  return open(path.c_str(), mode | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
}

bool OwnedFile::isLeft(const std::string& path) {
  const int file = openOther(path, O_RDONLY);
  if (file < 0) return false;
  const bool isOwned = flock(file, LOCK_SH | LOCK_NB) != 0 && errno == EWOULDBLOCK;
  close(file);
  return !isOwned;
}

// While it is locked here nobody else removes or renames it, and makes a new one of that name.
bool OwnedFile::removeLeft(const std::string& path) {
  int file = openOther(path, O_RDWR);  // as disks of other machines want it for such a lock
  if (file < 0) file = openOther(path, O_RDONLY);
  if (file < 0) return false;
  const bool isOwned = flock(file, LOCK_EX | LOCK_NB) != 0 && (errno == EWOULDBLOCK || errno == EBADF);
  struct stat opened {
  }, there{};
  const bool isSame = fstat(file, &opened) == 0 && lstat(path.c_str(), &there) == 0 &&
                      opened.st_dev == there.st_dev && opened.st_ino == there.st_ino;
  const bool isRemoved = !isOwned && isSame && unlink(path.c_str()) == 0;
  close(file);
  return isRemoved;
}
