/*
 * Keeps this session's copies of library files, so that the host loads a copy and not the user's
 * file. They lie in a folder named after the process, where links stand for everything that hasn't
 * been copied. Adding a file copies it, has tryLibrary load it in another process, copies what
 * that turned out to use, and tries again until nothing is left to copy. The list of copies tells
 * later whether a file differs from what was loaded.
 */
#include "host/applications/private_copies.h"

#include <dlfcn.h>
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "host/applications/library_trial.h"
#include "host/host.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace fs = std::filesystem;

namespace {

std::string contentsOf(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  // A file that can't be read gives an empty text, so one that has been deleted counts as changed
  // against a copy with contents.
  return {std::istreambuf_iterator<char>(file), {}};
}

// In place of a link to a folder, a folder with links to all that is there.
void openUp(const fs::path& link, const fs::path& folder) {
  // Looks at the link itself, not at what it leads to. A real folder was opened up by an earlier
  // copy and stays, with the copies in it.
  if (fs::is_directory(fs::symlink_status(link))) return;
  fs::remove(link);
  fs::create_directory(link);
  std::error_code error;
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    std::error_code ignored;  // what can't be seen can't be used either
    fs::create_symlink(entry->path(), link / entry->path().filename(), ignored);
  }
}

// Sessions that were killed have left theirs.
void removeOld(const fs::path& all) {
  std::error_code error;
  for (fs::directory_iterator entry(all, error), end; !error && entry != end; entry.increment(error)) {
    const int process = std::atoi(entry->path().filename().c_str());
    std::error_code ignored;
    // Signal 0 only asks whether the process exists. Names that aren't numbers give 0 and are
    // passed over, and a process that may not be signalled gives another error and keeps its
    // folder.
    if (process > 0 && kill(process, 0) != 0 && errno == ESRCH) fs::remove_all(entry->path(), ignored);
  }
}

}  // namespace

PrivateCopies::~PrivateCopies() {
  std::error_code ignored;
  // Links are removed as links, so the folders they lead to stay as they are.
  if (!folder_.empty()) fs::remove_all(folder_, ignored);
}

void PrivateCopies::beginFolder() {
  if (!folder_.empty()) return;
  const fs::path all = fs::path(Host::current().machine.files.real(L"C:\\Temp\\Programs"));
  removeOld(all);
  fs::create_directories(all / std::to_string(getpid()));
  // Without links in its own path, the folder can be compared as text with the start of the paths
  // that the loader reports.
  folder_ = fs::canonical(all / std::to_string(getpid()));
}

const PrivateCopies::Copy* PrivateCopies::find(const fs::path& copy) const {
  const auto found =
      std::find_if(copies_.begin(), copies_.end(), [&](const Copy& known) { return known.copy == copy; });
  return found == copies_.end() ? nullptr : &*found;
}

bool PrivateCopies::hasChanged(const fs::path& copy) const {
  const Copy* known = find(copy);
  return known && contentsOf(known->file) != contentsOf(copy);
}

bool PrivateCopies::isInMemory(const fs::path& copy) const {
  // RTLD_NOLOAD gives a handle only for what is loaded already. The handle counts as a use, so it
  // is given back.
  void* library = dlopen(copy.c_str(), RTLD_NOW | RTLD_NOLOAD);
  if (library) dlclose(library);
  return library != nullptr;
}

void PrivateCopies::tidy() {
  std::erase_if(copies_, [&](const Copy& known) {
    std::error_code ignored;
    // What is still in memory keeps both its file and its entry, as hasChanged needs them when the
    // same library is wanted again.
    return !isInMemory(known.copy) && (fs::remove(known.copy, ignored), true);
  });
}

// The user knows nothing of the copies.
std::string PrivateCopies::withOwnNames(std::string text) const {
  // With the folder "/t/42", "/t/42/3/home/a.qlx" becomes "/home/a.qlx": the folder and the number
  // after it go.
  for (std::size_t at = 0; (at = text.find(folder_.native(), at)) != text.npos;) {
    const std::size_t number = at + folder_.native().size() + 1;
    text.erase(at, std::min(text.find('/', number), text.size()) - at);
  }
  return text;
}

PrivateCopies::Paths PrivateCopies::add(const fs::path& file) {
  beginFolder();
  try {
    const fs::path main = mainCopy(fs::canonical(file));
    // Each round but the last adds a copy, and the list returned comes from a trial in which all
    // of them were in place.
    for (;;) {
      const LibraryTrial trial = tryLibrary(main, folder_);
      if (!trial.refusal.empty()) throw std::runtime_error(trial.refusal);
      if (!copyUsed(trial.libraries)) return trial.libraries;
    }
  } catch (const std::runtime_error& refusal) {
    tidy();
    throw std::runtime_error(withOwnNames(refusal.what()));
  }
}

fs::path PrivateCopies::mainCopy(const fs::path& file) {
  const auto known =
      std::find_if(copies_.begin(), copies_.end(), [&](const Copy& earlier) { return earlier.file == file; });
  if (known != copies_.end()) {
    if (hasChanged(known->copy))
      throw std::runtime_error(std::string("an earlier build of it is there; ") + kStaysInMemory);
    return known->copy;
  }
  // The leading slash has to go, or the path would replace the folder instead of being added to
  // it: "/home/a.qlx" becomes "3/home/a.qlx" below the folder.
  const fs::path to = folder_ / std::to_string(++count_) / file.relative_path();
  copy(to);
  return to;
}

// Answers whether there was anything to copy. The loader takes a library that is there already, whatever has
// become of its file.
bool PrivateCopies::copyUsed(const Paths& libraries) {
  bool hasCopied = false;
  for (const fs::path& library : libraries) {
    if (hasChanged(library))
      throw std::runtime_error("an earlier build of " + library.filename().native() +
                               " is there, which another program uses, or which was built without "
                               "-fno-gnu-unique");
    if (find(library)) continue;
    copy(library);
    hasCopied = true;
  }
  return hasCopied;
}

// Below the numbered folder, each program sees all that stands around its own file, and finds there what it
// loads itself.
void PrivateCopies::copy(const fs::path& to) {
  const fs::path within = to.lexically_relative(folder_);
  auto part = within.begin();
  fs::path place = folder_ / *part, file = "/";
  // For "3/home/a.qlx", "3" is opened up with links to all in "/", then "3/home" with links to all
  // in "/home". The place is then the link to the file, which has to make way for the copy.
  while (++part != within.end()) {
    openUp(place, file);
    place /= *part;
    file /= *part;
  }
  fs::remove(place);
  // Recorded before the copying, so that tidy also removes a copy that failed halfway.
  copies_.push_back({file, place});
  std::error_code error;
  if (!fs::copy_file(file, place, error)) throw std::runtime_error("it can't be copied: " + error.message());
}
