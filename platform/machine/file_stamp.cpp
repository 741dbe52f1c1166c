/*
 * Makes a file's stamp from its inode number and its time of change, or the default one when stat
 * fails.
 */
#include "platform/machine/file_stamp.h"

#include <sys/stat.h>

FileStamp FileStamp::of(const std::string& path) {
  struct stat status {};
  if (stat(path.c_str(), &status) != 0) return {};
  return {status.st_ino, status.st_mtim.tv_sec, status.st_mtim.tv_nsec};
}
