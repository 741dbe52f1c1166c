#include "host/applications/private_copies.h"

#include <dlfcn.h>
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "host/host.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "strings/characters.h"

namespace fs = std::filesystem;

namespace {

std::string contentsOf(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// The folder as the library sees it, with all that stands beside it and above it: what it loads itself it
// looks for there.
fs::path mirrored(const fs::path& root, const fs::path& folder) {
  fs::path real = "/", copy = root;
  const auto linkAllBut = [&](const fs::path& next) {
    std::error_code error;
    for (fs::directory_iterator entry(real, error), end; !error && entry != end; entry.increment(error)) {
      std::error_code ignored;  // what can't be seen can't be used either
      if (entry->path().filename() != next)
        fs::create_symlink(entry->path(), copy / entry->path().filename(), ignored);
    }
  };
  for (const fs::path& part : folder.relative_path()) {
    linkAllBut(part);
    real /= part;
    copy /= part;
    fs::create_directory(copy);
  }
  return copy;
}

// Sessions that were killed have left theirs.
void removeOld(const fs::path& all) {
  std::error_code error;
  for (fs::directory_iterator entry(all, error), end; !error && entry != end; entry.increment(error)) {
    const int process = std::atoi(entry->path().filename().c_str());
    std::error_code ignored;
    if (process > 0 && kill(process, 0) != 0 && errno == ESRCH) fs::remove_all(entry->path(), ignored);
  }
}

}  // namespace

PrivateCopies::~PrivateCopies() {
  std::error_code ignored;
  if (!folder_.empty()) fs::remove_all(folder_, ignored);
}

fs::path PrivateCopies::newFolder() {
  if (folder_.empty()) {
    const fs::path all = fs::path(Host::current().machine.files.real(L"C:\\Temp\\Programs"));
    removeOld(all);
    folder_ = all / std::to_string(getpid());
  }
  const fs::path own = folder_ / std::to_string(++count_);
  fs::create_directories(own);
  return own;
}

bool PrivateCopies::differs(const fs::path& file, const fs::path& copy) {
  return contentsOf(file) != contentsOf(copy);
}

fs::path PrivateCopies::add(const fs::path& file) {
  const fs::path real = fs::canonical(file);
  const auto known =
      std::find_if(copies_.begin(), copies_.end(), [&](const Copy& earlier) { return earlier.file == real; });
  if (known != copies_.end()) {
    if (!differs(real, known->copy)) return known->copy;
    throw std::runtime_error(std::string("an earlier build of it is there; ") + kStaysInMemory);
  }
  const fs::path copy = mirrored(newFolder(), real.parent_path()) / file.filename();
  std::error_code ignored;
  fs::remove(copy, ignored);
  if (!fs::copy_file(real, copy, ignored))
    throw std::runtime_error("it can't be copied: " + ignored.message());
  copies_.push_back({real, copy});
  return copy;
}

bool PrivateCopies::isResident(const fs::path& copy) {
  if (void* library = dlopen(copy.c_str(), RTLD_NOW | RTLD_NOLOAD)) {
    dlclose(library);
    return true;
  }
  std::erase_if(copies_, [&](const Copy& known) { return known.copy == copy; });
  std::error_code ignored;
  fs::remove(copy, ignored);
  return false;
}
